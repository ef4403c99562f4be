#pragma once
// Lets the player move two animations with a finger: dragging sideways moves one, dragging up and down the other. When
// the finger is lifted, they glide on, or spring back if they are too close to an end.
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
        // The parts at the start and the end in which the animation can't rest, as shares of its length.
        float SpringClampMinPercent = 0.1f, SpringClampMaxPercent = 0.1f;
        // How many screens to drag for the whole animation. 0: fingers don't move it; below 0: it runs backwards.
        float ScreensToTraverse = 0;
        float StartingTime = 0.5f; // seconds

        float Length() const { return DrivenAnimation ? DrivenAnimation->Duration() : 0; }
        float Rest(float time) const; // the nearest time at which the animation may rest
        float PerPixel(float screen) const {
            return ScreensToTraverse != 0 ? Length() / (ScreensToTraverse * screen) : 0;
        }
    };
    static void Describe(DescriptionOf<FingerInputAnimationDriver>& type);

    Axis Horizontal{.ScreensToTraverse = 2}, Vertical;
    float SpringRate = 0.25f;     // seconds that it takes to spring back
    float MomentumFalloff = 0.2f; // the share of the speed that is lost each frame

    Core::WeakEvent<> OnDragged;

    Vec2 AnimationTime() const noexcept { return _animationTime; } // seconds
    void AdjustTimeTo(Vec2 time);
    void AdjustTime(Vec2 amount) { AdjustTimeTo(_animationTime + amount); }
    // A touch doesn't interrupt this movement.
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
