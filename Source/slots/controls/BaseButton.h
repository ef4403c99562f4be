#pragma once
// A button of a slot machine. It shrinks while it is held, and tells its listeners when it has been pressed.
//
//     {"type": "BaseButton", "m_targetScale": 0.9}           // on an object with a picture; its children shrink, too
//
//     button.ButtonPressedEvent.Add({this, &Picker::OnPicked});          // a handler takes the button
//     button.SetButtonEnabled(false);                                    // it ignores touches
//     button.ChangeState(ButtonStateEnum::Pressed, true, true);          // the way scripts press it
//
// A tap raises only ButtonPressedEvent. ButtonDownEvent and ButtonUpEvent are raised by ChangeState().
#include "core/weak/WeakEvent.h"
#include "engine/frame/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/PointerEvents.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class ButtonStateEnum : int32_t { Down, Up, Pressed, Disabled };
void Describe(DescriptionOf<ButtonStateEnum>& type);

class BaseButton : public Component, public IPointerDownHandler, public IPointerUpHandler, public IPointerClickHandler {
public:
    static void Describe(DescriptionOf<BaseButton>& type);
    void Created() override;

    using Event = Core::WeakEvent<Ref<BaseButton>>;
    Event ButtonPressedEvent, ButtonDownEvent, ButtonUpEvent;

    virtual void SetButtonEnabled(bool isEnabled) { _takesTouches = isEnabled; }
    bool IsButtonEnabled() const noexcept { return _takesTouches; }

    ButtonStateEnum CurrentState() const noexcept { return _state; }
    // Does nothing if the button is in that state already, or if `MayChangeState` returns false.
    void ChangeState(ButtonStateEnum state, bool isPlayingSound, bool isFiringEvent);
    std::function<bool(ButtonStateEnum)> MayChangeState;

    void FireEvent() { ButtonPressedEvent.Invoke(RefTo(this)); }
    void ScaleButtonDown() { ScaleTo(m_targetScale); }
    void ScaleButtonUp() { ScaleTo(1); }
    void LetGo() { // cancels the current touch, because the button now does something else
        if (std::exchange(_isTouched, false)) FingerUp();
    }
    void ResetScale();

    void OnPointerDown(PointerEvent&) final {
        _isTouched = _takesTouches;
        if (_isTouched) FingerDown();
    }
    void OnPointerUp(PointerEvent&) final {
        if (_isTouched) FingerUp();
    }
    void OnPointerClick(PointerEvent& event) final {
        if (_isTouched && _takesTouches && !event.isDragging) Tapped(); // the player may drag a panel by its button
    }

    Handle<SceneObject> TargetScaleObject; // the object that shrinks; null: the button's own
    float m_targetScale = 0.9f, m_scaleTime = 0.05f;
    bool IsAcceptingInput = true; // only changes how some buttons look

protected:
    virtual void FingerDown() { ScaleButtonDown(); }
    virtual void FingerUp() { ScaleButtonUp(); } // even if the finger has left the button
    virtual void Tapped() { FireEvent(); }       // called after FingerUp

private:
    void ScaleTo(float factor);

    ButtonStateEnum _state = ButtonStateEnum::Up;
    bool _takesTouches = true;
    bool _isTouched = false; // whether the last touch was accepted
    Vec2 _defaultScale{1, 1};
    TweenId _scaling;
};

// Has two looks: it shows one object while it is enabled, and another while it isn't.
class ScalingToggleObjectButton final : public BaseButton {
public:
    static void Describe(DescriptionOf<ScalingToggleObjectButton>& type);
    void SetButtonEnabled(bool isEnabled) override;
    Handle<SceneObject> buttonState0, buttonState1; // disabled, enabled
};

// The plain button under another name.
class ScalingButton final : public BaseButton {
public:
    static void Describe(DescriptionOf<ScalingButton>& type);
};

// Names the part of a button that takes its colour.
class ButtonFillComponent final : public Component {
public:
    static void Describe(DescriptionOf<ButtonFillComponent>& type);
    Handle<Graphic> ButtonFillObject;
};

} // namespace ZodaDerira2
