#include "slots/controls/BaseButton.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(ButtonStateEnum, Down, Up, Pressed, Disabled)
QZ_COMPONENT(BaseButton, Component, TargetScaleObject, m_targetScale, m_scaleTime, IsAcceptingInput)
QZ_COMPONENT(ScalingToggleObjectButton, BaseButton, buttonState0, buttonState1)
QZ_COMPONENT_IGNORING(ScalingButton, BaseButton, (), "IsHandlingButtonUpColor")
QZ_COMPONENT(ButtonFillComponent, Component, ButtonFillObject)

void BaseButton::Created() { _defaultScale = Owner().Place.scale; }

void BaseButton::ChangeState(ButtonStateEnum state, bool, bool isFiringEvent) {
    if (state == _state || (MayChangeState && !MayChangeState(state))) return;
    _state = state;
    const Ref<BaseButton> self = RefTo(this);
    if (state == ButtonStateEnum::Down) {
        if (isFiringEvent) ButtonDownEvent.Invoke(self);
        ScaleButtonDown();
    } else if (state == ButtonStateEnum::Up) {
        if (isFiringEvent) ButtonUpEvent.Invoke(self);
        ScaleButtonUp();
    } else if (state == ButtonStateEnum::Pressed && isFiringEvent) {
        FireEvent();
    }
}

// An active button doesn't scale a target without children, such as a plain picture.
void BaseButton::ScaleTo(float factor) {
    SceneObject& target = Target();
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_scaling);
    if (!IsActive()) {
        target.Place.scale = _defaultScale * factor;
    } else if (!target.Children().empty()) {
        Tween scaling = Toward(target, &Placement::scale, _defaultScale * factor, m_scaleTime);
        scaling.ease = Ease::Linear;
        scaling.isUnscaled = true;
        _scaling = tweens.Start(std::move(scaling));
    }
}

void BaseButton::ResetScale() {
    GetWorld().Animations.Stop(_scaling);
    Owner().Place.scale = _defaultScale;
}

// Finds the button that shrinks `target` while it is held, and completes its tween, which would end at the old scale.
// Returns null if there is no such button.
BaseButton* BaseButton::CompleteScaling(const SceneObject& target) {
    auto* button = target.GetAbove<BaseButton>();
    if (!button || &button->Target() != &target) return nullptr;
    if (World* world = target.GetWorld()) world->Animations.Complete(button->_scaling);
    return button;
}

void BaseButton::SetScaleOf(SceneObject& object, Vec2 scale) {
    if (BaseButton* button = CompleteScaling(object)) button->_defaultScale = scale;
    object.Place.scale = scale;
}
void BaseButton::MultiplyScaleOf(SceneObject& object, Vec2 factor) {
    if (BaseButton* button = CompleteScaling(object)) button->_defaultScale = button->_defaultScale * factor;
    object.Place.scale = object.Place.scale * factor;
}

void ScalingToggleObjectButton::SetButtonEnabled(bool isEnabled) {
    BaseButton::SetButtonEnabled(isEnabled);
    if (buttonState0) buttonState0->SetActive(!isEnabled);
    if (buttonState1) buttonState1->SetActive(isEnabled);
}

} // namespace ZodaDerira2
