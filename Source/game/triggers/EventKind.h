#pragma once
// A type of event that content can refer to by name, so that something happens when the event is published. Each
// feature lists its events in a table. The rest of the feature's code doesn't depend on them.
//
//     static const std::pair<std::string_view, EventKind<OfferEventContext>> cEvents[] = {
//         {"PlayerLevelUpEvent", EventKind<OfferEventContext>::Of<PlayerLevelUpEvent>()}, …};
//
// When content is loaded, its expressions are compiled for the event's context:
//
//     const ExpressionScope scope(services, kind.Context);
//     json.GetValue("requirement", _requirement);                                  // Ref<AnyProtoRequirement>
//
// Objects in the simulation subscribe in Listen(), so that the listeners are always called in the same order:
//
//     events.SubscribeGlobal(EventDispatcher(), kind.Handler([this](const Ref<OfferEventContext>& context) {
//         context->Offer = RefTo(this);
//         if (!_requirement || _requirement->CheckRequirements(context)) Activate();
//     }));
//
// Programs that load content must register the contexts by name: Types::Register("BrackwenSim", {kind.Context}).
#include "core/events/EventHandler.h"
#include "game/triggers/EventContext.h"

#include <functional>

namespace Brackwen::Sim {

template<class TBaseContext = Object> struct EventKind {
    using Act = std::function<void(const Ref<TBaseContext>& context)>;

    template<class TEvent> static EventKind Of() {
        using FullContext = EventContext<TEvent, TBaseContext>;
        return {&TypeOf<TEvent>(), &TypeOf<FullContext>(), [](Act act) -> Core::EventHandler {
                    return [act = std::move(act)](const TEvent& event) { act(New<FullContext>(event)); };
                }};
    }

    const Type* Event;
    const Type* Context;
    Core::EventHandler (*Handler)(Act act);
};

} // namespace Brackwen::Sim
