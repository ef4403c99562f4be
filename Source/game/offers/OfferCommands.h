#pragma once
// Commands that start offers or record that they were seen, and effects that start and end offers during live events.
#include "game/commands/SimCommand.h"
#include "game/effects/ProtoScheduledEventEffect.h"
#include "game/offers/ProtoTacticalOffer.h"
#include "runtime/json/JsonValue.h"

namespace Brackwen::Sim::Meta::Commands {

class TriggerOfferCmd final : public MetaCommand {
public:
    explicit TriggerOfferCmd(ProtoRef<ProtoTacticalOffer> offer = {}) : Offer(std::move(offer)) {}
    static void Describe(DescriptionOf<TriggerOfferCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoTacticalOffer> Offer;
};

// Records that the player has seen an offer's popup.
class SeenTacticalOfferCmd final : public MetaCommand {
public:
    explicit SeenTacticalOfferCmd(std::string offerName = {}) : OfferName(std::move(offerName)) {}
    static void Describe(DescriptionOf<SeenTacticalOfferCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    std::string OfferName; // the offer's id, or the name of its content
};

// The offers that the server has selected for the player. See TacticalOfferManager.h for the format.
class TargetedOffersView final : public Object {
public:
    explicit TargetedOffersView(JsonValue data = {}) : Data(std::move(data)) {}
    static void Describe(DescriptionOf<TargetedOffersView>& type);
    const JsonValue Data;
};
class FetchTargetedOffersContext final : public MetaCommandContext {
public:
    using MetaCommandContext::MetaCommandContext;
    static void Describe(DescriptionOf<FetchTargetedOffersContext>& type);

    Ref<TargetedOffersView> TargetedOffers;
};
class FetchTargetedOffersCmd final : public ContextualMetaCommand<FetchTargetedOffersContext> {
public:
    static void Describe(DescriptionOf<FetchTargetedOffersCmd>& type);
    FetchRequests MakeFetchRequests(const Ref<Simulation>& sim) const override;
    Ref<Context> CreateContext(const Ref<MetaSimulation>& sim, const SharedViews& fetched) const override;
    void Apply(Context& context) const override;
};

// Starts the store's gift of the day. The gift expires at the end of the day.
class ActivateFreeOfferInStoreCmd final : public MetaCommand {
public:
    explicit ActivateFreeOfferInStoreCmd(ProtoRef<ProtoTacticalOffer> proto = {}) : ProtoData(std::move(proto)) {}
    static void Describe(DescriptionOf<ActivateFreeOfferInStoreCmd>& type);
    bool CheckAdditionalPreconditions(MetaSimulation& sim, IFailedPreconditionHandler& failed) const override;
    void Apply(MetaSimulation& sim) const override;

    ProtoRef<ProtoTacticalOffer> ProtoData;
};

class DEBUG_SetTacticalOfferSubscriptionsCmd final : public MetaCommand {
public:
    static void Describe(DescriptionOf<DEBUG_SetTacticalOfferSubscriptionsCmd>& type);
    void Apply(MetaSimulation& sim) const override;

    bool ActivateSubscriptions = false;
};

} // namespace Brackwen::Sim::Meta::Commands

namespace Brackwen::Sim::Proto {

// Starts an offer that lasts until the live event ends. The same offer can also be active independently of the event.
class ActivateTacticalOfferEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<ActivateTacticalOfferEffect>& type);
    Task<> Execute(IContext& context) override;
    const ProtoRef<ProtoTacticalOffer>& Offer() const noexcept { return _proto; }

private:
    ProtoRef<ProtoTacticalOffer> _proto;
    Ref<ProtoRequirement<MetaSimContext>> _requirement; // may be null
};

class DeactivateTacticalOfferEffect final : public ProtoScheduledEventEffect {
public:
    static void Describe(DescriptionOf<DeactivateTacticalOfferEffect>& type);
    Task<> Execute(IContext& context) override;

private:
    ProtoRef<ProtoTacticalOffer> _proto;
};

} // namespace Brackwen::Sim::Proto
