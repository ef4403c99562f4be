#include "engine/ui/Slider.h"

#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT(Slider, Selectable, _least, _most, _value, _isWhole, _isVertical, _fillArea, _handle)

void Slider::Created() { SetSilently(_value); }

void Slider::SetSilently(float value) {
    if (_isWhole) value = std::round(value);
    _value = std::max(_least, std::min(value, _most));
}

void Slider::Set(float value) {
    const float before = _value;
    SetSilently(value);
    if (_value != before) Changed.Invoke(_value);
}

void Slider::LateUpdate() {
    const float part = _most > _least ? std::clamp((_value - _least) / (_most - _least), 0.0f, 1.0f) : 0;
    float Vec2::*const axis = _isVertical ? &Vec2::y : &Vec2::x;
    if (_fillArea) {
        _fillArea->Place.anchorMin.*axis = 0;
        _fillArea->Place.anchorMax.*axis = part;
    }
    if (_handle) _handle->Place.anchorMin.*axis = _handle->Place.anchorMax.*axis = part;
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    OnDrag(event);
}

bool Slider::OnMove(Vec2 direction) {
    const float by = _isVertical ? direction.y : direction.x;
    if (by == 0 || !IsInteractable()) return false;
    Set(_value + by * std::max(_isWhole ? 1.0f : 0.0f, (_most - _least) / 20));
    return true;
}

void Slider::OnPotentialDrag(PointerEvent& event) { event.usesDragThreshold = false; }

void Slider::OnDrag(PointerEvent& event) {
    const SceneObject& track = _handle && _handle->Parent() ? *_handle->Parent() : Owner();
    const std::optional<Vec2> at = ScreenToLocal(track, event.position);
    if (!at || !IsInteractable()) return;
    const Vec2 part = *at - track.Area.min, size = track.Area.size;
    Set(_least + (_most - _least) * (_isVertical ? part.y / size.y : part.x / size.x));
}

} // namespace Qz::Engine
