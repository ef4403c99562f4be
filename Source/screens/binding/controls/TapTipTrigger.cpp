#include "screens/binding/controls/TapTipTrigger.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

QZ_COMPONENT(TapTipTrigger, SmartControl<ModelBase>, _clickActionName, _delayInSeconds, Target)

void TapTipTrigger::Created() {
    if (!Target) QzLogger::LogError("TapTipTrigger", "{0} has no Target, so its tip can't point at it.", Owner().Name);
}

void TapTipTrigger::Disabled() { GetWorld().Animations.Stop(_tapTipDown); }

Value TapTipTrigger::Param() const { return Value(TapTipTriggerParam{Target}); }

void TapTipTrigger::Send(const std::string& action) const {
    DataProviderService->HandleDataAction(DataKey.GetFullKey(), action, {Param()});
}

void TapTipTrigger::OnPointerDown(PointerEvent&) {
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_tapTipDown);
    _tapTipDown =
        tweens.Start({.target = this, .seconds = _delayInSeconds, .isUnscaled = true, .step = nullptr, .done = [this] {
                          TriggerAction(Param());
                      }});
}

void TapTipTrigger::OnPointerUp(PointerEvent& event) {
    Tweens& tweens = GetWorld().Animations;
    const bool isShort = tweens.IsRunning(_tapTipDown);
    tweens.Stop(_tapTipDown);
    if (isShort && !event.canClick) return; // the press was cancelled, or has turned into a drag
    if (isShort && !_clickActionName.empty()) return Send(_clickActionName);
    if (isShort) TriggerAction(Param());
    Send("tap_tip_released");
}

} // namespace Brackwen::Client
