#include "slots/strategies/CallStrategyFromAnimationEvent.h"

#include "runtime/text/Strings.h"
#include "slots/stages/Sequence.h"

namespace ZodaDerira2 {

void CallStrategyFromAnimationEvent::Describe(DescriptionOf<CallStrategyFromAnimationEvent>& type) {
    type.Base<Component>();
    type.Constructor<>();
    for (const char* name : {"StrategyFromAnimationEvent", "StrategyFromAnimationEventNoSceneObject"})
        type.Method(name, &CallStrategyFromAnimationEvent::Call, {"line"});
}

void CallStrategyFromAnimationEvent::Call(const std::string& line) {
    const auto parts = Split(line, '|');
    AViewStrategy* strategy = SlotGame::Of(*this).Service<StrategyController>().Find(parts[0]);
    const Method* method = strategy && parts.size() > 1 ? FindStep(strategy->GetType(), parts[1]) : nullptr;
    if (!method) return;
    if (const auto routine = CallStep(*strategy, *method, Words(parts.begin() + 2, parts.end())))
        StartRoutine(routine->Take());
}

} // namespace ZodaDerira2
