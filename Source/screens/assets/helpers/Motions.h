#pragma once
// Simple animations and layouts for the objects of templates.
//
//     {"type": "FX_Rock", "RotateSpeed": 0.6, "RotationEnd": [0, 0, 8], "Loop": true}      // swings; 0.6 s each way
//     {"type": "FX_Rotate", "RotateSpeed": 90}                                             // degrees per second
//     {"type": "ArrangeLayoutGroup", "_arrangement": [[0, 0], [120, 40]], "_arrangeExtras": "RepeatArrangment"}
//     {"type": "Canvas"}, {"type": "RelativeSortingOrder", "LayerOrderOffset": 2}
//     {"type": "TouchFeedback", "VisualFeedbackParticleSystem": "Sparks"}                  // on a toggle's object
#include "engine/ui/Layout.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

enum class RockLoop : int32_t { Restart, Yoyo };
void Describe(DescriptionOf<RockLoop>& type);

class FX_Rock final : public Component {
public:
    static void Describe(DescriptionOf<FX_Rock>& type);
    float RotateSpeed = 1;
    Vec3 RotationEnd;
    RockLoop loopType = RockLoop::Yoyo; // Yoyo: swings between -RotationEnd and RotationEnd
    Ease EaseType = Ease::Linear;
    bool Loop = false;

    void Enabled() override;
    void Disabled() override; // stops immediately, and resets the angle to 0

private:
    TweenId _tween;
};

// FX_Rotate and FX_Rotate_3D use real time, so they continue to rotate while game time is stopped.
class FX_Rotate final : public Component {
public:
    static void Describe(DescriptionOf<FX_Rotate>& type);
    float RotateSpeed = 0;
    void Update() override;
};
class FX_Rotate_3D final : public Component {
public:
    static void Describe(DescriptionOf<FX_Rotate_3D>& type);
    Vec3 RotateSpeed;
    void Update() override;
};

// Places the children at the listed positions, relative to the pivot of this object.
class ArrangeLayoutGroup final : public LayoutGroup {
public:
    enum class ArrangeExtrasMode : int32_t { Zero, RepeatArrangment }; // position of children beyond the list
    static void Describe(DescriptionOf<ArrangeLayoutGroup>& type);
    std::vector<Vec2> _arrangement;
    ArrangeExtrasMode _arrangeExtras = ArrangeExtrasMode::Zero;

    Wish Width() override { return Span(&Vec2::x); }
    Wish Height(float) override { return Span(&Vec2::y); }
    void Arrange(Vec2 size) override;

private:
    Wish Span(float Vec2::*axis) const;
};
void Describe(DescriptionOf<ArrangeLayoutGroup::ArrangeExtrasMode>& type);

// Draws the canvas or particles on the same object `LayerOrderOffset` layers above the nearest parent canvas that has a
// sorting order of its own.
class RelativeSortingOrder final : public Component {
public:
    static void Describe(DescriptionOf<RelativeSortingOrder>& type);
    int32_t LayerOrderOffset = 1;
    void Enabled() override;
};

class TouchFeedback final : public Component {
public:
    static void Describe(DescriptionOf<TouchFeedback>& type);
    Handle<SceneObject> VisualFeedbackParticleSystem;
    void Start() override;       // removes itself if it has no particles
    void ObjectInteractedWith(); // called by template events; only plays if the toggle is on
};

} // namespace Brackwen::Client
