#pragma once
// Lists offers by the event that triggers them. The list is only informational and doesn't start any offers. Offers are
// started by their own triggers (OfferTrigger.h).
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
        std::optional<TimeSpan> OverrideDuration; // replaces the offer's default duration
        Ref<AnyProtoRequirement> TriggerRequirements;
    };

    static void Describe(DescriptionOf<ProtoTacticalOfferTriggerSet>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;

    std::vector<Ref<OfferTrigger>> GetAllTriggeredByEvent(const Ref<Core::Event>& event) const; // in listed order

    std::string EventName; // one of the names in OfferEvents.cpp
    std::vector<Ref<OfferTrigger>> OfferTriggers;
};

class ProtoTacticalOfferTriggerConfig final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoTacticalOfferTriggerConfig>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override {
        return {OfferTriggers.begin(), OfferTriggers.end()};
    }

    std::vector<Ref<ProtoTacticalOfferTriggerSet>> OfferTriggers; // excludes unknown events
};

} // namespace Brackwen::Sim::Proto
