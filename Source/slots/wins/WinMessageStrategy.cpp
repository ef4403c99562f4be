#include "slots/wins/WinMessageStrategy.h"

#include "slots/model/SpinModels.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(WinMessageStrategy, AWinCyclerSubStrategy, (MessageBarStrategies), ())

void MultiSlotsWinMessageStrategy::Describe(DescriptionOf<MultiSlotsWinMessageStrategy>& type) {
    type.Base<WinMessageStrategy>();
    type.Constructor<>();
    type.Field("MultiSlotsReelSetUtilityStrategy", &MultiSlotsWinMessageStrategy::_playfields);
}

Routine MultiSlotsWinMessageStrategy::Init(SlotReels reels, float resolveSpeed, float waitTime) {
    if (_playfields) _playfields->Init(static_cast<int32_t>(reels.size()));
    return WinMessageStrategy::Init(std::move(reels), resolveSpeed, waitTime);
}

int64_t WinMessageStrategy::LineNumber(int64_t line) const {
    if (!_playfields) return line + 1;
    const auto index = static_cast<int32_t>(line);
    return _playfields->GetSinglePaylineIndex(_playfields->ActivePlayfieldIndexFromPaylineIndex(index), index) + 1;
}

Routine WinMessageStrategy::ShowOutcomes() {
    if (Total() > 0)
        for (const auto& bar : MessageBarStrategies) bar->ShowTotalWinMessage(Total());
    co_await NextFrame();
}

Routine WinMessageStrategy::CyclePaylineOutcome(PaylineWin win) {
    if (win.chips > 0)
        for (const auto& bar : MessageBarStrategies)
            bar->ShowPaylineWinMessage(Total(), std::to_string(LineNumber(win.line)), win.chips);
    co_await NextFrame();
}

Routine WinMessageStrategy::CycleScatterPayOutcome(SingleScatterPayModelStrategy win) {
    if (Model<SpinModelStrategy>())
        for (const auto& bar : MessageBarStrategies) bar->ShowScatterPayWinMessage(Total(), win.Chips);
    co_await NextFrame();
}

Routine WinMessageStrategy::CycleWaysWinOutcome(SingleWaysModelStrategy win) {
    if (Model<SpinModelStrategy>())
        for (const auto& bar : MessageBarStrategies) bar->ShowWaysWinMessage(Total(), win.Chips);
    co_await NextFrame();
}

} // namespace ZodaDerira2::Strategies
