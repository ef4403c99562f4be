#include "game/offers/OfferCommands.h"

#include "game/MetaSimulation.h"
#include "game/commands/Refuse.h"
#include "game/offers/GiftOfTheDay.h"
#include "game/offers/TacticalOfferManager.h"
#include "game/shared/FetchRequest.h"
#include "game/shared/MetaSharedKeys.h"
#include "runtime/tasks/TaskCompletionSource.h"

namespace Brackwen::Sim::Meta::Commands {

QZ_COMMAND(TriggerOfferCmd, "meta_sim_commands.trigger_offer", Offer)
void TriggerOfferCmd::Apply(MetaSimulation& sim) const { sim.TacticalOfferManager()->ActivateOffer(Offer.Proto()); }

QZ_COMMAND(SeenTacticalOfferCmd, "meta_sim_commands.seen_tactical_offer", OfferName)
void SeenTacticalOfferCmd::Apply(MetaSimulation& sim) const {
    if (const Ref<TacticalOffer> offer = sim.TacticalOfferManager()->GetActiveTacticalOffer(OfferName))
        offer->IncreasePopupShowCount();
}

QZ_RECORD(TargetedOffersView, Data)
void FetchTargetedOffersContext::Describe(DescriptionOf<FetchTargetedOffersContext>& type) {
    type.Base<MetaCommandContext>();
    type.Field("TargetedOffers", &FetchTargetedOffersContext::TargetedOffers);
}
QZ_COMMAND(FetchTargetedOffersCmd, "meta_sim_commands.fetch_targeted_offers")
FetchRequests FetchTargetedOffersCmd::MakeFetchRequests(const Ref<Simulation>&) const {
    return {New<SharedKeyFetchRequest>(MetaSharedKeys::TargetedOffers)};
}
Ref<FetchTargetedOffersContext> FetchTargetedOffersCmd::CreateContext(const Ref<MetaSimulation>& sim,
                                                                      const SharedViews& fetched) const {
    auto context = New<Context>(sim, *this);
    if (const Ref<Object>* view = fetched.Find(&MetaSharedKeys::TargetedOffers))
        context->TargetedOffers = view->As<TargetedOffersView>();
    return context;
}
void FetchTargetedOffersCmd::Apply(Context& context) const {
    if (context.TargetedOffers)
        context.Sim()->TacticalOfferManager()->UpdateTargetedOffers(context.TargetedOffers->Data);
}

QZ_COMMAND(ActivateFreeOfferInStoreCmd, "meta_sim_commands.activate_free_offer_in_store", ProtoData)
bool ActivateFreeOfferInStoreCmd::CheckAdditionalPreconditions(MetaSimulation& sim,
                                                               IFailedPreconditionHandler& failed) const {
    return (ProtoData && ProtoData == GiftOfTheDay(RefTo(&sim))) ||
           Refuse(failed, Format("The store doesn't give '{0}' away today", ProtoData));
}
void ActivateFreeOfferInStoreCmd::Apply(MetaSimulation& sim) const {
    const DateTime tomorrow = sim.Now().ToDateTime().Date() + TimeSpan::FromDays(1);
    if (const Ref<ProtoTacticalOffer> proto = ProtoData.Proto())
        sim.TacticalOfferManager()->ActivateOffer(proto, std::string(proto->ProtoName()), tomorrow);
}

QZ_COMMAND(DEBUG_SetTacticalOfferSubscriptionsCmd, "meta_sim_commands.DEBUG_set_tactical_offer_subscriptions",
           ActivateSubscriptions)
void DEBUG_SetTacticalOfferSubscriptionsCmd::Apply(MetaSimulation& sim) const {
    sim.TacticalOfferManager()->SetSubscriptionsEnabled(ActivateSubscriptions);
}

} // namespace Brackwen::Sim::Meta::Commands

namespace Brackwen::Sim::Proto {

void ActivateTacticalOfferEffect::Describe(DescriptionOf<ActivateTacticalOfferEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
    QZ_KEY(_proto, "proto").Required("ActivateTacticalOfferEffect must specify a ProtoTacticalOffer.");
    QZ_KEY(_requirement, "requirement").Validated();
}
Task<> ActivateTacticalOfferEffect::Execute(IContext& context) {
    const Ref<ProtoTacticalOffer> offer = _proto.Proto();
    if (offer && (!_requirement || _requirement->CheckRequirements(&context)))
        context.Sim()->TacticalOfferManager()->ActivateOffer(
            offer, TacticalOfferManager::OfferIDInEvent(*offer, context.EventId), context.EndTime);
    return CompletedTask();
}

void DeactivateTacticalOfferEffect::Describe(DescriptionOf<DeactivateTacticalOfferEffect>& type) {
    ProtoDescription b(type);
    b.Base<ProtoScheduledEventEffect>();
    QZ_KEY(_proto, "proto").Required("DeactivateTacticalOfferEffect must specify a ProtoTacticalOffer.");
}
Task<> DeactivateTacticalOfferEffect::Execute(IContext& context) {
    if (const Ref<ProtoTacticalOffer> offer = _proto.Proto())
        context.Sim()->TacticalOfferManager()->DeactivateOffer(
            TacticalOfferManager::OfferIDInEvent(*offer, context.EventId));
    return CompletedTask();
}

} // namespace Brackwen::Sim::Proto
