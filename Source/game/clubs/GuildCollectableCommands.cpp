#include "game/clubs/GuildCollectableCommands.h"

#include "core/logging/QzLogger.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/clubs/ClubsQuest.h"
#include "game/clubs/GuildCollectableOperations.h"
#include "game/commands/Refuse.h"
#include "game/loot/Reward.h"
#include "game/mail/MailEvents.h"
#include "game/mail/Mailbox.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/MetaSharedKeys.h"

#include <algorithm>

namespace Brackwen::Sim::Meta::Commands {

QZ_RECORD(ContributedGuildCollectableRequestEvent, QuantityContributed, CompletedRequest, Loot)
QZ_RECORD(ClaimedGuildCollectableRequestEvent, Collectable, MultipleContributors, ContributorQZID, QuantityReceived,
          CompletedRequest, RequestExpired, Loot)

static void NotifyQuests(MetaSimulation& sim, const ProtoRef<ProtoSticker>& sticker,
                         ClubsQuest::InteractionType interaction) {
    PublishGlobal(sim.EventDispatcher(),
                  ClubsQuest{.Collectable = sticker->ProtoResource.Proto(), .Interaction = interaction});
}

QZ_COMMAND(RequestCollectableFromGuildCmd, "meta_sim_commands.request_collectable_from_guild", Collectable)
void RequestCollectableFromGuildCmd::Apply(MetaSimulation& sim) const {
    sim.LastStickerRequestTime = sim.Now().ToDateTime();
    // The request expires when the player may make another one.
    const auto request =
        New<CreateGuildCollectableRequestOpCmd>(sim.Player()->QzID(), Collectable, sim.StickerRequestCooldownEnd());
    PublishGlobal(sim.EventDispatcher(), RequestSharedValueOp{request});
    NotifyQuests(sim, Collectable, ClubsQuest::InteractionType::Request);
}

GuildCollectableRequestContext::GuildCollectableRequestContext(const Ref<MetaSimulation>& sim,
                                                               const SimCommand& command, const SharedViews& fetched,
                                                               const std::string& requestID)
    : MetaCommandContext(sim, command) {
    const Ref<Object>* view = fetched.Find(&MetaSharedKeys::GuildCollectableRequests);
    const auto requests = view ? view->As<GuildCollectableRequestsSharedView>() : nullptr;
    if (const GuildCollectableRequest* request = requests ? requests->GetRequest(requestID) : nullptr)
        Request = *request;
}

void GuildCollectableRequestContext::Describe(DescriptionOf<GuildCollectableRequestContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("Request", &GuildCollectableRequestContext::Request);
}
void FillGuildCollectableRequestContext::Describe(DescriptionOf<FillGuildCollectableRequestContext>& type) {
    type.Base<GuildCollectableRequestContext>();
    type.Property("AmountContributed", &FillGuildCollectableRequestContext::AmountContributed);
}

static FetchRequests MakeStickerRequestsFetch() {
    return {New<SharedKeyFetchRequest>(MetaSharedKeys::GuildCollectableRequests)};
}

static bool IsOwnRequest(const GuildCollectableRequestContext& context, IFailedPreconditionHandler& failed) {
    if (!context.Request || !context.Request->Collectable) return Refuse(failed, "The request is gone");
    return context.Request->MemberId == context.Sim()->Player()->QzID() ||
           Refuse(failed, "The request is another member's");
}

QZ_COMMAND(CancelGuildCollectableRequestCmd, "meta_sim_commands.cancel_guild_collectable_request", RequestID)
FetchRequests CancelGuildCollectableRequestCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    return MakeStickerRequestsFetch();
}
Ref<GuildCollectableRequestContext> CancelGuildCollectableRequestCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                                    const SharedViews& fetched) const {
    return New<Context>(sim, *this, fetched, RequestID);
}
bool CancelGuildCollectableRequestCmd::CheckAdditionalPreconditions(Context& context,
                                                                    IFailedPreconditionHandler& failed) const {
    return IsOwnRequest(context, failed) &&
           (context.Request->Contributions.empty() || Refuse(failed, "A gift is waiting to be claimed"));
}
static void CancelRequest(MetaSimulation& sim, const GuildCollectableRequest& request) {
    if (request.TotalDonations() == 0) sim.LastStickerRequestTime = DateTime();
    PublishGlobal(sim.EventDispatcher(),
                  RequestSharedValueOp{New<CancelGuildCollectableRequestOpCmd>(request.Id, sim.Player()->QzID())});
}
void CancelGuildCollectableRequestCmd::Apply(Context& context) const {
    CancelRequest(*context.Sim(), *context.Request);
}

int32_t FillGuildCollectableRequestContext::AmountContributed() const {
    return Request ? std::max(0, std::min(Request->RemainingDonations(), QuantityFilled)) : 0;
}

QZ_COMMAND(FillGuildCollectableRequestCmd, "meta_sim_commands.fill_guild_collectable_request", RequestID,
           QuantityFilled)
FetchRequests FillGuildCollectableRequestCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    return MakeStickerRequestsFetch();
}
Ref<FillGuildCollectableRequestContext>
FillGuildCollectableRequestCmd::CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const {
    auto context = New<Context>(sim, *this, fetched, RequestID);
    context->QuantityFilled = QuantityFilled;
    return context;
}
bool FillGuildCollectableRequestCmd::CheckAdditionalPreconditions(Context& context,
                                                                  IFailedPreconditionHandler& failed) const {
    if (!context.Request || !context.Request->Collectable) return Refuse(failed, "The request is gone");
    const MetaSimulation& sim = *context.Sim();
    if (context.Request->MemberId == sim.Player()->QzID()) return Refuse(failed, "The request is the player's own");
    const int32_t sticker = context.Request->Collectable->ProtoResource.ProtoID();
    return sim.Resources()->At(sticker)->CanSpend(context.AmountContributed()) ||
           Refuse(failed, "The player doesn't have that many");
}
void FillGuildCollectableRequestCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    const GuildCollectableRequest& request = *context.Request;
    const int32_t amount = context.AmountContributed();
    const int32_t missing = request.RemainingDonations() - amount;
    QzLogger::LogDebug("FillGuildCollectableRequestCmd",
                       "Previous donation amount was {0}, contributed {1}, remaining: {2}", request.TotalDonations(),
                       amount, missing);
    sim->Resources()->At(request.Collectable->ProtoResource.ProtoID())->Spend(amount);
    std::vector<GeneratedLoot> loot;
    const auto misc = sim->ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    if (misc->DonateStickerLoot)
        loot = Reward(*sim, *misc->DonateStickerLoot, New<MetaSimContext>(sim), {.Celebration = false});
    PublishGlobal(sim->EventDispatcher(),
                  ContributedGuildCollectableRequestEvent{amount, missing < 1, std::move(loot)});
    PublishGlobal(sim->EventDispatcher(), RequestSharedValueOp{New<FillGuildCollectableRequestOpCmd>(
                                              RequestID, sim->Player()->QzID(), amount)});
    NotifyQuests(*sim, request.Collectable, ClubsQuest::InteractionType::FillRequest);
}

QZ_COMMAND(ClaimGuildCollectableRequestCmd, "meta_sim_commands.claim_guild_collectable_request", RequestID)
FetchRequests ClaimGuildCollectableRequestCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    return MakeStickerRequestsFetch();
}
Ref<GuildCollectableRequestContext> ClaimGuildCollectableRequestCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                                   const SharedViews& fetched) const {
    return New<Context>(sim, *this, fetched, RequestID);
}
bool ClaimGuildCollectableRequestCmd::CheckAdditionalPreconditions(Context& context,
                                                                   IFailedPreconditionHandler& failed) const {
    return IsOwnRequest(context, failed);
}
static int32_t CountGifts(const GuildCollectableRequest& request) {
    int32_t amount = 0;
    for (const auto& contribution : request.Contributions) amount += contribution.Amount;
    return amount;
}
static GeneratedLoot MakeGift(const GuildCollectableRequest& request) {
    return {.Type = LootType::Resource,
            .Proto = request.Collectable->ProtoResource.Proto(),
            .Amount = FixedPointNumber(CountGifts(request))};
}
static void ClaimGifts(MetaSimulation& sim, const GuildCollectableRequest& request) {
    const auto& contributions = request.Contributions;
    const int32_t amount = CountGifts(request);
    QzLogger::LogDebug("ClaimGuildCollectableRequestCmd",
                       "Claiming {0} donations for collectable {1}, received from {2} contributors. Remaining: {3}",
                       amount, request.Collectable.ProtoID(), contributions.size(), request.RemainingDonations());
    std::vector<GeneratedLoot> loot;
    if (amount >= 1) {
        loot.push_back(MakeGift(request));
        GrantLoot(sim, loot, {.Celebration = false});
    }
    PublishGlobal(sim.EventDispatcher(),
                  ClaimedGuildCollectableRequestEvent{.Collectable = request.Collectable,
                                                      .MultipleContributors = contributions.size() > 1,
                                                      .ContributorQZID =
                                                          contributions.size() == 1 ? contributions[0].MemberId : -1,
                                                      .QuantityReceived = amount,
                                                      .CompletedRequest = request.RemainingDonations() < 1,
                                                      .RequestExpired = request.IsExpired(sim.Now().ToDateTime()),
                                                      .Loot = std::move(loot)});
    PublishGlobal(sim.EventDispatcher(),
                  RequestSharedValueOp{New<ClaimGuildCollectableRequestOpCmd>(request.Id, amount)});
    NotifyQuests(sim, request.Collectable, ClubsQuest::InteractionType::Claim);
}
void ClaimGuildCollectableRequestCmd::Apply(Context& context) const { ClaimGifts(*context.Sim(), *context.Request); }

void EndGuildCollectableRequests(MetaSimulation& sim, const GuildCollectableRequestsSharedView& requests) {
    for (const auto& [id, request] : requests.Requests()) {
        if (request.MemberId != sim.Player()->QzID()) continue;
        if (request.Collectable && !request.Contributions.empty()) ClaimGifts(sim, request);
        CancelRequest(sim, request);
    }
}

void SendGuildCollectables(MetaSimulation& sim, int64_t memberId, const GuildCollectableRequestsSharedView& requests,
                           const std::vector<GeneratedLoot>& cardPrize) {
    JsonArray gifts;
    for (const auto& [id, request] : requests.Requests()) {
        if (request.MemberId != memberId) continue;
        if (const int32_t amount = CountGifts(request); request.Collectable && amount > 0) {
            gifts.Add(MakeGift(request).ToJson());
            PublishGlobal(sim.EventDispatcher(),
                          RequestSharedValueOp{New<ClaimGuildCollectableRequestOpCmd>(id, amount)});
        }
        PublishGlobal(sim.EventDispatcher(),
                      RequestSharedValueOp{New<CancelGuildCollectableRequestOpCmd>(id, memberId)});
    }
    for (const GeneratedLoot& loot : cardPrize) gifts.Add(loot.ToJson());
    if (gifts.IsEmpty()) return;
    sim.Publish(RequestExternalSendMessage{
        .ToQZID = memberId,
        .MessageBox = sim.Mailbox().Box(),
        .MessageData = {{"proto", int64_t{HardCodedProtoIDs::ExternalMail::DonationsReceived}},
                        {"attached_loot", std::move(gifts)}},
        .TimeToLive = TimeSpan::FromDays(30)});
}

} // namespace Brackwen::Sim::Meta::Commands
