#pragma once
// Does something when it is tapped.
//
//     {"type": "Button"}, {"type": "ButtonControl", "Result": "Action", "ActionName": "claim_bonus"}
//
// For a moment after a tap it ignores further taps, so that players don't buy twice by mistake. A Button on the same
// object decides whether it can be tapped at all. PressControl.h says what a tap can do.
#include "engine/ui/PointerEvents.h"
#include "screens/binding/controls/PressControl.h"
#include "screens/ui/messages/MessageBoxIntents.h"

namespace Brackwen::Client {

class BrackwenStackPanelManager;
class IUITelemetry;

class ButtonControl final : public PressControl, public IPointerClickHandler {
public:
    using ArrowDirection = GenericTapTipAutoHideIntent::Direction;

    static void Describe(DescriptionOf<ButtonControl>& type);

    bool DisableOnClick = true;
    float DisableDuration = 0.05f, EnableDelayDuration = 0; // seconds: after a tap, and after it appears

    // The tip that is shown if the model refuses the action. There is no tip if the message is empty.
    std::string UnSuccessMessage;
    Vec2 UnSuccessTipSize, UnSuccessTipOffset;
    float TipLifeTime = 0; // seconds
    ArrowDirection ArrowTipDirection = ArrowDirection::Up;

    void Enabled() override { LockFor(EnableDelayDuration); }
    void OnPointerClick(PointerEvent&) override { Button_OnClick(); }
    void Button_OnClick();

private:
    void LockFor(float seconds);
    std::string GetButtonId() const;
    void HandleUnSuccessMessage();
    void OnShowTapTip(const std::string&, const Value& param);

    Ref<IUITelemetry> _telemetryHelper;
    Ref<BrackwenStackPanelManager> _stackPanelManager;
    TimeSpan _lockedUntil = TimeSpan::MinValue; // in game time
};

} // namespace Brackwen::Client
