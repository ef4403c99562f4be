#pragma once
// The events that content can wait for, to begin or end an offer or a live event.
//
//     if (const OfferEvent* event = OfferEvent::Find("PlayerLevelUpEvent"))
//         const ExpressionScope scope(services, event->Kind.Context);        // its expressions see the `Event`, too
//
// OfferEvents.cpp has the table.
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

// The context in which triggers are evaluated.
class OfferTriggerContext : public MetaSimContext {
public:
    OfferTriggerContext();
    ~OfferTriggerContext() override;
    static void Describe(DescriptionOf<OfferTriggerContext>& type);

    Ref<Store::Shop> Shop() const;
    Ref<TacticalOffer> Offer; // the offer that the trigger would end; null for triggers that start one
};

struct OfferEvent {
    static std::span<const OfferEvent> All();
    static const OfferEvent* Find(std::string_view name); // null if there is none

    std::string_view Name; // in the content
    EventKind<OfferTriggerContext> Kind;
};

} // namespace Brackwen::Sim::Proto
