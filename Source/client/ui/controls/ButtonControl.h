#pragma once
// Does something when it is tapped.
//
//     {"type": "ButtonControl", "Result": "Action", "ActionName": "claim_bonus", "ActionParams": ["Offer.Id"]}
//     {"type": "ButtonControl", "Result": "DataAction", "ActionName": "pick", "DataKey": ".Id"}
//     {"type": "ButtonControl", "Result": "Navigation", "TransitionName": "enter_shop"}
//
// For a moment after a tap it takes no other, so that nobody buys twice. A Button beside it says whether it can be
// tapped at all.
#include "client/binding/SmartControl.h"
#include "engine/ui/PointerEvents.h"

namespace Brackwen::Client {

class IUITelemetry;
class QzAudioManager;

class ButtonControl final : public SmartControl<ModelBase>, public IPointerClickHandler {
public:
    enum class ButtonResult : int32_t { Action, Navigation, DataAction, None };

    static void Describe(DescriptionOf<ButtonControl>& type);

    ButtonResult Result = ButtonResult::Navigation;
    std::vector<DataKeyRoot> ActionParams; // models that go with the action
    std::string TransitionName;
    std::string ClickSound = "Play_ui_button_click";
    bool DisableOnClick = true;
    float DisableDuration = 0.05f, EnableDelayDuration = 0; // seconds: after a tap, and after it appears

    void Created() override;
    void Enabled() override { LockFor(EnableDelayDuration); }
    void OnPointerClick(PointerEvent&) override { Button_OnClick(); }
    void Button_OnClick();

protected:
    std::vector<DataKeyRoot*> Keys() override;

private:
    void LockFor(float seconds);
    Client::ActionParams GetActionParams() const;
    std::string GetButtonId() const;

    Ref<IUITelemetry> _telemetryHelper;
    Ref<QzAudioManager> _audio;
    TimeSpan _lockedUntil = TimeSpan::MinValue; // of the game's time
};
void Describe(DescriptionOf<ButtonControl::ButtonResult>& type);

} // namespace Brackwen::Client
