#pragma once
// Points at a target on the screen, with an arrow that bounces beside the target and a frame around it.
//
//     {"type": "PointerArrow", "_root": "Root", "_arrowBounce": "Root/Arrow:TweenTransform", "_frame": "Frame",
//      "_selectionRing": "Frame/Ring", "_selectionRectangle": "Frame/Box", "_group": ":CanvasGroup"}
//
//     arrow->Show({.AnchorRect = door, .Angle = 180});        // points at the door from above; 0: from below
//     arrow->Hide(0.25f);
#include "engine/ui/Canvas.h"
#include "features/tutorial/ScreenRects.h"
#include "screens/ui/TweenTransform.h"

namespace Brackwen::Client {

class QzAudioManager;

class PointerArrow final : public Component {
public:
    struct Look {
        Rect AnchorRect = cWholeScreen; // the target
        float Angle = 0;                // degrees, counterclockwise; 0: the arrow is below the target
        float Offset = 0;               // additional distance from the target, in units of the canvas
        Vec2 PositionOffset;            // additional offset of an arrow that doesn't bounce
        Color Tint;
        bool Flip = false, IsRectangle = false; // IsRectangle: the frame is a box, not a ring
        float Scale = 1;
        bool operator==(const Look&) const = default;
    };

    static void Describe(DescriptionOf<PointerArrow>& type);

    Handle<SceneObject> _root;           // centred on the target, and rotated by Look::Angle
    Handle<TweenTransform> _arrowBounce; // a child of `_root`; null: `_arrow` itself is moved
    Handle<Graphic> _arrow;              // coloured with Look::Tint
    Handle<SceneObject> _frame;          // surrounds the target
    Handle<SceneObject> _selectionRing, _selectionRectangle;
    Handle<CanvasGroup> _group;
    Vec2 _offsetNormal{0, -1}; // direction from the target to the arrow, before the rotation
    float _offset = 0;
    float _fadeInDuration = 0.25f, _fadeOutDuration = 0.25f;
    Ease _fadeInEase = Ease::QuadraticInOut, _fadeOutEase = Ease::QuadraticInOut;

    void Show(const Look& look);
    void Follow(Rect target); // call this after the target has moved
    void Hide(std::optional<float> seconds = {});
    void HideImmediate();

    const std::optional<Look>& ShownLook() const noexcept { return _look; }
    bool IsMoving() const { return GetWorld().Animations.IsRunning(_fade); }

    void Update() override;
    void Disabled() override;

private:
    void UpdatePlacement();
    void Fade(float alpha, float seconds, Ease ease, std::function<void()> done = nullptr);

    Ref<QzAudioManager> _audio;
    std::optional<Look> _look;
    std::optional<Vec2> _restPosition; // the arrow's position between bounces
    Vec2 _laidOutFor;                  // the screen's size when the arrow was last placed
    TweenId _fade;
    uint32_t _soundId = 0; // 0: no sound
};

} // namespace Brackwen::Client
