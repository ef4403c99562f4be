#include "slots/controls/spin/AutoSpins.h"

#include "slots/events/AnalyticsEventData.h"

namespace ZodaDerira2 {

static constexpr const char* cAutoSpins = "AutoSpinsRemaining";

bool IsAutoSpinning(const SlotGame& game) { return game.Values.Get<int32_t>(cAutoSpins) > 0; }

void StopAutoSpins(SlotGame& game) {
    game.Values.Set(cAutoSpins, -1);
    game.Events->DispatchEvent(CoreEvents::AUTO_SPIN_DISABLED, 1);
}

namespace Strategies {

QZ_STRATEGY(AutoSpinButtonStrategy, AViewStrategy, (AutoSpinButtons, AutoSpinUnlocks),
            (Init, Lock, Unlock, processLocks), "TooltipOffset")

Routine AutoSpinButtonStrategy::Init() {
    for (size_t i = 0; i < AutoSpinButtons.size(); ++i) {
        AutoSpinButtons[i]->OnPressed = [self = Handle<AutoSpinButtonStrategy>(this), i] {
            if (self) self->StartAutoSpins(i);
        };
        co_await AutoSpinButtons[i]->Init(); // a script may replace the list in the meantime
    }
    Lock();
}

void AutoSpinButtonStrategy::SetEnabled(bool isEnabled) {
    for (const auto& button : AutoSpinButtons)
        if (button) button->SetEnable(isEnabled);
}

void AutoSpinButtonStrategy::StartAutoSpins(size_t buttonIndex) {
    if (buttonIndex >= AutoSpinUnlocks.size()) return;
    const auto count = static_cast<int32_t>(AutoSpinUnlocks[buttonIndex].value);
    DispatchEvent(CoreEvents::ANALYTICS_LOG_EVENT, AnalyticsEventData{AnalyticsEventHandler::LogAutoSpinSelect, count});
    Values().Set(cAutoSpins, count);
    DispatchEvent(CoreEvents::CHANGE_STATE, std::string("OnAutoSpin"));
}

} // namespace Strategies
} // namespace ZodaDerira2
