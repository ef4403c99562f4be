#pragma once
// What a message shows. The texts and images come from a template in the content, whose expressions see what the
// message knows: the player, the data that came with it, the result of a league.
//
//     const Ref<MessageContent> content = message->Content();
//     if (content->IsValid()) title->SetText(content->Text("title").value_or(""));
//
// A patch may take the template away. Only IsValid() may be asked of such a message, and the next session removes it.
#include "game/mail/ProtoMailMessageTemplate.h"
#include "simulation/persistency/PersistencyRef.h"

#include <optional>

namespace Brackwen::Sim::Mail {

class MessageContent : public Object {
public:
    static void Describe(DescriptionOf<MessageContent>& type);

    bool IsValid() const { return Template() != nullptr; }
    std::string BriefViewTemplate() const;    // of its row in the list
    std::string DetailedViewTemplate() const; // of the whole message
    TimeSpan ExpiresIn() const;               // from now on

    std::vector<std::string> TextKeys() const;
    std::vector<std::string> ImageKeys() const;
    // Nothing for what the template doesn't have, and for what can't be evaluated.
    std::optional<std::string> Text(const std::string& key) const;
    std::optional<std::string> Image(const std::string& key) const;

protected:
    virtual Ref<AnyProtoMailMessageTemplate> Template() const = 0;
    virtual Ref<Object> CreateContext() const = 0; // which the template's expressions see

    Ref<AnyProtoMailMessageTemplate> RequireTemplate() const;
};

// Of a template whose expressions see a TContext.
template<class TContext> class MessageContentDrivenByProto : public MessageContent {
public:
    using TemplateProto = ProtoMailMessageTemplate<TContext>;

protected:
    MessageContentDrivenByProto() = default; // to be loaded
    explicit MessageContentDrivenByProto(ProtoRef<TemplateProto> proto) : _protoRef(std::move(proto)) {}
    Ref<AnyProtoMailMessageTemplate> Template() const override { return _protoRef.Proto(); }

    ProtoRef<TemplateProto> _protoRef;
};

// The game's own mail. It tells of the player as he is when he reads it.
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

// Of a message that the server delivered.
class ExternallyDeliveredMessageContentAdaptor final : public MessageContentDrivenByProto<ExternalMailContext> {
public:
    ExternallyDeliveredMessageContentAdaptor() = default;
    // The data names the template, by id or by path. One that isn't there gives way to the default one.
    ExternallyDeliveredMessageContentAdaptor(IProtoResolver& content, const JsonObject& data);
    static void Describe(DescriptionOf<ExternallyDeliveredMessageContentAdaptor>& type);

protected:
    Ref<Object> CreateContext() const override;

private:
    std::string _json;
};

} // namespace Brackwen::Sim::Mail
