#pragma once
// Does something when it is tapped.
//
//     {"type": "Button"}, {"type": "ButtonControl", "Result": "Action", "ActionName": "claim_bonus"}
//
// For a moment after a tap it takes no other, so that nobody buys twice. A Button beside it says whether it can be
// tapped at all. What else it can do is in PressControl.h.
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

    // The tip that it shows if its model refuses the action; none without a message.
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
    TimeSpan _lockedUntil = TimeSpan::MinValue; // of the game's time
};

} // namespace Brackwen::Client
