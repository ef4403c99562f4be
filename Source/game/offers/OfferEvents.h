#pragma once
// The events that can start or end offers and live events. Content refers to them by name.
//
//     if (const OfferEvent* event = OfferEvent::Find("PlayerLevelUpEvent"))
//         const ExpressionScope scope(services, event->Kind.Context);        // expressions can use `Event` now
//
// OfferEvents.cpp contains the list of events.
#include "game/MetaSimContext.h"
#include "game/triggers/EventKind.h"

#include <span>

namespace Brackwen::Sim::Store {
class Shop;
}
namespace Brackwen::Sim::Meta {
class TacticalOffer;
}

namespace Brackwen::Sim::Proto {

// The context in which the requirements of triggers are evaluated.
class OfferTriggerContext : public MetaSimContext {
public:
    OfferTriggerContext();
    ~OfferTriggerContext() override;
    static void Describe(DescriptionOf<OfferTriggerContext>& type);

    Ref<Store::Shop> Shop() const;
    Ref<TacticalOffer> Offer; // the offer that the trigger ends; null for triggers that start an offer
};

struct OfferEvent {
    static std::span<const OfferEvent> All();
    static const OfferEvent* Find(std::string_view name); // null if there is no such event

    std::string_view Name; // the event's name in the content
    EventKind<OfferTriggerContext> Kind;
};

} // namespace Brackwen::Sim::Proto
