#pragma once
// The contents of a message. The texts and images come from a template in the content, whose expressions see what the
// message knows: the player, the data that came with it, the result of a league.
//
//     const Ref<MessageContent> content = message->Content();
//     if (content->IsValid()) title->_text = content->Text("title").value_or("");
//
// A patch may remove the template. Then only IsValid() may be called. The next session gives the player what is
// attached, and removes the message.
#include "game/mail/ProtoMailMessageTemplate.h"
#include "simulation/persistency/PersistencyRef.h"

#include <optional>

namespace Brackwen::Sim::Mail {

class MessageContent : public Object {
public:
    static void Describe(DescriptionOf<MessageContent>& type);

    bool IsValid() const { return Template() != nullptr; }
    std::string BriefViewTemplate() const;    // for its row in the list
    std::string DetailedViewTemplate() const; // for the whole message
    TimeSpan ExpiresIn() const;               // from now on

    std::vector<std::string> TextKeys() const;
    std::vector<std::string> ImageKeys() const;
    // Empty if the template doesn't have the key, or if it can't be evaluated.
    std::optional<std::string> Text(const std::string& key) const;
    std::optional<std::string> Image(const std::string& key) const;

protected:
    virtual Ref<AnyProtoMailMessageTemplate> Template() const = 0;
    virtual Ref<Object> CreateContext() const = 0; // for the template's expressions

    Ref<AnyProtoMailMessageTemplate> RequireTemplate() const;
};

// The content of a message whose template has expressions for a TContext.
template<class TContext> class MessageContentDrivenByProto : public MessageContent {
public:
    using TemplateProto = ProtoMailMessageTemplate<TContext>;

protected:
    MessageContentDrivenByProto() = default; // for loading
    explicit MessageContentDrivenByProto(ProtoRef<TemplateProto> proto) : _protoRef(std::move(proto)) {}
    Ref<AnyProtoMailMessageTemplate> Template() const override { return _protoRef.Proto(); }

    ProtoRef<TemplateProto> _protoRef;
};

// The game's own mail. Its texts show the player's state at the time of reading.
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

// The content of a message that the server delivered.
class ExternallyDeliveredMessageContentAdaptor final : public MessageContentDrivenByProto<ExternalMailContext> {
public:
    ExternallyDeliveredMessageContentAdaptor() = default;
    // The data names the template, by id or by path. If there is no such template, the default one is used.
    ExternallyDeliveredMessageContentAdaptor(IProtoResolver& content, const JsonObject& data);
    static void Describe(DescriptionOf<ExternallyDeliveredMessageContentAdaptor>& type);

protected:
    Ref<Object> CreateContext() const override;

private:
    std::string _json;
};

} // namespace Brackwen::Sim::Mail
