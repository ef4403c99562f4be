#pragma once
// An event that content can refer to by name, to trigger something when the event happens. Each feature lists its
// events in a table, and the rest of its code doesn't depend on them.
//
//     static const std::pair<std::string_view, EventKind<OfferEventContext>> cEvents[] = {
//         {"PlayerLevelUpEvent", EventKind<OfferEventContext>::Of<PlayerLevelUpEvent>()}, …};
//
// While content is loaded, its expressions are compiled for the event's context:
//
//     const ExpressionScope scope(services, kind.Context);
//     json.GetValue("requirement", _requirement);                                  // Ref<AnyProtoRequirement>
//
// An object of the simulation subscribes in its Listen(), so that it keeps its place among the other listeners:
//
//     events.SubscribeGlobal(EventDispatcher(), kind.Handler([this](const Ref<OfferEventContext>& context) {
//         context->Offer = RefTo(this);
//         if (!_requirement || _requirement->CheckRequirements(context)) Activate();
//     }));
//
// Programs that load content have to register the contexts by name: Types::Register("BrackwenSim", {kind.Context}).
#include "core/events/EventHandler.h"
#include "game/triggers/EventContext.h"

#include <functional>

namespace Brackwen::Sim {

template<class TAsker = Object> struct EventKind {
    using Act = std::function<void(const Ref<TAsker>& context)>;

    template<class TEvent> static EventKind Of() {
        using Seen = EventContext<TEvent, TAsker>;
        return {&TypeOf<TEvent>(), &TypeOf<Seen>(), [](Act act) -> Core::EventHandler {
                    return [act = std::move(act)](const TEvent& event) { act(New<Seen>(event)); };
                }};
    }

    const Type* Event;
    const Type* Context;
    Core::EventHandler (*Handler)(Act act);
};

} // namespace Brackwen::Sim
