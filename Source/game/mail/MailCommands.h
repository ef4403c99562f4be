#pragma once
// Commands for fetching, reading, claiming and deleting the player's mail.
//
//     co_await dispatcher.CheckAndDispatchAsync(New<ClaimMailCmd>(message->ID()));
//     co_await dispatcher.CheckAndDispatchAsync(New<DeleteMailCmd>(message->ID()));
#include "game/commands/SimCommand.h"
#include "game/mail/Message.h"
#include "game/messages/ServerMessages.h"

namespace Brackwen::Sim::Meta::Commands {

class MailContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<MailContext>& type);

    Ref<Mail::Message> Message; // null if there is no such message
};

// Base class of the commands for a single message. They are refused if the message doesn't exist.
class MailCmd : public ContextualMetaCommand<MailContext> {
public:
    explicit MailCmd(Mail::MessageID message = {}) : MsgID(message) {}
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const final;
    bool CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const final;

    Mail::MessageID MsgID;
};

class MarkMailReadCmd final : public MailCmd {
public:
    using MailCmd::MailCmd;
    static void Describe(DescriptionOf<MarkMailReadCmd>& type);
    void Apply(Context& context) const override;
};

class DeleteMailCmd final : public MailCmd {
public:
    using MailCmd::MailCmd;
    static void Describe(DescriptionOf<DeleteMailCmd>& type);
    void Apply(Context& context) const override;
};

// Gives the attachments to the player, unless they were already claimed.
class ClaimMailCmd final : public MailCmd {
public:
    using MailCmd::MailCmd;
    static void Describe(DescriptionOf<ClaimMailCmd>& type);
    void Apply(Context& context) const override;
};

class FetchAndIngestMailContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<FetchAndIngestMailContext>& type);

    Ref<MessagesSharedView> MessagesView;
};

// Moves the player's messages from the server into the mailbox.
class FetchAndIngestExternalMailCmd final : public ContextualMetaCommand<FetchAndIngestMailContext> {
public:
    static void Describe(DescriptionOf<FetchAndIngestExternalMailCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void Apply(Context& context) const override;
};

// Stores the player's number of unread messages. The client fetches this number from the server.
class UpdateUnreadMailCountCmd final : public MetaCommand {
public:
    explicit UpdateUnreadMailCountCmd(int32_t unreadCount = 0) : UnreadCount(unreadCount) {}
    static void Describe(DescriptionOf<UpdateUnreadMailCountCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    int32_t UnreadCount;
};

} // namespace Brackwen::Sim::Meta::Commands
