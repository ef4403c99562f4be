#include "slots/wins/WinMessageStrategy.h"

#include "slots/model/SpinModels.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(WinMessageStrategy, AWinCyclerSubStrategy, (MessageBarStrategies), ())

Routine WinMessageStrategy::ShowOutcomes() {
    if (Total() > 0)
        for (const auto& bar : MessageBarStrategies) bar->ShowTotalWinMessage(Total());
    co_await NextFrame();
}

Routine WinMessageStrategy::CyclePaylineOutcome(PaylineWin win) {
    if (win.chips > 0)
        for (const auto& bar : MessageBarStrategies)
            bar->ShowPaylineWinMessage(Total(), std::to_string(win.line + 1), win.chips);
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
