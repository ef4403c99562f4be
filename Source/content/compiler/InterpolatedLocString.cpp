#include "content/compiler/InterpolatedLocString.h"

#include "content/FollowingReference.h"
#include "content/IProtoResolver.h"
#include "content/JsonReaders.h"
#include "content/ProtoParsingServices.h"

namespace Brackwen::Sim::Proto {

// Throws if the text contains itself. Other failures are ignored, because some texts need the running game.
static void ThrowIfCircular(const InterpolatedLocString& text) {
    try {
        text.Evaluate();
    } catch (const CircularReferenceException&) {
        throw;
    } catch (const std::exception&) {
    }
}

// Reads only strings. Returns false, without creating an object, if the string can't be parsed.
bool AnyInterpolatedLocString::ReadFromText(const JsonNode& json, const Storage& storage, void* at) {
    const std::string* text = json.Value().TryAs<std::string>();
    if (!text) return Refuse(json, "it isn't a string");
    json.MarkUsed();
    ProtoParsingServices& services = json.Services();
    const ExpressionScope scope(services, EvaluatedFor::Of(*storage.type));
    using Expression = Express::AnyCompiledExpression<Ref<LocalizedString>>;
    const auto expression = services.ParseExpression(json.JsonPath(), *text, TypeOf<Expression>());
    if (!expression) return false;
    const auto made = services.CreateProto(*storage.type, json.JsonPath()).Cast<AnyInterpolatedLocString>();
    made->_locExp = expression.Cast<Expression>();
    storage.ref->set(at, made.Get());
    if (const auto plain = made.As<InterpolatedLocString>())
        services.AddPostProcessingStep({}, [plain](const auto&) { ThrowIfCircular(*plain); });
    return true;
}

void AnyInterpolatedLocString::Describe(DescriptionOf<AnyInterpolatedLocString>& type) {
    using Self = AnyInterpolatedLocString;
    type.Base<ProtoIdentifiable>().Mark(Serialization::SerializedType()).Mark(ReadsFromJson{&ReadFromText});
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _locExp)
}

void InterpolatedLocString::Describe(DescriptionOf<InterpolatedLocString>& type) {
    type.Base<InterpolatedLocStringOf<Object>>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    // Lets expressions refer to a text by its path: "@p{strings.collect}".
    using Self = Ref<InterpolatedLocString>;
    type.Implicit([](const Self& text) { return text ? text->Evaluate() : Ref<LocalizedString>(); });
    type.Implicit([](const Self& text) { return TextOf(text); });
}

Ref<LocalizedString> InterpolatedLocString::Evaluate() const {
    const FollowingReference following(*this, nullptr);
    return InterpolatedLocStringOf::Evaluate(nullptr);
}

std::string TextIn(IProtoResolver& content, int32_t id) {
    const auto text = content.GetOrDefaultByID<InterpolatedLocString>(id);
    return text ? text->ToString() : "";
}

} // namespace Brackwen::Sim::Proto
