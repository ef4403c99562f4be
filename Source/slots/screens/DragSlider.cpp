#include "slots/screens/DragSlider.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT(DragSlider, Component, uiTransform, least, most, horizontalEnabled, verticalEnabled, maxStretchX,
             maxStretchY, damping, springK, interactionEnabled)

namespace {

// Returns how far a position is outside the bounds of one axis. The result is negative below `min`.
float Beyond(float position, float min, float max) { return position - std::clamp(position, min, max); }

float Stretched(float position, float min, float max, float stretch) {
    static constexpr float cResistance = 0.67f;
    const float beyond = Beyond(position, min, max);
    return std::clamp(position - beyond * cResistance, min - stretch, max + stretch);
}

void GlideAxis(float& position, float& velocity, float min, float max, float seconds, float springK) {
    static constexpr float cStill = 0.5f; // units, or units per second; anything less is invisible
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
        FollowFinger(GetWorld().FrameSeconds());
    else
        Glide(GetWorld().FrameSeconds());
}

void DragSlider::FollowFinger(float seconds) {
    if (seconds > 0) // while the game is paused, the slider keeps its speed
        Velocity = (_fingerPosition - _lastFingerPosition) * (1 / seconds);
    _lastFingerPosition = _fingerPosition;
    const Vec2 offset = _fingerPosition - _pressPosition, wanted = _startPosition + offset;
    Vec2 position = GetUIPos();
    if (horizontalEnabled) position.x = Stretched(wanted.x, least.x, most.x, maxStretchX);
    if (verticalEnabled) position.y = Stretched(wanted.y, least.y, most.y, maxStretchY);
    MoveTo(position);
    draggingEvent.Invoke(offset);
}

void DragSlider::Glide(float seconds) {
    const Vec2 from = GetUIPos();
    const bool wasMoved = from != std::exchange(_lastPosition, from); // includes moves by tweens and scripts
    Vec2 position = from;
    Velocity = Velocity * std::clamp(1 - seconds * damping, 0.0f, 1.0f);
    if (horizontalEnabled) GlideAxis(position.x, Velocity.x, least.x, most.x, seconds, springK);
    if (verticalEnabled) GlideAxis(position.y, Velocity.y, least.y, most.y, seconds, springK);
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
    if (interactionEnabled) Velocity = {}; // a touch stops the motion
}

void DragSlider::OnBeginDrag(PointerEvent& event) {
    const auto pressed = PointUnder(event.pressPosition);
    if (!pressed || !interactionEnabled || !_canSlide || IsDragging()) return;
    _finger = event.finger;
    _pressPosition = _fingerPosition = _lastFingerPosition = *pressed;
    _startPosition = GetUIPos();
    _framesAtRest = 0;
    startDragEvent.Invoke();
}

void DragSlider::OnDrag(PointerEvent& event) {
    if (_finger == event.finger) _fingerPosition = PointUnder(event.position).value_or(_fingerPosition);
}

void DragSlider::OnEndDrag(PointerEvent& event) {
    if (_finger != event.finger) return;
    _finger.reset();
    endDragEvent.Invoke(_fingerPosition - _pressPosition);
}

void DragSlider::ForceEndDrag() {
    if (!IsDragging()) return;
    Velocity = {};
    _finger.reset();
    endDragEvent.Invoke(_fingerPosition - _pressPosition);
}

} // namespace ZodaDerira2
