#include "slots/effects/Movements.h"

#include "engine/animation/Body.h"
#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "slots/effects/Chance.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT_IGNORING(Rotate, Component, (rotationSpeedPerSecond), "AlwaysRotateEvenWhenPaused")
QZ_COMPONENT_IGNORING(RepeatingMotion, Component, (endPosition, x, y, MoveRate, RepeatDelay), "startPosition", "z")
QZ_COMPONENT(FollowTransform, Component, transformToFollow, targetTag, followOffest)
QZ_COMPONENT(OffsetRandom, Component, xRangeMin, xRangeMax, yRangeMin, yRangeMax)

void Reposition::Describe(DescriptionOf<Reposition>& type) {
    using Self = Reposition;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, onEnable)
    type.Property("OriginalPosition", &Self::OriginalPosition, &Self::SetOriginalPosition);
}

void AutoRotate::Describe(DescriptionOf<AutoRotate>& type) {
    using Self = AutoRotate;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, RotateSpeedX, RotateSpeedY, RotateSpeedZ)
    type.Field("Enabled", &Self::_isTurning);
}

void Pendulum::Describe(DescriptionOf<Pendulum>& type) {
    using Self = Pendulum;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, Pivot, Bob, mass, dt)
    type.Method("ResetPendulumPosition", &Self::ResetPendulumPosition);
    type.Mark(IgnoredKeys{{"ropeLength"}});
}

// Rotates the object about its own axes, regardless of its current rotation.
static void Turn(SceneObject& object, Vec3 degrees) {
    object.Place.turn = (Matrix::Turned(object.Place.turn) * Matrix::Turned(degrees)).Angles();
}

void AutoRotate::Update() {
    if (_isTurning) Turn(Owner(), Vec3{RotateSpeedX, RotateSpeedY, RotateSpeedZ} * GetWorld().FrameSeconds());
}

void Rotate::Update() { Turn(Owner(), {0, 0, -GetWorld().FrameSeconds() * rotationSpeedPerSecond}); }

void RepeatingMotion::Start() {
    _start = Owner().WorldPosition();
    StartRoutine(Repeat());
}
void RepeatingMotion::Enabled() {
    if (_start) StartRoutine(Repeat());
}

Routine RepeatingMotion::Repeat() {
    for (;;) {
        const Vec3 from{_start->x, _start->y, 0}, end{x ? endPosition.x : from.x, y ? endPosition.y : from.y, 0};
        co_await TweenAlong(Owner(), MoveRate, [from, end](float t) { return Lerp(from, end, t); });
        co_await NextFrame();
        co_await TimeSpan::FromSeconds(RepeatDelay);
    }
}

void FollowTransform::Start() {
    if (targetTag.empty()) return;
    if (SceneObject* target = SlotGame::Of(*this).Tags.Get(targetTag)) transformToFollow = target;
}
void FollowTransform::LateUpdate() {
    if (transformToFollow) Owner().SetWorldPosition(transformToFollow->WorldPosition() + followOffest);
}

void OffsetRandom::Start() {
    LCGRandom& random = SlotGame::Of(*this).Random;
    const float aside = Between(random, xRangeMin, xRangeMax);
    Owner().Place.position = Owner().Place.position + Vec2{aside, Between(random, yRangeMin, yRangeMax)};
}

void Reposition::Created() { _originalPosition = LocalPosition(Owner()); }
void Reposition::Enabled() {
    if (onEnable) _originalPosition = LocalPosition(Owner());
}
void Reposition::Disabled() { SetLocalPosition(Owner(), _originalPosition); }

void Pendulum::Start() {
    if (!Pivot || !Bob) return;
    _start = Bob->WorldPosition();
    _ropeLength = Length(*_start - Pivot->WorldPosition());
    ResetPendulumPosition();
}

void Pendulum::ResetPendulumPosition() {
    if (!_start || !Bob) return;
    _position = *_start;
    _velocity = {};
    Bob->SetWorldPosition(_position);
}

void Pendulum::Update() {
    static constexpr float cStepsASecond = 60;
    if (!Pivot || !Bob || _ropeLength == 0) return;
    for (_dueSteps += GetWorld().FrameSeconds() * cStepsASecond; _dueSteps >= 1 - cTimeTolerance; --_dueSteps)
        _position = Step(_position);
    Bob->SetWorldPosition(_position);
}

// Returns the bob's position after one step of the simulation. The rope only pulls if it is taut.
Vec3 Pendulum::Step(Vec3 bob) {
    const Vec3 pivot = Pivot->WorldPosition(), down = Unit(Body::cGravity);
    const float weight = mass * Length(Body::cGravity);
    _velocity = _velocity + down * (weight * dt);
    if (Length(bob + _velocity * dt - pivot) >= _ropeLength * (1 - 1e-5f)) {
        const Vec3 rope = Unit(bob - pivot);
        const float tension = weight * Dot(rope, down) + mass * Dot(_velocity, _velocity) / _ropeLength;
        _velocity = _velocity - rope * (tension * dt);
    }
    const Vec3 next = bob + _velocity * dt - pivot;
    return pivot + Unit(next) * std::min(Length(next), _ropeLength);
}

} // namespace ZodaDerira2
