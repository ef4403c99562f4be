#pragma once
// Controls that repeat an action while an element is held, or perform it after a long press. PressControl.h describes
// the available actions.
//
//     {"type": "HoldPressControl", "Result": "DataAction", "ActionName": "Add", "DataKey": "Stake", "AccelerateOverTime": true}
//     {"type": "LongPressControl", "Result": "Action", "ActionName": "show_details", "RequiredHoldTime": 0.6}
//
// Both controls use real time, so they also work while the game is paused.
#include "engine/scene/MethodCall.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerEvents.h"
#include "screens/binding/controls/PressControl.h"

namespace Brackwen::Client {

// Performs its action immediately when pressed, and repeats it while held.
class HoldPressControl final : public PressControl,
                               public IPointerDownHandler,
                               public IPointerUpHandler,
                               public IPointerExitHandler {
public:
    static void Describe(DescriptionOf<HoldPressControl>& type);

    bool AccelerateOverTime = false;
    float Acceleration = 0.99f;     // factor applied to the interval after each repetition
    std::vector<MethodCall> OnTick; // called before each action

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { Release(); }
    void OnPointerExit(PointerEvent&) override { Release(); }
    void Update() override;
    void Disabled() override { Release(); }

private:
    static constexpr float TICK_TIME = 0.1f, MAX_TICK_TIME = 0.0001f; // first and shortest interval in seconds

    void Tick();
    void Release();

    float _downTimer = 0, _tickGoal = TICK_TIME;
    bool _buttonPressed = false;
};

// Performs its action once per press, after RequiredHoldTime. Presses are also sent to the element behind the control,
// and so are clicks if the press was too short to perform the action.
class LongPressControl final : public PressControl,
                               public IPointerDownHandler,
                               public IPointerUpHandler,
                               public IPointerExitHandler,
                               public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<LongPressControl>& type);

    float RequiredHoldTime = 1;          // seconds
    std::vector<MethodCall> OnLongClick; // called before the action
    Handle<Image> FillImage;             // progress indicator; default: the object's own Image, if its fill isn't All

    void Created() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent&) override { Reset(); }
    void OnPointerClick(PointerEvent& event) override;
    void Update() override;
    void Disabled() override { Reset(); }

private:
    template<class I> void SendToElementBehind(void (I::*handler)(PointerEvent&), PointerEvent& event) const;
    void Reset();
    void ShowProgress() const;

    float _downTimer = 0;
    bool _buttonPressed = false;
    bool _hasActed = false; // whether the current press has performed the action
};

} // namespace Brackwen::Client
