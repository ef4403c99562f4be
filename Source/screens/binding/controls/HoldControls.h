#pragma once
// Controls that act while an element is held, or once it has been held for some time. PressControl.h says what they can
// do.
//
//     {"type": "HoldPressControl", "Result": "DataAction", "ActionName": "Add", "DataKey": "Stake", "AccelerateOverTime": true}
//     {"type": "LongPressControl", "Result": "Action", "ActionName": "show_details", "RequiredHoldTime": 0.6}
//
// The game's pause doesn't stop them.
#include "engine/scene/MethodCall.h"
#include "engine/ui/Image.h"
#include "engine/ui/PointerEvents.h"
#include "screens/binding/controls/PressControl.h"

namespace Brackwen::Client {

// Acts immediately, and then again and again.
class HoldPressControl final : public PressControl,
                               public IPointerDownHandler,
                               public IPointerUpHandler,
                               public IPointerExitHandler {
public:
    static void Describe(DescriptionOf<HoldPressControl>& type);

    bool AccelerateOverTime = false;
    float Acceleration = 0.99f;     // each wait is this fraction of the previous one
    std::vector<MethodCall> OnTick; // before each action

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { Release(); }
    void OnPointerExit(PointerEvent&) override { Release(); }
    void Update() override;
    void Disabled() override { Release(); }

private:
    static constexpr float TICK_TIME = 0.1f, MAX_TICK_TIME = 0.0001f; // the first wait, and the shortest

    void Tick();
    void Release();

    float _downTimer = 0, _tickGoal = TICK_TIME;
    bool _buttonPressed = false;
};

// Acts once per press. The element behind it is pressed, too, and gets the click if this one hasn't acted.
class LongPressControl final : public PressControl,
                               public IPointerDownHandler,
                               public IPointerUpHandler,
                               public IPointerExitHandler,
                               public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<LongPressControl>& type);

    float RequiredHoldTime = 1;          // seconds
    std::vector<MethodCall> OnLongClick; // before the action
    Handle<Image> FillImage;             // shows the progress; default: the Image on its object, if that can fill

    void Created() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnPointerExit(PointerEvent&) override { Reset(); }
    void OnPointerClick(PointerEvent& event) override;
    void Update() override;
    void Disabled() override { Reset(); }

private:
    template<class I> void TellBehind(void (I::*moment)(PointerEvent&), PointerEvent& event) const;
    void Reset();
    void ShowProgress() const;

    float _downTimer = 0;
    bool _buttonPressed = false;
    bool _hasActed = false; // in this press
};

} // namespace Brackwen::Client
