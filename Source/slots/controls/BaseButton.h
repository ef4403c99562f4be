#pragma once
// A slot machine button. It shrinks while it is held, and notifies its listeners when it is pressed.
//
//     {"type": "BaseButton", "m_targetScale": 0.9}           // on an object with a picture; its children shrink, too
//
//     button.ButtonPressedEvent.Add({this, &Picker::OnPicked});          // OnPicked() receives the button
//     button.SetButtonEnabled(false);                                    // the button ignores touches
//     button.ChangeState(ButtonStateEnum::Pressed, true, true);          // simulates a press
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
    // Does nothing if the button is already in that state, or if `MayChangeState` returns false.
    void ChangeState(ButtonStateEnum state, bool isPlayingSound, bool isFiringEvent);
    std::function<bool(ButtonStateEnum)> MayChangeState;

    void FireEvent() { ButtonPressedEvent.Invoke(RefTo(this)); }
    void ScaleButtonDown() { ScaleTo(m_targetScale); }
    void ScaleButtonUp() { ScaleTo(1); }
    void CancelTouch() { // lifting the finger no longer counts as a tap
        if (std::exchange(_hasAcceptedTouch, false)) OnFingerUp();
    }
    void ResetScale();

    // Change the scale of any object for good. If a button shrinks this object while it is held, the next tap would
    // otherwise restore the old scale.
    static void SetScaleOf(SceneObject& object, Vec2 scale);
    static void MultiplyScaleOf(SceneObject& object, Vec2 factor);

    void OnPointerDown(PointerEvent&) final {
        _hasAcceptedTouch = _takesTouches;
        if (_hasAcceptedTouch) OnFingerDown();
    }
    void OnPointerUp(PointerEvent&) final {
        if (_hasAcceptedTouch) OnFingerUp();
    }
    void OnPointerClick(PointerEvent& event) final {
        // Dragging a panel by its button isn't a tap.
        if (_hasAcceptedTouch && _takesTouches && !event.isDragging) OnTap();
    }

    Handle<SceneObject> TargetScaleObject; // the object that shrinks; if null, the button's own
    float m_targetScale = 0.9f, m_scaleTime = 0.05f;
    bool IsAcceptingInput = true; // only affects how some buttons look

protected:
    virtual void OnFingerDown() { ScaleButtonDown(); }
    virtual void OnFingerUp() { ScaleButtonUp(); } // also called if the finger has left the button
    virtual void OnTap() { FireEvent(); }          // called after OnFingerUp

private:
    SceneObject& Target() const { return TargetScaleObject ? *TargetScaleObject : Owner(); }
    static BaseButton* CompleteScaling(const SceneObject& target);
    void ScaleTo(float factor);

    ButtonStateEnum _state = ButtonStateEnum::Up;
    bool _takesTouches = true;
    bool _hasAcceptedTouch = false;
    Vec2 _defaultScale{1, 1};
    TweenId _scaling;
};

// A button that shows one object while it is enabled, and another while it is disabled.
class ScalingToggleObjectButton final : public BaseButton {
public:
    static void Describe(DescriptionOf<ScalingToggleObjectButton>& type);
    void SetButtonEnabled(bool isEnabled) override;
    Handle<SceneObject> buttonState0, buttonState1; // shown while disabled and while enabled
};

// Behaves like BaseButton. Templates may use either name.
class ScalingButton final : public BaseButton {
public:
    static void Describe(DescriptionOf<ScalingButton>& type);
};

// Points to the graphic that shows a button's colour.
class ButtonFillComponent final : public Component {
public:
    static void Describe(DescriptionOf<ButtonFillComponent>& type);
    Handle<Graphic> ButtonFillObject;
};

} // namespace ZodaDerira2
