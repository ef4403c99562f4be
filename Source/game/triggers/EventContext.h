#pragma once
// The context of expressions about an event: `Event`, and the members of TAsker, which describe the object that waits
// for the event.
//
//     class OfferEventContext : public MetaSimContext { public: Ref<TacticalOffer> Offer; };
//
//     EventContext<PlayerLevelUpEvent, OfferEventContext>           // "Event.PreviousLevel < 10 && Offer.IsNew"
//     EventContext<PlayerLevelUpEvent>                              // sees the event alone
//
// EventKind.h makes them.
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Sim {

template<class TEvent, class TAsker = Object> class EventContext final : public TAsker {
public:
    explicit EventContext(TEvent event = {}) : Event(std::move(event)) {}
    static void Describe(DescriptionOf<EventContext>& type) {
        type.template Base<TAsker>();
        type.Field("Event", &EventContext::Event);
    }

    TEvent Event;
};

} // namespace Brackwen::Sim
