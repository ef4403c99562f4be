#pragma once
// Lets the player move animations with a finger: one sideways, another up and down. When the finger is lifted, they
// glide on, or spring back if they are too close to an end.
//
//     {"type": "FingerInputAnimationDriver", "Horizontal": {"DrivenAnimation": "Wheel:TimelinePlayer"}}
//
//     driver->SetFingerInputPanel(*panel);        // the panel passes on the fingers that no object wants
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
        float SpringClampMinPercent = 0.1f, SpringClampMaxPercent = 0.1f; // shares at each end where it doesn't rest
        float ScreensToTraverse = 0; // how far to drag for all of it; 0: it doesn't follow; below 0: it runs backwards
        float StartingTime = 0.5f;   // seconds

        float Length() const { return DrivenAnimation ? DrivenAnimation->Duration() : 0; }
        float Rest(float time) const; // the nearest time at which it may rest
        float PerPixel(float screen) const {
            return ScreensToTraverse != 0 ? Length() / (ScreensToTraverse * screen) : 0;
        }
    };
    static void Describe(DescriptionOf<FingerInputAnimationDriver>& type);

    Axis Horizontal{.ScreensToTraverse = 2}, Vertical;
    float SpringRate = 0.25f;     // seconds that it takes to spring back
    float MomentumFalloff = 0.2f; // the part of its speed that it loses each frame

    Core::WeakEvent<> OnDragged;

    Vec2 AnimationTime() const noexcept { return _animationTime; } // seconds
    void AdjustTimeTo(Vec2 time);
    void AdjustTime(Vec2 amount) { AdjustTimeTo(_animationTime + amount); }
    // The player can't stop this one.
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
    Vec2 RestingTime(Vec2 time) const { return {Horizontal.Rest(time.x), Vertical.Rest(time.y)}; }
    void Spring(Vec2 target, float duration, std::function<void()> done);
    Routine GlideOn();

    Vec2 _animationTime, _dragMomentum; // seconds; seconds of animation per second
    std::optional<Vec2> _prevDragMedianCenter;
    RoutineId _glide;
    TweenId _spring;
    bool _isInterruptible = true;
};

} // namespace Brackwen::Client
