#pragma once
// The text and images of a message. Both come from a template whose expressions can access the message's context: the
// player, the data sent with the message, or the results of a league.
//
//     const Ref<MessageContent> content = message->Content();
//     if (content->IsValid()) title->_text = content->Text("title").value_or("");
//
// If a patch has removed the template, only IsValid() may be called. When the next session starts, the player receives
// the attachments, and the message is deleted.
#include "game/mail/ProtoMailMessageTemplate.h"
#include "simulation/persistency/PersistencyRef.h"

#include <optional>

namespace Brackwen::Sim::Mail {

class MessageContent : public Object {
public:
    static void Describe(DescriptionOf<MessageContent>& type);

    bool IsValid() const { return Template() != nullptr; }
    std::string BriefViewTemplate() const;    // prefab for the message's row in the list
    std::string DetailedViewTemplate() const; // prefab for the opened message
    TimeSpan ExpiresIn() const;               // lifetime of a message that is sent now

    std::vector<std::string> TextKeys() const;
    std::vector<std::string> ImageKeys() const;
    // Empty if the template doesn't contain the key, or if the key's expression can't be evaluated.
    std::optional<std::string> Text(const std::string& key) const;
    std::optional<std::string> Image(const std::string& key) const;

protected:
    virtual Ref<AnyProtoMailMessageTemplate> Template() const = 0;
    virtual Ref<Object> CreateContext() const = 0; // context for the template's expressions

    Ref<AnyProtoMailMessageTemplate> RequireTemplate() const;
};

// The content of a message whose template evaluates its expressions in a TContext.
template<class TContext> class MessageContentDrivenByProto : public MessageContent {
public:
    using TemplateProto = ProtoMailMessageTemplate<TContext>;

protected:
    MessageContentDrivenByProto() = default; // for deserialization
    explicit MessageContentDrivenByProto(ProtoRef<TemplateProto> proto) : _protoRef(std::move(proto)) {}
    Ref<AnyProtoMailMessageTemplate> Template() const override { return _protoRef.Proto(); }

    ProtoRef<TemplateProto> _protoRef;
};

// Mail from the game itself. Its texts reflect the player's state at the time of reading.
class MetaSimMessageContent final : public MessageContentDrivenByProto<ISimContext<MetaSimulation>> {
public:
    MetaSimMessageContent() = default;
    MetaSimMessageContent(const Ref<TemplateProto>& proto, const Ref<MetaSimulation>& sim);
    static void Describe(DescriptionOf<MetaSimMessageContent>& type);

protected:
    Ref<Object> CreateContext() const override;

private:
    PersistencyRef<MetaSimulation> _metaSimRef;
};

// The content of a message delivered by the server.
class ExternallyDeliveredMessageContentAdaptor final : public MessageContentDrivenByProto<ExternalMailContext> {
public:
    ExternallyDeliveredMessageContentAdaptor() = default;
    // `data` specifies the template by id or path. If there is no such template, the default template is used.
    ExternallyDeliveredMessageContentAdaptor(IProtoResolver& content, const JsonObject& data);
    static void Describe(DescriptionOf<ExternallyDeliveredMessageContentAdaptor>& type);

protected:
    Ref<Object> CreateContext() const override;

private:
    std::string _json;
};

} // namespace Brackwen::Sim::Mail
