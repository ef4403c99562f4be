#pragma once
// Small movements and layouts that templates can give their objects.
//
//     {"type": "FX_Rock", "RotateSpeed": 0.6, "RotationEnd": [0, 0, 8], "Loop": true}      // swings: 0.6 seconds each
//     {"type": "FX_Rotate", "RotateSpeed": 90}                                             // degrees a second
//     {"type": "ArrangeLayoutGroup", "_arrangement": [[0, 0], [120, 40]], "_arrangeExtras": "RepeatArrangment"}
//     {"type": "Canvas"}, {"type": "RelativeSortingOrder", "LayerOrderOffset": 2}
//     {"type": "TouchFeedback", "VisualFeedbackParticleSystem": "Sparks"}                  // beside a toggle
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
    RockLoop loopType = RockLoop::Yoyo; // swings between -RotationEnd and RotationEnd
    Ease EaseType = Ease::Linear;
    bool Loop = false;

    void Enabled() override;
    void Disabled() override; // stops immediately, and returns to its normal angle

private:
    TweenId _tween;
};

// FX_Rotate and FX_Rotate_3D also turn while the game's time stands still.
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

// Puts each child at its position in the list, measured from the pivot of this object.
class ArrangeLayoutGroup final : public LayoutGroup {
public:
    enum class ArrangeExtrasMode : int32_t { Zero, RepeatArrangment }; // for children beyond the list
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

// Draws the canvas or the particles of its object LayerOrderOffset layers above the canvas that contains them.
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
    void ObjectInteractedWith(); // for events of templates; only while the toggle is on
};

} // namespace Brackwen::Client
