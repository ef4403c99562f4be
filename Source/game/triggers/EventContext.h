#pragma once
// The context in which expressions about an event are evaluated. It contains `Event` and the members of TBaseContext.
// These members describe the object that waits for the event.
//
//     class OfferEventContext : public MetaSimContext { public: Ref<TacticalOffer> Offer; };
//
//     EventContext<PlayerLevelUpEvent, OfferEventContext>           // "Event.PreviousLevel < 10 && Offer.IsNew"
//     EventContext<PlayerLevelUpEvent>                              // only contains the event
//
// EventKind.h creates these contexts.
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

template<class TEvent, class TBaseContext = Object> class EventContext final : public TBaseContext {
public:
    explicit EventContext(TEvent event = {}) : Event(std::move(event)) {}
    static void Describe(DescriptionOf<EventContext>& type) {
        type.template Base<TBaseContext>();
        type.Field("Event", &EventContext::Event);
    }

    TEvent Event;
};

} // namespace Brackwen::Sim
