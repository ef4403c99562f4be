#include "content/JsonReaders.h"

#include "content/JsonHelpers.h"
#include "content/JsonReading.h"
#include "content/ProtoObject.h"
#include "content/ProtoParsingServices.h"
#include "core/localization/LocalizedString.h"
#include "core/utilities/QzColor.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/text/Strings.h"
#include "serialization/versions/Held.h"

namespace Qz::DeferredSim {

using Core::LocalizedString;
using Core::QzColor;
using Core::Math::FixedPointNumber;
using Serialization::Held;

bool Refuse(const JsonNode& json, const std::string& reason) {
    if (json.Reading()) json.Reading()->Refuse(json.Value(), reason);
    return false;
}

namespace {

// The error message for a value that can't be converted to a T.
template<class T> constexpr const char* cTypeError = "it isn't a whole number";
template<> constexpr const char* cTypeError<std::string> = "it isn't a string";
template<> constexpr const char* cTypeError<bool> = "it is neither true nor false";
template<> constexpr const char* cTypeError<FixedPointNumber> = "it isn't a number";
template<> constexpr const char* cTypeError<float> = "it isn't a number";
template<> constexpr const char* cTypeError<TimeSpan> = "it isn't a time such as 90s or 1d 12h";
template<> constexpr const char* cTypeError<DateTime> = "it isn't a date such as 2021-03-04 10:30";

template<class T> bool ReadPlain(const JsonNode& json, const Storage&, void* at) {
    if (!JsonHelpers::TryConvert(json.Value(), *static_cast<T*>(at))) return Refuse(json, cTypeError<T>);
    json.MarkUsed();
    return true;
}

std::string NamesOf(const Type& enumeration) {
    std::string names;
    for (const Enumerator& enumerator : enumeration.Enumerators())
        names += (names.empty() ? "" : ", ") + enumerator.name;
    return names;
}

bool ReadEnumeration(const JsonNode& json, const Storage& storage, void* at) {
    int64_t value;
    if (!JsonHelpers::TryConvertToEnum(json.Value(), *storage.type, value))
        return Refuse(json, "it isn't one of " + NamesOf(*storage.type));
    std::memcpy(at, &value, storage.size);
    json.MarkUsed();
    return true;
}

bool ReadLocalizedString(const JsonNode& json, const Storage&, void* at) {
    const std::string* text = json.Value().TryAs<std::string>();
    if (!text) return Refuse(json, cTypeError<std::string>);
    *static_cast<Ref<LocalizedString>*>(at) = LocalizedString::CreateFromRaw(Trim(*text, "^"));
    json.MarkUsed();
    return true;
}

// Splits a string such as "(1, 2, 3)" at its commas. Returns an empty list if the string isn't in parentheses.
std::vector<JsonValue> SplitVector(std::string_view text) {
    text = Trim(text);
    if (!text.starts_with('(') || !text.ends_with(')')) return {};
    std::vector<JsonValue> parts;
    for (std::string_view part : Split(text.substr(1, text.size() - 2), ',')) parts.emplace_back(Trim(part));
    return parts;
}

bool ReadVector(const JsonNode& json, const Storage& storage, void* at) {
    const std::span<const Field> components = storage.type->Fields();
    std::vector<JsonNode> nodes;
    std::vector<JsonValue> parts;
    if (json.IsDictionary()) {
        for (std::string_view key : {"X", "Y", "Z"})
            if (nodes.size() < components.size()) nodes.push_back(json.GetChild(key));
    } else if (json.IsArray()) {
        nodes = json.ChildNodesArray();
    } else if (const std::string* text = json.Value().TryAs<std::string>()) {
        parts = SplitVector(*text);
        for (const JsonValue& part : parts) nodes.emplace_back(part, "");
    }
    if (nodes.size() != components.size())
        return Refuse(json, components.size() == 2 ? "it isn't a vector such as (1, 2)"
                                                   : "it isn't a vector such as (1, 2, 3)");

    Held vector(storage);
    for (size_t i = 0; i < components.size(); ++i) {
        void* component = static_cast<std::byte*>(vector.Address()) + components[i].offset;
        if (nodes[i].IsNullObject() || !nodes[i].Read(*components[i].storage, component)) return false;
    }
    storage.assign(at, vector.Address());
    if (!parts.empty()) json.MarkUsed();
    return true;
}

bool ReadColor(const JsonNode& json, const Storage&, void* at) {
    auto& color = *static_cast<QzColor*>(at);
    std::vector<JsonNode> nodes;
    std::vector<JsonValue> parts;
    if (const std::string* text = json.Value().TryAs<std::string>()) {
        if (QzColor named; QzColor::TryParse(*text, named)) {
            color = named;
            json.MarkUsed();
            return true;
        }
        if (const std::string_view trimmed = Trim(*text); trimmed.starts_with("RGBA"))
            parts = SplitVector(trimmed.substr(4));
        for (const JsonValue& part : parts) nodes.emplace_back(part, "");
    } else if (json.ChildNodesCount() == 3 || json.ChildNodesCount() == 4) {
        for (std::string_view key : {"R", "G", "B", "A"})
            if (nodes.size() < static_cast<size_t>(json.ChildNodesCount())) nodes.push_back(json.GetChild(key));
    }
    constexpr auto cOne = FixedPointNumber::One;
    FixedPointNumber components[] = {cOne, cOne, cOne, cOne};
    if (nodes.size() < 3 || nodes.size() > 4) return Refuse(json, "it isn't a color such as red or #ff8000");
    for (size_t i = 0; i < nodes.size(); ++i)
        if (!nodes[i].GetValue(components[i])) return false;
    color = QzColor(components[0], components[1], components[2], components[3]);
    if (!parts.empty()) json.MarkUsed();
    return true;
}

bool CanBeMade(const Type& type) {
    return !type.IsAbstract() && std::ranges::any_of(type.Constructors(), [](const Constructor& constructor) {
        return constructor.parameters.empty();
    });
}

// Reads a component or content object that is defined inline instead of being referenced by its path.
Ref<Object> ReadObject(const JsonNode& json, const Type& type) {
    const bool isParsed = type.IsA(TypeOf<IProtoParsed>());
    const bool isArray = !isParsed && json.ChildNodesArrayCount() > 0 && type.IsA(TypeOf<IProtoArrayOfObjectsParsed>());
    if ((!isParsed && !isArray) || !CanBeMade(type)) return {};
    ProtoParsingServices& services = json.Services();
    const Ref<Object> object = services.CreateProto(type, json.JsonPath());
    services.InitFromJson(*object, json);
    return object;
}

bool ReadRef(const JsonNode& json, const Storage& storage, void* at) {
    if (!json.IsDictionary() && !json.IsArray()) Refuse(json, "it isn't an object");
    const Ref<Object> object = ReadObject(json, *storage.type);
    if (object) storage.ref->set(at, object.Get());
    return static_cast<bool>(object);
}

bool ReadProtoRef(const JsonNode& json, const Storage& storage, void* at) {
    auto& ref = *static_cast<AnyProtoRef*>(at);
    if (const std::string* path = json.Value().TryAs<std::string>(); path && !path->empty()) {
        ref = json.Services().ReadReference(json.JsonPath(), *path, *storage.type->GenericArguments()[0]);
        json.MarkUsed();
        return true;
    }
    const Ref<ProtoIdentifiable> proto =
        ReadObject(json, *storage.type->GenericArguments()[0]).Cast<ProtoIdentifiable>();
    if (proto) ref = AnyProtoRef(proto->ProtoID(), ProtoEntry::Of(*proto));
    return static_cast<bool>(proto);
}

bool ReadExpression(const JsonNode& json, const Storage& storage, void* at) {
    if (!json.IsNullData()) return Refuse(json, "it isn't an expression");
    const std::string* text = json.Value().TryAs<std::string>();
    std::string source = text ? *text : json.Value().ToJson();
    // Expressions can't contain exponents, such as "1e-04".
    if (const double* number = json.Value().TryAs<double>()) source = TextOf(*number, "0.0###################");
    const auto expression = json.Services().ParseExpression(json.JsonPath(), source, *storage.type);
    if (!expression) return false;
    storage.ref->set(at, expression.AsObject());
    json.MarkUsed();
    return true;
}

bool ReadOptional(const JsonNode& json, const Storage& storage, void* at) {
    Held content(*storage.optional->content);
    if (!json.Read(*storage.optional->content, content.Address())) return false;
    storage.optional->content->assign(storage.optional->emplace(at), content.Address());
    return true;
}

bool ReadElements(const JsonNode& json, const Storage& storage, void* at) {
    const ElementAccess& access = *storage.elements;
    access.clear(at);
    if (!json.IsArray()) return Refuse(json, "it isn't a list");
    const bool isOfObjects = access.element->hold == Hold::ByRef;
    const auto& array = json.Value().As<JsonArray>();
    for (int32_t i = 0; i < json.ChildNodesArrayCount(); ++i) {
        Held element(*access.element);
        if (isOfObjects) {
            json.GetChild(i).Read(*access.element, element.Address()); // may leave null for the content class to report
        } else if (const JsonNode child(array[static_cast<size_t>(i)], AppendToJsonPath(json.JsonPath(), i),
                                        json.Reading());
                   !ReadChild(child, *access.element, element.Address())) {
            access.clear(at);
            return false;
        }
        access.add(at, element.Address(), nullptr);
    }
    return true;
}

bool ReadDictionary(const JsonNode& json, const Storage& storage, void* at) {
    const ElementAccess& access = *storage.elements;
    if (!json.IsDictionary()) return Refuse(json, "it isn't an object");
    access.clear(at);
    for (const std::string_view name : json.ChildNames()) {
        const JsonValue keyValue(name);
        const JsonNode keyNode(keyValue, AppendToJsonPath(json.JsonPath(), name), json.Reading());
        Held key(*access.element), value(*access.value);
        if (keyNode.Read(*access.element, key.Address()) && json.Read(name, *access.value, value.Address()))
            access.add(at, key.Address(), value.Address());
    }
    return true;
}

constexpr std::pair<const Type*, JsonReader> cReaders[] = {
    {&TypeOf<int32_t>(), &ReadPlain<int32_t>},
    {&TypeOf<std::string>(), &ReadPlain<std::string>},
    {&TypeOf<bool>(), &ReadPlain<bool>},
    {&TypeOf<FixedPointNumber>(), &ReadPlain<FixedPointNumber>},
    {&TypeOf<float>(), &ReadPlain<float>},
    {&TypeOf<int64_t>(), &ReadPlain<int64_t>},
    {&TypeOf<uint32_t>(), &ReadPlain<uint32_t>},
    {&TypeOf<uint8_t>(), &ReadPlain<uint8_t>},
    {&TypeOf<TimeSpan>(), &ReadPlain<TimeSpan>},
    {&TypeOf<DateTime>(), &ReadPlain<DateTime>},
    {&TypeOf<LocalizedString>(), &ReadLocalizedString},
    {&TypeOf<QzColor>(), &ReadColor},
    // Generic types, identified by their generic definition:
    {&TypeOf<ProtoRef<Param<0>>>(), &ReadProtoRef},
    {&TypeOf<Express::CompiledExpression<Param<0>, Param<1>>>(), &ReadExpression},
    {&TypeOf<Express::AnyCompiledExpression<Param<0>>>(), &ReadExpression},
    {&TypeOf<Core::Math::Vector2<Param<0>>>(), &ReadVector},
    {&TypeOf<Core::Math::Vector3<Param<0>>>(), &ReadVector},
};

JsonReader FindReader(const Storage& storage) {
    if (storage.optional) return &ReadOptional;
    if (storage.elements) return storage.elements->value ? &ReadDictionary : &ReadElements;
    const Type& type = *storage.type;
    const Type* named = type.IsGeneric() ? type.GenericDefinition() : &type;
    for (const auto& [known, reader] : cReaders)
        if (known == named) return reader;
    if (const auto* own = type.FindMarkup<ReadsFromJson>(true)) return own->read;
    if (type.Kind() == TypeKind::Enumeration) return &ReadEnumeration;
    if (storage.hold == Hold::ByRef) return &ReadRef;
    throw NotSupportedException("Content can't have a " + type.FullName() + ": there is no way to read one from JSON.");
}

} // namespace

bool JsonNode::Read(const Storage& storage, void* at) const { return FindReader(storage)(*this, storage, at); }

} // namespace Qz::DeferredSim
