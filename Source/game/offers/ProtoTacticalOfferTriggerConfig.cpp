#include "game/offers/ProtoTacticalOfferTriggerConfig.h"

#include "content/ProtoParsingServices.h"
#include "game/MetaSimulation.h"
#include "game/offers/OfferEvents.h"

namespace Brackwen::Sim::Proto {

void ProtoTacticalOfferTriggerSet::OfferTrigger::Describe(DescriptionOf<OfferTrigger>& type) {
    type.Inside<ProtoTacticalOfferTriggerSet>();
    ProtoDescription b(type);
    QZ_KEY(Offer, "offer").Required("Tactical offer trigger must specify an offer to activate.");
    QZ_KEY(OverrideDuration, "duration");
    QZ_KEY(TriggerRequirements, "requirement").Validated();
}

void ProtoTacticalOfferTriggerSet::Describe(DescriptionOf<ProtoTacticalOfferTriggerSet>& type) {
    ProtoDescription b(type);
    b.Field("EventName", &ProtoTacticalOfferTriggerSet::EventName).Mark(Serialization::SerializedField());
    QZ_KEY(OfferTriggers, "offers").Validated();
}

void ProtoTacticalOfferTriggerSet::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    const ExpressionScope scope(services, OfferEvent::Find(EventName)->Kind.Context);
    ProtoComponent::InitFromJsonNode(services, json);
}

std::vector<Ref<ProtoTacticalOfferTriggerSet::OfferTrigger>>
ProtoTacticalOfferTriggerSet::GetAllTriggeredByEvent(const Ref<Core::Event>& event) const {
    std::vector<Ref<OfferTrigger>> triggered;
    const EventKind<OfferTriggerContext>& kind = OfferEvent::Find(EventName)->Kind;
    if (&event->EventType() != kind.Event) return triggered;
    const Core::EventHandler check = kind.Handler([&](const Ref<OfferTriggerContext>& context) {
        for (const Ref<OfferTrigger>& trigger : OfferTriggers)
            if (!trigger->TriggerRequirements || trigger->TriggerRequirements->CheckRequirements(context))
                triggered.push_back(trigger);
    });
    check.Invoke(event);
    return triggered;
}

void ProtoTacticalOfferTriggerConfig::Describe(DescriptionOf<ProtoTacticalOfferTriggerConfig>& type) {
    ProtoDescription b(type);
    b.Instance("offer_triggers");
    b.Field("OfferTriggers", &ProtoTacticalOfferTriggerConfig::OfferTriggers).Mark(Serialization::SerializedField());
}

void ProtoTacticalOfferTriggerConfig::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    ProtoObject::InitFromJsonNode(services, json);
    for (const auto& [event, offers] : json.ChildNodes()) {
        if (!OfferEvent::Find(event) || !offers.IsDictionary()) continue;
        const auto set = New<ProtoTacticalOfferTriggerSet>();
        set->EventName = event;
        set->InitFromJsonNode(services, offers);
        OfferTriggers.push_back(set);
    }
}

} // namespace Brackwen::Sim::Proto
