#include "slots/wins/AWinCyclerSubStrategy.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(AWinCyclerSubStrategy, AViewStrategy,
            (EvalType, ResolveSpeed, WaitTime, BonusSymbolName, SlotReelStrategies),
            (ShowOutcomes, HideOutcomes, EndCycleOutcomes, ShowBonusHighlight, HideBonusHighlight, CleanUp, SetWaitTime,
             SetBonusSymbolName))
QZ_STRATEGY(WinAnimationSubStrategy, AWinCyclerSubStrategy,
            (PaylineModelName, FreespinTriggerName, FreespinAnimName, MPFAnimName), ())

Routine AWinCyclerSubStrategy::Init(SlotReels reels, float resolveSpeed, float waitTime) {
    SlotReelStrategies = std::move(reels);
    ResolveSpeed = resolveSpeed;
    WaitTime = waitTime;
    co_await NextFrame();
}

SlotSymbolStrategy* FindSymbol(const SlotReels& reels, const ReelRow& place) {
    const auto reel = static_cast<size_t>(place.reel);
    return reel < reels.size() ? reels[reel]->GetSlotSymbol(place.row) : nullptr;
}

Routine WinAnimationSubStrategy::ShowOutcomes() {
    const auto lines = Model<PaylineModelStrategy>(PaylineModelName);
    if (lines && !lines->PLW.empty() && !FreespinAnimName.empty() && !MPFAnimName.empty())
        DispatchEvent(Game().Models.IsTriggered(FreespinTriggerName) ? FreespinAnimName : MPFAnimName);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
