#include "game/loyalty/Loyalty.h"

#include "content/IProtoResolver.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/quests/GenericQuestUpdate.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim::Meta {

void WyCorvathPersistence::Describe(DescriptionOf<WyCorvathPersistence>& type) {
    using Self = WyCorvathPersistence;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _anonymousAccount, _vipLevel)
    QZ_EACH(QZ_PROPERTY, VIPLevel, IsLPDue, NextLPGain)
    QZ_EACH(QZ_METHOD, IsAnonymousAccount, IsLPCappedForDay)
}

Ref<ProtoMiscellaneous> WyCorvathPersistence::ProtoMisc() const {
    return Sim()->ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
}

bool WyCorvathPersistence::IsLPCappedForDay() const {
    return MetaSim()->TotalLPIntervalsGranted >= ProtoMisc()->LPRewardTotalIntervals;
}

bool WyCorvathPersistence::IsLPDue() const {
    const TimeSpan sinceLast = Sim()->Now().ToDateTime() - MetaSim()->LastLPIntervalGranted;
    return !IsLPCappedForDay() && sinceLast >= ProtoMisc()->LPRewardInterval;
}

int32_t WyCorvathPersistence::NextLPGain() const {
    return IsLPCappedForDay() ? 0 : ProtoMisc()->LPRewardIntervalAmount->Evaluate(New<MetaSimContext>(MetaSim()));
}

static void Grant(MetaSimulation& sim, int32_t resourceID, int32_t amount) {
    const auto resource = sim.ProtoResolver()->GetByID<Proto::ProtoResource>(resourceID);
    GrantLoot(sim, {{.Type = LootType::Resource, .Proto = resource, .Amount = FixedPointNumber(amount)}},
              {.Celebration = false});
}

void WyCorvathPersistence::GrantVIPPoints(int32_t vipPoints) {
    Grant(*MetaSim(), HardCodedProtoIDs::Resources::BelwickPoints, vipPoints);
    PublishGlobal(EventDispatcher(), UpdateCorvathVIPPointsEvent{vipPoints});
}

void WyCorvathPersistence::Listen(SimSubscriber& events) {
    events.SubscribeGlobal(EventDispatcher(), {this, &WyCorvathPersistence::OnNewDay});
    events.SubscribeGlobal(EventDispatcher(), {this, &WyCorvathPersistence::OnFetchedCorvathPlayerState});
}

void WyCorvathPersistence::OnNewDay(const NewDayEvent&) { MetaSim()->TotalLPIntervalsGranted = 0; }

void WyCorvathPersistence::OnFetchedCorvathPlayerState(const FetchedCorvathPlayerStateEvent& fetched) {
    _vipLevel = fetched.View->CurrentStatusView->Tier;
}

} // namespace Brackwen::Sim::Meta

namespace Brackwen::Sim::Meta::Commands {

void FetchCorvathPlayerStateContext::Describe(DescriptionOf<FetchCorvathPlayerStateContext>& type) {
    type.Base<MetaCommandContext>();
    type.Property("MetaSim", &FetchCorvathPlayerStateContext::Sim);
    type.Field("LoyaltyView", &FetchCorvathPlayerStateContext::LoyaltyView);
    type.Field("EndOfStatusView", &FetchCorvathPlayerStateContext::EndOfStatusView);
}

QZ_COMMAND(FetchCorvathPlayerStateCmd, "meta_sim_commands.fetch_corvath_player_state")
FetchRequests FetchCorvathPlayerStateCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    return {New<CorvathFetchRequest>(MetaSharedKeys::CorvathPlayerLoyalty),
            New<CorvathFetchRequest>(MetaSharedKeys::CorvathVIPCheckEndOfStatus)};
}
Ref<FetchCorvathPlayerStateContext> FetchCorvathPlayerStateCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                              const SharedViews& fetched) const {
    auto context = New<Context>(sim, *this);
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::CorvathPlayerLoyalty))
        context->LoyaltyView = view->As<CorvathPlayerLoyaltyExternalView>();
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::CorvathVIPCheckEndOfStatus))
        context->EndOfStatusView = view->As<CorvathVIPCheckForEndOfStatusView>();
    return context;
}
void FetchCorvathPlayerStateCmd::Apply(Context& context) const {
    const Ref<MetaSimulation> sim = context.Sim();
    if (context.LoyaltyView && context.LoyaltyView->IsKnown) {
        const int32_t points = context.LoyaltyView->LoyaltyPoints;
        if (!sim->Loyalty()->IsAnonymousAccount()) sim->Resources()->LP()->SetStackCount(points);
        sim->Publish(FetchedCorvathLoyaltyPointsEvent{static_cast<uint32_t>(points)});
    }
    if (context.EndOfStatusView && context.EndOfStatusView->CurrentStatusView)
        sim->Publish(FetchedCorvathPlayerStateEvent{context.EndOfStatusView});
}

void GrantScheduledLPContext::Describe(DescriptionOf<GrantScheduledLPContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("ProtoResourceLP", &GrantScheduledLPContext::ProtoResourceLP);
}

QZ_COMMAND(GrantScheduledLPCmd, "meta_sim_commands.grant_scheduled_lp", AnonymousUser)
Ref<GrantScheduledLPContext> GrantScheduledLPCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                const SharedViews&) const {
    auto context = New<Context>(sim, *this);
    context->ProtoResourceLP = sim->Resources()->LP()->Proto();
    return context;
}
void GrantScheduledLPCmd::PreExecute(Context& context) const {
    context.Sim()->Publish(SetSourceSinkFieldsEvent{.Cat01 = "grant_scheduled_lp",
                                                    .Cat02 = std::string(context.ProtoResourceLP->ProtoName()),
                                                    .Name = TextOf(context.ProtoResourceLP->FriendlyName),
                                                    .Push = true});
}
void GrantScheduledLPCmd::Apply(Context& context) const {
    MetaSimulation& sim = *context.Sim();
    ++sim.TotalLPIntervalsGranted;
    sim.LastLPIntervalGranted = sim.Now().ToDateTime();
    const auto misc = sim.ProtoResolver()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    const int32_t amount = misc->LPRewardIntervalAmount->Evaluate(New<MetaSimContext>(context.Sim()));
    Grant(sim, HardCodedProtoIDs::Resources::LP, amount);
    if (!AnonymousUser) ReportToBackend(sim, amount);
    sim.Publish(PopSourceSinkFieldsEvent());
}

// The first report contains the player's entire balance, because the backend doesn't know the player yet.
void GrantScheduledLPCmd::ReportToBackend(MetaSimulation& sim, int32_t amount) {
    using Reason = WyCorvathPersistence::BalanceUpdateReason;
    Reason reason = Reason::GlpConversion;
    if (sim.Loyalty()->IsAnonymousAccount()) {
        amount = sim.Resources()->LP()->Current();
        sim.Loyalty()->ConvertAnonymousAccount();
        reason = Reason::InitialMigration;
    }
    PublishGlobal(sim.EventDispatcher(),
                  UpdateCorvathPlayerLoyaltyEvent{static_cast<uint32_t>(amount), static_cast<int32_t>(reason)});
}

QZ_COMMAND(SeenLPStoreCmd, "meta_sim_commands.seen_lp_store")
void SeenLPStoreCmd::Apply(MetaSimulation& sim) const {
    if (!std::exchange(sim.HasSeenLPStore, true)) sim.Publish(GenericQuestUpdate{"show_lp_store"});
}

} // namespace Brackwen::Sim::Meta::Commands
