#pragma once
// Lists offers by the event that triggers them. It doesn't start any offers, and is only there for callers that query
// it. Offers start by their own triggers (OfferTrigger.h).
//
//     "offer_triggers": {"PlayerLevelUpEvent": {"offers": [
//         {"offer": "tactical_offers.starter", "duration": "2h", "requirement": {"exp": "Event.PreviousLevel == 4"}}]}}
//
//     for (const Ref<ProtoTacticalOfferTriggerSet>& set : config->OfferTriggers)
//         for (const auto& trigger : set->GetAllTriggeredByEvent(event)) …
#include "core/events/Event.h"
#include "game/offers/ProtoTacticalOffer.h"

#include <optional>

namespace Brackwen::Sim::Proto {

class ProtoTacticalOfferTriggerSet final : public ProtoComponent {
public:
    class OfferTrigger final : public ProtoComponent {
    public:
        static void Describe(DescriptionOf<OfferTrigger>& type);

        ProtoRef<ProtoTacticalOffer> Offer;
        std::optional<TimeSpan> OverrideDuration; // in place of the offer's own
        Ref<AnyProtoRequirement> TriggerRequirements;
    };

    static void Describe(DescriptionOf<ProtoTacticalOfferTriggerSet>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::vector<Ref<OfferTrigger>> GetAllTriggeredByEvent(const Ref<Core::Event>& event) const; // in listed order

    std::string EventName; // a name in OfferEvents.cpp
    std::vector<Ref<OfferTrigger>> OfferTriggers;
};

class ProtoTacticalOfferTriggerConfig final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoTacticalOfferTriggerConfig>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override {
        return {OfferTriggers.begin(), OfferTriggers.end()};
    }

    std::vector<Ref<ProtoTacticalOfferTriggerSet>> OfferTriggers; // without unknown events
};

} // namespace Brackwen::Sim::Proto
