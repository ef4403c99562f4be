#include "game/mail/MailCommands.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/loot/Reward.h"
#include "game/mail/MailEvents.h"
#include "game/mail/Mailbox.h"
#include "game/resources/ProtoResource.h"
#include "game/shared/MetaSharedKeys.h"

namespace Brackwen::Sim::Meta::Commands {

void MailContext::Describe(DescriptionOf<MailContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("Message", &MailContext::Message);
}

Ref<MailContext> MailCmd::CreateContext(const Ref<MetaSimulation>& sim, const SharedViews&) const {
    auto context = New<Context>(sim, *this);
    context->Message = sim->Mailbox().TryGet(MsgID);
    return context;
}

bool MailCmd::CheckAdditionalPreconditions(Context& context, IFailedPreconditionHandler& failed) const {
    return context.Message || Refuse(failed, Format("There is no message {0}", MsgID.UniqueID));
}

QZ_COMMAND(MarkMailReadCmd, "meta_sim_commands.mark_mail_read", MsgID)
void MarkMailReadCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    context.Message->MarkAsRead();
    PublishGlobal(sim.EventDispatcher(), MailReadEvent{context.Message});
    if (sim.UnreadMailCount > 0) --sim.UnreadMailCount;
}

QZ_COMMAND(DeleteMailCmd, "meta_sim_commands.delete_mail", MsgID)
void DeleteMailCmd::Apply(Context& context) const {
    context.Sim()->Mailbox().Delete(MsgID);
    PublishGlobal(context.Sim()->EventDispatcher(), MailDeletedEvent{MsgID});
}

QZ_COMMAND(ClaimMailCmd, "meta_sim_commands.claim_mail", MsgID)
void ClaimMailCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    context.Message->ClaimAttachments(sim);
    PublishGlobal(sim.EventDispatcher(), MailAttachmentsClaimedEvent{context.Message});
}

void FetchAndIngestMailContext::Describe(DescriptionOf<FetchAndIngestMailContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("MessagesView", &FetchAndIngestMailContext::MessagesView);
}

QZ_COMMAND(FetchAndIngestExternalMailCmd, "meta_sim_commands.fetch_and_ingest_external_mail")
FetchRequests FetchAndIngestExternalMailCmd::MakeFetchRequests(const Ref<Simulation>& sim) const {
    return {New<MessagesFetchRequest>(sim.Cast<MetaSimulation>()->Mailbox().Box().GlobalName)};
}
Ref<FetchAndIngestMailContext> FetchAndIngestExternalMailCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                            const SharedViews& fetched) const {
    auto context = New<Context>(sim, *this);
    context->MessagesView = fetched.At(&MetaSharedKeys::AllMessages).Cast<MessagesSharedView>();
    return context;
}

// Tells operators why a letter arrives without its gift.
static void ReportLeftOut(const JsonValue& gift) {
    QzLogger::LogError("Mail", "Left out {0} of a letter: there is no such reward, or its amount isn't a number",
                       gift.ToJson());
}

// Reads loot from "attached_loot", which is in the game's own format, and from "rewards", which maps resource names to
// amounts. Services send either or both. Messages from Teak contain the same loot in both, so only "rewards" is read
// there.
static std::vector<GeneratedLoot> LootOf(const JsonObject& data, IProtoResolver& content) {
    std::vector<GeneratedLoot> loot;
    const JsonArray* attached = data["attached_loot"].TryAs<JsonArray>();
    if (attached && data["type"] != JsonValue(MessageSharedView::cTeak))
        for (const JsonValue& item : *attached) {
            if (auto made = GeneratedLoot::TryCreateFromJson(content, item))
                loot.push_back(std::move(*made));
            else
                ReportLeftOut(item);
        }
    const JsonObject* rewards = data["rewards"].TryAs<JsonObject>();
    if (!rewards) return loot;
    for (const auto& [name, amount] : *rewards) {
        const auto resource =
            content.CreateProtoRef<Proto::ProtoResource>(HardCodedProtoIDs::Resources::FromName(name));
        FixedPointNumber number;
        if (!resource || !FixedPointNumber::TryParse(Json::GetValue<std::string>(*rewards, name), number))
            ReportLeftOut(JsonObject{{name, amount}});
        else if (number > 0)
            loot.push_back({.Type = LootType::Resource, .Proto = resource.Proto(), .Amount = number});
    }
    return loot;
}

// Returns the entries that identify the loot's source in telemetry.
static JsonObject SourceOf(const JsonObject& data) {
    JsonObject source;
    for (const auto& [name, value] : data)
        if (name.starts_with("source_sink_")) source.Set(name, value);
    return source;
}

void FetchAndIngestExternalMailCmd::Apply(Context& context) const {
    static const DateTime cEarliestValidTime(CalendarTime{2000, 1, 1}, DateTimeKind::Utc);
    MetaSimulation& sim = *context.Sim();
    IProtoResolver& content = *sim.ProtoResolver();
    std::vector<std::string> movedIDs;
    for (const MessageSharedView& sent : context.MessagesView->Messages) {
        if (sent.Data.IsEmpty()) { // left on the server, so that the player doesn't lose the gift
            QzLogger::LogError("Mail", "The letter '{0}' stays in its box: it has no 'data'", sent.ID);
            continue;
        }
        DateTime start = sent.SentTime;
        DateTime end = sent.Expiration.value_or(start + Mail::Message::cDefaultTimeTilExpiration);
        // Missing times, and times in seconds, are read as 1970, so the mail would expire before the player sees it.
        if (end < cEarliestValidTime) {
            QzLogger::LogWarning("Mail",
                                 "The letter '{0}' counts as sent now: neither 'ts' nor 'expires' is a time in "
                                 "milliseconds since 1970",
                                 sent.ID);
            start = sim.Now().ToDateTime();
            end = start + Mail::Message::cDefaultTimeTilExpiration;
        }
        const Ref<Mail::Message> message = sim.Mailbox().Add(
            New<ExternallyDeliveredMessageContentAdaptor>(content, sent.Data), start, end, SourceOf(sent.Data));
        message->AttachLoot(LootOf(sent.Data, content));
        movedIDs.push_back(sent.ID);
    }
    if (!movedIDs.empty())
        PublishGlobal(sim.EventDispatcher(),
                      RequestExternalDeleteAllMessages{sim.Mailbox().Box(), std::move(movedIDs)});
}

QZ_COMMAND(UpdateUnreadMailCountCmd, "meta_sim_commands.update_unread_mail_count", UnreadCount)
void UpdateUnreadMailCountCmd::Apply(MetaSimulation& sim) const { sim.UnreadMailCount = UnreadCount; }

} // namespace Brackwen::Sim::Meta::Commands
