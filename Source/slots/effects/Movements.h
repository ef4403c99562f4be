#pragma once
// Small components that move, rotate or reposition objects.
//
//     {"type": "AutoRotate", "RotateSpeedZ": 30}                                 degrees per second, about any axis
//     {"type": "Rotate", "rotationSpeedPerSecond": 15}                           the same, clockwise
//     {"type": "RepeatingMotion", "endPosition": [300, 0, 0], "x": true, "MoveRate": 2, "RepeatDelay": 1}
//     {"type": "FollowTransform", "targetTag": "Cart", "followOffest": [0, 80, 0]}
//     {"type": "OffsetRandom", "xRangeMin": -20, "xRangeMax": 20}                moves once, when it first appears
//     {"type": "Reposition"}                                                     moves back when it is deactivated
//     {"type": "Pendulum", "Pivot": "Hook", "Bob": "Lamp"}
#include "slots/Names.h"

namespace ZodaDerira2 {

class AutoRotate final : public Component {
public:
    static void Describe(DescriptionOf<AutoRotate>& type);
    void Update() override;

private:
    float RotateSpeedX = 0, RotateSpeedY = 0, RotateSpeedZ = 0;
    bool _isTurning = true; // called "Enabled" in templates
};

class Rotate final : public Component {
public:
    static void Describe(DescriptionOf<Rotate>& type);
    void Update() override;

private:
    float rotationSpeedPerSecond = 15;
};

// Repeatedly moves its object from its initial position to `endPosition`. The flags `x` and `y` select the coordinates
// that change. Both positions are in world coordinates, with z = 0.
class RepeatingMotion final : public Component {
public:
    static void Describe(DescriptionOf<RepeatingMotion>& type);
    void Start() override;
    void Enabled() override;

private:
    Routine Repeat();

    Vec3 endPosition;
    bool x = false, y = false;
    float MoveRate = 1, RepeatDelay = 0; // seconds
    std::optional<Vec3> _start;          // empty until Start(), because the object may be moved after its creation
};

class FollowTransform final : public Component {
public:
    static void Describe(DescriptionOf<FollowTransform>& type);
    void Start() override;
    void LateUpdate() override;

private:
    Handle<SceneObject> transformToFollow;
    std::string targetTag; // takes precedence over transformToFollow
    Vec3 followOffest;
};

class OffsetRandom final : public Component {
public:
    static void Describe(DescriptionOf<OffsetRandom>& type);
    void Start() override;

private:
    float xRangeMin = 0, xRangeMax = 0, yRangeMin = 0, yRangeMax = 0;
};

class Reposition final : public Component {
public:
    static void Describe(DescriptionOf<Reposition>& type);
    void Created() override;
    void Start() override { Created(); } // the object may have been moved since it was created
    void Enabled() override;
    void Disabled() override;

    Vec3 OriginalPosition() const { return _originalPosition; } // relative to its parent
    void SetOriginalPosition(const Vec3& position) { _originalPosition = position; }

private:
    Vec3 _originalPosition;
    bool onEnable = false; // whether to return to the position at the last activation instead of the initial one
};

// A bob that hangs from a pivot on a rope. The initial distance between the two is the length of the rope. The bob
// swings unless it starts directly below the pivot.
class Pendulum final : public Component {
public:
    static void Describe(DescriptionOf<Pendulum>& type);
    void Start() override;
    void Update() override;
    void ResetPendulumPosition();

private:
    Vec3 Step(Vec3 bob);

    Handle<SceneObject> Pivot, Bob;
    float mass = 1;
    float dt = 0.01f; // seconds simulated per sixtieth of a second; lower values are slower
    Vec3 _position, _velocity;
    std::optional<Vec3> _start; // the bob's initial position; empty until Start()
    float _ropeLength = 0, _dueSteps = 0;
};

} // namespace ZodaDerira2
