#pragma once
// An event that steps of the tutorial can wait for. The content refers to it by name. The event adds its data to the
// step's context.
//
//     if (const TutorialTrigger* trigger = TutorialTrigger::Find("on_daubed_space"))
//         _subscriber.SubscribeGlobal(Presentation(), trigger->Handler(services, [this](const auto& fill) { … }));
#include "core/events/EventHandler.h"
#include "core/injection/Container.h"
#include "game/tutorial/FTUEContext.h"

namespace Brackwen::Client {

struct TutorialTrigger {
    using Fill = std::function<void(FTUEContext& context)>; // adds the event's data; only valid while Fire runs
    using Fire = std::function<void(const Fill& fill)>;

    static const TutorialTrigger* Find(std::string_view name); // returns null if there is no such event

    std::string_view Name;
    Core::EventHandler (*Handler)(WeakRef<Container> services, Fire fire);
};

} // namespace Brackwen::Client
