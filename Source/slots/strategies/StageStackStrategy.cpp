#include "slots/strategies/StageStackStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(StageStackStrategy, AViewStrategy, (), (Init, Clear, PushStage, PopStage, SendStageTransition))

static constexpr const char* cStack = "StageNameStack"; // the last element is the top of the stack

std::optional<std::string> StageStackStrategy::Pop() {
    Words stages = Values().Get<Words>(cStack);
    if (stages.empty()) return std::nullopt;
    const std::string top = stages.back();
    stages.pop_back();
    Values().Set(cStack, stages);
    return top;
}

Routine StageStackStrategy::PushStage(Words words) {
    if (!words.empty()) {
        Words stages = Values().Get<Words>(cStack);
        stages.push_back(words[0]);
        Values().Set(cStack, stages);
    }
    co_await NextFrame();
}

Routine StageStackStrategy::PopStage() {
    if (const auto stage = Pop()) DispatchEvent(CoreEvents::CHANGE_STAGE, Words{*stage});
    co_await NextFrame();
}

Routine StageStackStrategy::SendStageTransition(Words words) {
    const auto stage = words.empty() ? std::nullopt : Pop();
    if (stage) DispatchEvent(CoreEvents::CHANGE_STAGE, Words{*stage, words[0], Word(words, 1)});
    co_await NextFrame();
}

Routine StageStackStrategy::Clear() {
    Values().Unset(cStack);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
