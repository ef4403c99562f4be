#pragma once
// Which offers an event calls for, in one list beside the offers' own triggers (OfferTrigger.h). The player's
// simulation goes by those; this list only answers who asks it.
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

    std::vector<Ref<OfferTrigger>> GetAllTriggeredByEvent(const Ref<Core::Event>& event) const; // in their order

    std::string EventName; // OfferEvents.h
    std::vector<Ref<OfferTrigger>> OfferTriggers;
};

class ProtoTacticalOfferTriggerConfig final : public ProtoObject {
public:
    static void Describe(DescriptionOf<ProtoTacticalOfferTriggerConfig>& type);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override {
        return {OfferTriggers.begin(), OfferTriggers.end()};
    }

    std::vector<Ref<ProtoTacticalOfferTriggerSet>> OfferTriggers; // events that nobody knows are left out
};

} // namespace Brackwen::Sim::Proto
