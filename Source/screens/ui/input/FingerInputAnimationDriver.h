#pragma once
// Lets the player move through two animations by dragging: one horizontally, the other vertically. When the finger is
// lifted, the animations glide on, or spring back if they are too close to an end.
//
//     {"type": "FingerInputAnimationDriver", "Horizontal": {"DrivenAnimation": "Wheel:TimelinePlayer"}}
//
//     driver->SetFingerInputPanel(*panel);        // the driver receives all gestures that no object handles
#include "core/weak/WeakEvent.h"
#include "engine/animation/TimelinePlayer.h"
#include "screens/ui/input/FingerInputPanel.h"

namespace Brackwen::Client {

class FingerInputAnimationDriver final : public Component,
                                         public IFingersDragHandler,
                                         public IFingersDownHandler,
                                         public IFingersUpHandler {
public:
    struct Axis {
        static void Describe(DescriptionOf<Axis>& type);
        Handle<TimelinePlayer> DrivenAnimation;
        // Ranges at the start and end in which the animation can't come to rest, as fractions of its length.
        float SpringClampMinPercent = 0.1f, SpringClampMaxPercent = 0.1f;
        // Drag distance for the whole animation, in screens. 0: dragging has no effect; negative: the animation runs
        // backwards.
        float ScreensToTraverse = 0;
        float StartingTime = 0.5f; // seconds

        float Length() const { return DrivenAnimation ? DrivenAnimation->Duration() : 0; }
        float NearestRestingTime(float time) const;
        float SecondsPerPixel(float screen) const {
            return ScreensToTraverse != 0 ? Length() / (ScreensToTraverse * screen) : 0;
        }
    };
    static void Describe(DescriptionOf<FingerInputAnimationDriver>& type);

    Axis Horizontal{.ScreensToTraverse = 2}, Vertical;
    float SpringRate = 0.25f;     // seconds to spring back
    float MomentumFalloff = 0.2f; // fraction of the speed lost per frame

    Core::WeakEvent<> OnDragged;

    Vec2 AnimationTime() const noexcept { return _animationTime; } // seconds; x: Horizontal, y: Vertical
    void AdjustTimeTo(Vec2 time);
    void AdjustTime(Vec2 amount) { AdjustTimeTo(_animationTime + amount); }
    // Moves the animations to the resting times nearest to `target`. Touches don't interrupt the movement.
    void SpringTo(Vec2 target, float duration, std::function<void()> postPanAction = nullptr);
    void SetFingerInputPanel(FingerInputPanel& panel) { panel.SetDefaultInputReciever(&Owner()); }

    void Enabled() override;
    bool OnFingersDrag(const FingerData& previousFingerData, const FingerData& newFingerData) override;
    bool OnFingersStartDrag(const Finger&) override { return true; }
    bool OnFingersEndDrag(const Finger&) override { return true; }
    bool OnFingersOffDrag(const Finger&) override { return true; }
    bool OnFingerDown(const Finger& finger, const FingerData& fingerData) override;
    bool OnFingerUp(const Finger& finger, const FingerData& fingerData) override;

private:
    Vec2 NearestRestingTimes(Vec2 time) const {
        return {Horizontal.NearestRestingTime(time.x), Vertical.NearestRestingTime(time.y)};
    }
    void StartSpring(Vec2 target, float duration, std::function<void()> done);
    Routine GlideOn();

    Vec2 _animationTime, _dragMomentum; // seconds; seconds of animation per second of game time
    std::optional<Vec2> _prevDragMedianCenter;
    RoutineId _glide;
    TweenId _spring;
    bool _isInterruptible = true;
};

} // namespace Brackwen::Client
