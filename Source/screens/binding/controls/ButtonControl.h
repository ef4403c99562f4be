#pragma once
// A control that performs an action when the player taps it.
//
//     {"type": "Button"}, {"type": "ButtonControl", "Result": "Action", "ActionName": "claim_bonus"}
//
// After a tap, the control briefly ignores further taps to prevent accidental double purchases. If the same object has
// a Button, taps work only while the Button is interactable. PressControl.h describes the available actions.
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
    // How long taps are ignored after a tap and after the button appears, in seconds.
    float DisableDuration = 0.05f, EnableDelayDuration = 0;

    // Tip that is shown if the model refuses the action. If the message is empty, no tip is shown.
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
    TimeSpan _lockedUntil = TimeSpan::MinValue; // game time until which taps are ignored
};

} // namespace Brackwen::Client
