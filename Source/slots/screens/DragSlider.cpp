#include "slots/screens/DragSlider.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT(DragSlider, Component, uiTransform, least, most, horizontalEnabled, verticalEnabled, maxStretchX,
             maxStretchY, damping, springK, interactionEnabled)

namespace {

// For one axis: how far a position is beyond the bounds, with its sign.
float Beyond(float position, float min, float max) { return position - std::clamp(position, min, max); }

float Stretched(float position, float min, float max, float stretch) {
    static constexpr float cResistance = 0.67f;
    const float beyond = Beyond(position, min, max);
    return std::clamp(position - beyond * cResistance, min - stretch, max + stretch);
}

void GlideOn(float& position, float& velocity, float min, float max, float seconds, float springK) {
    static constexpr float cStill = 0.5f; // units, or units a second: less can't be seen
    if (Beyond(position, min, max) != 0) velocity = 0;
    position += velocity * seconds;
    position -= Beyond(position, min, max) * std::min(1.0f, seconds * springK);
    if (std::abs(velocity) >= cStill) return;
    velocity = 0;
    if (std::abs(Beyond(position, min, max)) < cStill) position = std::clamp(position, min, max);
}

} // namespace

Vec2 DragSlider::GetUIPos() const { return uiTransform ? uiTransform->Place.position : Vec2{}; }
void DragSlider::SetUIPos(Vec2 position) {
    if (uiTransform) uiTransform->Place.position = position;
}

void DragSlider::MoveTo(Vec2 position) {
    const Vec2 from = GetUIPos(), to = ConstrainDestination(position);
    if (from == to) return;
    OnSliderMovingEvent.Invoke(to, from);
    SetUIPos(to);
}

Vec2 DragSlider::ConstrainDestination(Vec2 position) const {
    if (horizontalEnabled) position.x = std::clamp(position.x, least.x - maxStretchX, most.x + maxStretchX);
    if (verticalEnabled) position.y = std::clamp(position.y, least.y - maxStretchY, most.y + maxStretchY);
    return position;
}

void DragSlider::SetSlideable(bool canSlide) {
    _canSlide = canSlide;
    if (!canSlide) Velocity = {};
}

void DragSlider::Start() {
    if (!uiTransform) uiTransform = Owner().Find("anchor/ui");
    if (!uiTransform) QzLogger::LogError("Slider", "UI child of Anchor missing!");
}

void DragSlider::Update() {
    if (!_canSlide || !uiTransform) return;
    if (IsDragging())
        Follow(GetWorld().FrameSeconds());
    else
        Glide(GetWorld().FrameSeconds());
}

void DragSlider::Follow(float seconds) {
    if (seconds > 0) Velocity = (_now - _last) * (1 / seconds); // while the game is paused, it keeps its speed
    _last = _now;
    const Vec2 offset = _now - _pressed, wanted = _start + offset;
    Vec2 position = GetUIPos();
    if (horizontalEnabled) position.x = Stretched(wanted.x, least.x, most.x, maxStretchX);
    if (verticalEnabled) position.y = Stretched(wanted.y, least.y, most.y, maxStretchY);
    MoveTo(position);
    draggingEvent.Invoke(offset);
}

void DragSlider::Glide(float seconds) {
    const Vec2 from = GetUIPos();
    const bool wasMoved = from != std::exchange(_seen, from); // by a tween or a script, too
    Vec2 position = from;
    Velocity = Velocity * std::clamp(1 - seconds * damping, 0.0f, 1.0f);
    if (horizontalEnabled) GlideOn(position.x, Velocity.x, least.x, most.x, seconds, springK);
    if (verticalEnabled) GlideOn(position.y, Velocity.y, least.y, most.y, seconds, springK);
    static constexpr int32_t cLastFrames = 5; // frames at rest in which notDraggingEvent is still sent
    if (position != from)
        MoveTo(position);
    else if (!wasMoved && ++_framesAtRest > cLastFrames)
        return;
    notDraggingEvent.Invoke();
}

std::optional<Vec2> DragSlider::PointUnder(Vec2 pixel) const {
    return uiTransform ? ScreenToLocal(*uiTransform->Parent(), pixel) : std::nullopt;
}

void DragSlider::OnPotentialDrag(PointerEvent&) {
    if (interactionEnabled) Velocity = {}; // a touch stops it
}

void DragSlider::OnBeginDrag(PointerEvent& event) {
    const auto pressed = PointUnder(event.pressPosition);
    if (!pressed || !interactionEnabled || !_canSlide || IsDragging()) return;
    _finger = event.finger;
    _pressed = _now = _last = *pressed;
    _start = GetUIPos();
    _framesAtRest = 0;
    startDragEvent.Invoke();
}

void DragSlider::OnDrag(PointerEvent& event) {
    if (_finger == event.finger) _now = PointUnder(event.position).value_or(_now);
}

void DragSlider::OnEndDrag(PointerEvent& event) {
    if (_finger != event.finger) return;
    _finger.reset();
    endDragEvent.Invoke(_now - _pressed);
}

void DragSlider::ForceEndDrag() {
    if (!IsDragging()) return;
    Velocity = {};
    _finger.reset();
    endDragEvent.Invoke(_now - _pressed);
}

} // namespace ZodaDerira2
