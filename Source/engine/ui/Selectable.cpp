#include "engine/ui/Selectable.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT(Selectable, Component, Interactable, _target, _normalColor, _pressedColor, _disabledColor, _pressedScale,
             _fadeSeconds)
QZ_COMPONENT(Button, Selectable)

bool Selectable::IsInteractable() const {
    return Interactable && IsActive() && AllGroups(Owner(), &CanvasGroup::Interactable);
}

void Selectable::OnPointerDown(PointerEvent&) { _isPressed = true; }
void Selectable::OnPointerUp(PointerEvent&) { _isPressed = false; }

Selectable::Look Selectable::Now() const {
    return !IsInteractable() ? Look::Disabled : _isPressed ? Look::Pressed : Look::Normal;
}

void Selectable::Enabled() {
    _look = Now();
    _progress = 1;
    Show(_look, 1);
}

void Selectable::Disabled() {
    _isPressed = false;
    Show(Look::Normal, 1);
}

void Selectable::Update() {
    const Look look = Now();
    if (look != _look) {
        _from = _shown;
        _scaleFrom = _scale;
        _progress = look == Look::Pressed || _fadeSeconds <= 0 ? 1 : 0; // a press is answered at once
        _look = look;
    } else if (_progress == 1 && look == Look::Normal) {
        return;
    } else {
        _progress = std::min(1.0f, _progress + Screen::Of(*this).FrameSeconds / std::max(_fadeSeconds, 0.001f));
    }
    Show(look, _progress);
}

void Selectable::Show(Look look, float progress) {
    const Color& to = look == Look::Normal ? _normalColor : look == Look::Pressed ? _pressedColor : _disabledColor;
    _shown = Mix(_from, to, progress);
    _scale = std::lerp(_scaleFrom, look == Look::Pressed ? _pressedScale : 1, progress);
    if (_target)
        _target->Tint = _shown;
    else
        Tint(Owner(), _shown);
}

void Selectable::Tint(SceneObject& object, Color color) const {
    for (const auto& component : object.Components())
        if (auto* graphic = CastTo<Graphic>(component.Get())) graphic->Tint = color;
    for (const auto& child : object.Children())
        if (!child->Get<Selectable>()) Tint(*child, color);
}

void Button::OnPointerClick(PointerEvent&) {
    if (IsInteractable()) Clicked.Invoke();
}

} // namespace Qz::Engine
