#include "game/loyalty/Loyalty.h"

#include "content/IProtoResolver.h"
#include "core/config/Json.h"
#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/shared/MetaSharedKeys.h"
#include "game/telemetry/SourceSinkEvents.h"

namespace Brackwen::Sim {

CorvathPlayerLoyaltyExternalView::CorvathPlayerLoyaltyExternalView(const JsonValue& json)
    : LoyaltyPoints(json.IsNull() ? 0 : static_cast<int32_t>(json.As<int64_t>())) {}

CorvathVIPCurrentStatusView::CorvathVIPCurrentStatusView(const JsonValue& json)
    : Tier(Json::GetValue<int32_t>(json, "Tier")), InternalTier(Json::GetValue<int32_t>(json, "InternalTier")),
      DurationDays(Json::GetValue<int32_t>(json, "DurationDays")) {}

CorvathVIPCheckForEndOfStatusView::CorvathVIPCheckForEndOfStatusView(const JsonValue& json)
    : EventType(Json::GetValue<std::string>(json, "EventType")) {
    if (const JsonValue& status = json["CurrentStatus"]; status.Is<JsonObject>())
        CurrentStatusView = New<CorvathVIPCurrentStatusView>(status);
}

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Meta {

void WyCorvathPersistence::Describe(DescriptionOf<WyCorvathPersistence>& type) {
    using Self = WyCorvathPersistence;
    type.Base<SimObject>().Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _anonymousAccount, _vipLevel)
    type.Property("VIPLevel", &WyCorvathPersistence::VIPLevel);
    type.Property("NextLPGain", &WyCorvathPersistence::NextLPGain);
}

Ref<Proto::ProtoMiscellaneous> WyCorvathPersistence::ProtoMisc() const {
    return Sim()->ProtoResolver()->GetByID<Proto::ProtoMiscellaneous>(Proto::HardCodedProtoIDs::Misc);
}

bool WyCorvathPersistence::IsLPCappedForDay() const {
    return MetaSim()->TotalLPIntervalsGranted >= ProtoMisc()->LPRewardTotalIntervals;
}

int32_t WyCorvathPersistence::NextLPGain() const {
    return IsLPCappedForDay() ? 0 : ProtoMisc()->LPRewardIntervalAmount->Evaluate(New<MetaSimContext>(MetaSim()));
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

namespace {

class CorvathFetchRequest final : public FetchRequest {
public:
    explicit CorvathFetchRequest(const ISharedKey& key) : _key(key) {}
    const ISharedKey& SharedKey() const override { return _key; }
    std::optional<JsonValue> ToJson() const override { return JsonObject(); }

private:
    const ISharedKey& _key;
};

} // namespace

void FetchCorvathPlayerStateContext::Describe(DescriptionOf<FetchCorvathPlayerStateContext>& type) {
    type.Base<MetaCommandContext>();
    type.Property("MetaSim", &FetchCorvathPlayerStateContext::Sim);
    type.Field("LoyaltyView", &FetchCorvathPlayerStateContext::LoyaltyView);
    type.Field("EndOfStatusView", &FetchCorvathPlayerStateContext::EndOfStatusView);
}

COMMAND(FetchCorvathPlayerStateCmd, "meta_sim_commands.fetch_corvath_player_state")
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
    if (context.LoyaltyView) {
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

COMMAND(GrantScheduledLPCmd, "meta_sim_commands.grant_scheduled_lp", AnonymousUser)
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
    using Reason = WyCorvathPersistence::BalanceUpdateReason;
    MetaSimulation& sim = *context.Sim();
    ++sim.TotalLPIntervalsGranted;
    sim.LastLPIntervalGranted = sim.Now().ToDateTime();
    const auto misc = sim.ProtoResolver()->GetByID<Proto::ProtoMiscellaneous>(Proto::HardCodedProtoIDs::Misc);
    int32_t amount = misc->LPRewardIntervalAmount->Evaluate(New<MetaSimContext>(context.Sim()));
    sim.Resources()->LP()->Credit(amount);
    if (AnonymousUser) return;
    Reason reason = Reason::GlpConversion;
    if (sim.Loyalty()->IsAnonymousAccount()) {
        amount = sim.Resources()->LP()->Current();
        sim.Loyalty()->ConvertAnonymousAccount();
        reason = Reason::InitialMigration;
    }
    PublishGlobal(sim.EventDispatcher(),
                  UpdateCorvathPlayerLoyaltyEvent{static_cast<uint32_t>(amount), static_cast<int32_t>(reason)});
}

COMMAND(SeenLPStoreCmd, "meta_sim_commands.seen_lp_store")
void SeenLPStoreCmd::Apply(MetaSimulation& sim) const { sim.HasSeenLPStore = true; }

} // namespace Brackwen::Sim::Meta::Commands
