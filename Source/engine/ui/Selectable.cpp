#include "engine/ui/Selectable.h"

#include "engine/frame/World.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT(Selectable, Component, Interactable, _target, _normalColor, _pressedColor, _disabledColor, _pressedScale,
             _fadeSeconds)
QZ_COMPONENT(Button, Selectable)

bool Selectable::IsInteractable() const {
    return Interactable && IsActive() && AllGroupsHave(Owner(), &CanvasGroup::Interactable);
}

void Selectable::OnPointerDown(PointerEvent&) { _isPressed = true; }
void Selectable::OnPointerUp(PointerEvent&) { _isPressed = false; }

Selectable::Look Selectable::CurrentLook() const {
    if (!IsInteractable()) return Look::Disabled;
    return _isPressed ? Look::Pressed : Look::Normal;
}

void Selectable::Enabled() {
    _look = CurrentLook();
    _progress = 1;
    Show(_look, 1);
}

void Selectable::Disabled() {
    _isPressed = false;
    Show(Look::Normal, 1);
}

void Selectable::Update() {
    const Look look = CurrentLook();
    if (look != _look) {
        _colorFrom = _color;
        _scaleFrom = _scale;
        _progress = look == Look::Pressed || _fadeSeconds <= 0 ? 1 : 0; // shows a press immediately
        _look = look;
    } else if (_progress == 1 && look == Look::Normal) {
        return;
    } else {
        _progress = std::min(1.0f, _progress + Screen::Of(*this).FrameSeconds / std::max(_fadeSeconds, 0.001f));
    }
    Show(look, _progress);
}

void Selectable::Show(Look look, float progress) {
    const Color& to = look == Look::Pressed ? _pressedColor : look == Look::Disabled ? _disabledColor : _normalColor;
    _color = Mix(_colorFrom, to, progress);
    _scale = std::lerp(_scaleFrom, look == Look::Pressed ? _pressedScale : 1, progress);
    if (_target)
        _target->Tint = _color;
    else
        TintBelow(Owner(), _color);
}

void Selectable::TintBelow(SceneObject& object, Color color) const {
    for (const auto& component : object.Components())
        if (auto* graphic = CastTo<Graphic>(component.Get())) graphic->Tint = color;
    for (const auto& child : object.Children())
        if (!child->Get<Selectable>()) TintBelow(*child, color);
}

static Vec2 MiddleOf(const Selectable& selectable) {
    return LocalToScreen(selectable.Owner(), selectable.Owner().Area.Center());
}

bool Selectable::IsCovered() const {
    const SceneObject* seen = Screen::Of(*this).Input.FindAt(MiddleOf(*this));
    return !seen || !seen->IsBelow(Owner());
}

static bool CanBeTapped(const Selectable& selectable) {
    const Rect screen{{}, Screen::Of(selectable).Size};
    return selectable.IsInteractable() && screen.Contains(MiddleOf(selectable)) && !selectable.IsCovered();
}

// Controls to the side count as farther away than those straight ahead.
bool SelectNext(Screen& screen, Vec2 direction) {
    const SceneObject* selected = screen.Input.Selected();
    const auto* last = selected ? selected->Get<Selectable>() : nullptr;
    if (last && !CanBeTapped(*last)) last = nullptr;
    const Vec2 from = last ? MiddleOf(*last) : (screen.Size - direction * screen.Size) * 0.5f;
    SceneObject* next = nullptr;
    float min = INFINITY;
    for (Selectable* other : screen.GetWorld().Root().GetAllBelow<Selectable>(Among::Active)) {
        const Vec2 to = MiddleOf(*other) - from;
        const float ahead = to.x * direction.x + to.y * direction.y,
                    aside = std::abs(to.x * direction.y - to.y * direction.x);
        if (other == last || (last && (ahead < 1 || aside > 2 * ahead)) || ahead + 2 * aside >= min) continue;
        if (!CanBeTapped(*other)) continue;
        next = &other->Owner();
        min = ahead + 2 * aside;
    }
    if (next) screen.Input.Select(next, true);
    return next;
}

bool Selectable::OnSubmit() {
    PointerEvent tap{.position = MiddleOf(*this), .clicks = 1};
    return CanBeTapped(*this) && NotifyHandlers(Owner(), &IPointerClickHandler::OnPointerClick, tap);
}

void Button::OnPointerClick(PointerEvent&) {
    if (IsInteractable()) Clicked.Invoke();
}

} // namespace Qz::Engine
