#include "game/mail/MessageContent.h"

#include "content/compiler/ProtoIDGen.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimContext.h"
#include "game/MetaSimulation.h"

namespace Brackwen::Sim::Mail {

void MessageContent::Describe(DescriptionOf<MessageContent>& type) {
    using Self = MessageContent;
    type.Mark(Serialization::SerializedType());
    QZ_EACH(QZ_PROPERTY, IsValid, BriefViewTemplate, DetailedViewTemplate)
}

Ref<AnyProtoMailMessageTemplate> MessageContent::RequireTemplate() const {
    const auto proto = Template();
    if (!proto) throw ProtoNullReferenceException("The template of this message is no longer in the content.");
    return proto;
}

std::string MessageContent::BriefViewTemplate() const {
    return RequireTemplate()->BriefViewTemplateExp->Evaluate(CreateContext());
}
std::string MessageContent::DetailedViewTemplate() const {
    return RequireTemplate()->DetailedViewTemplateExp->Evaluate(CreateContext());
}
TimeSpan MessageContent::ExpiresIn() const { return RequireTemplate()->ExpiresInExp->Evaluate(CreateContext()); }

template<class T> static std::vector<std::string> KeysOf(const Dictionary<std::string, T>& entries) {
    std::vector<std::string> keys;
    for (const auto& [key, entry] : entries) keys.push_back(key);
    return keys;
}
std::vector<std::string> MessageContent::TextKeys() const { return KeysOf(RequireTemplate()->MessageMap); }
std::vector<std::string> MessageContent::ImageKeys() const { return KeysOf(RequireTemplate()->ImageExpMap); }

std::optional<std::string> MessageContent::Text(const std::string& key) const {
    const auto proto = RequireTemplate();
    const auto* text = proto->MessageMap.Find(key);
    Ref<LocalizedString> found;
    if (!text || !(*text)->TryEvaluate(CreateContext(), found)) return {};
    return TextOf(found);
}
std::optional<std::string> MessageContent::Image(const std::string& key) const {
    const auto proto = RequireTemplate();
    const auto* image = proto->ImageExpMap.Find(key);
    std::string found;
    if (!image || !(*image)->TryEvaluate(CreateContext(), found)) return {};
    return found;
}

void MetaSimMessageContent::Describe(DescriptionOf<MetaSimMessageContent>& type) {
    using Self = MetaSimMessageContent;
    type.Base<MessageContent>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _metaSimRef)
}
MetaSimMessageContent::MetaSimMessageContent(const Ref<TemplateProto>& proto, const Ref<MetaSimulation>& sim)
    : MessageContentDrivenByProto(proto), _metaSimRef(sim) {}
Ref<Object> MetaSimMessageContent::CreateContext() const {
    return New<MetaSimContext>(_metaSimRef.GetTarget(PersistentLoadOp::ReadOnly));
}

void ExternallyDeliveredMessageContentAdaptor::Describe(DescriptionOf<ExternallyDeliveredMessageContentAdaptor>& type) {
    using Self = ExternallyDeliveredMessageContentAdaptor;
    type.Base<MessageContent>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _protoRef, _json)
}

static int32_t TemplateIDOf(const JsonValue& proto) {
    if (const std::string* path = proto.TryAs<std::string>()) return Proto::ProtoIDGen::FromPath(*path);
    const int64_t* id = proto.TryAs<int64_t>();
    return id ? static_cast<int32_t>(*id) : 0;
}
ExternallyDeliveredMessageContentAdaptor::ExternallyDeliveredMessageContentAdaptor(IProtoResolver& content,
                                                                                   const JsonObject& data)
    : _json(JsonValue(data).ToJson()) {
    _protoRef = content.CreateProtoRef<TemplateProto>(TemplateIDOf(data["proto"]));
    if (!_protoRef) _protoRef = content.CreateProtoRef<TemplateProto>(HardCodedProtoIDs::ExternalMail::Default);
}

Ref<Object> ExternallyDeliveredMessageContentAdaptor::CreateContext() const {
    return New<ExternalMailContext>(JsonValue::Parse(_json).As<JsonObject>());
}

} // namespace Brackwen::Sim::Mail
