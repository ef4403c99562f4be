#include "screens/ui/input/FingerInputAnimationDriver.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Brackwen::Client {

using DrivenAxis = FingerInputAnimationDriver::Axis;
QZ_RECORD(DrivenAxis, DrivenAnimation, SpringClampMinPercent, SpringClampMaxPercent, ScreensToTraverse, StartingTime)
QZ_COMPONENT(FingerInputAnimationDriver, Component, Horizontal, Vertical, SpringRate, MomentumFalloff)

float DrivenAxis::NearestRestingTime(float time) const {
    return std::min(std::max(time, Length() * SpringClampMinPercent), Length() * (1 - SpringClampMaxPercent));
}

void FingerInputAnimationDriver::Enabled() { AdjustTimeTo({Horizontal.StartingTime, Vertical.StartingTime}); }

void FingerInputAnimationDriver::AdjustTimeTo(Vec2 time) {
    _animationTime = {std::clamp(time.x, 0.0f, Horizontal.Length()), std::clamp(time.y, 0.0f, Vertical.Length())};
    const auto show = [](const Axis& axis, float at) {
        if (!axis.DrivenAnimation) return;
        axis.DrivenAnimation->SetTime(at);
        axis.DrivenAnimation->Evaluate();
    };
    show(Horizontal, _animationTime.x);
    show(Vertical, _animationTime.y);
}

bool FingerInputAnimationDriver::OnFingersDrag(const FingerData&, const FingerData& newFingerData) {
    OnDragged.Invoke();
    const Vec2 center = newFingerData.MedianCenter(), screen = Screen::Of(*this).Size;
    if (_prevDragMedianCenter && newFingerData.Count() > 0) {
        const Vec2 movement = center - *_prevDragMedianCenter;
        const Vec2 amount = movement * Vec2{Horizontal.SecondsPerPixel(screen.x), Vertical.SecondsPerPixel(screen.y)};
        AdjustTime(amount);
        if (const float seconds = GetWorld().FrameSeconds(); seconds > 0) _dragMomentum = amount * (1 / seconds);
    }
    _prevDragMedianCenter = center;
    return true;
}

bool FingerInputAnimationDriver::OnFingerDown(const Finger&, const FingerData& fingerData) {
    if (!_isInterruptible) return true;
    StopRoutine(_glide);
    GetWorld().Animations.Stop(_spring);
    if (_prevDragMedianCenter) _prevDragMedianCenter = fingerData.MedianCenter();
    return true;
}

bool FingerInputAnimationDriver::OnFingerUp(const Finger&, const FingerData& fingerData) {
    if (fingerData.Count() > 0) { // the drag continues with the remaining fingers
        if (_prevDragMedianCenter) _prevDragMedianCenter = fingerData.MedianCenter();
        return true;
    }
    _prevDragMedianCenter.reset();
    if (!_isInterruptible) return true;
    const Vec2 restingTimes = NearestRestingTimes(_animationTime);
    if (restingTimes == _animationTime)
        _glide = StartRoutine(GlideOn());
    else
        StartSpring(restingTimes, SpringRate, nullptr);
    return true;
}

Routine FingerInputAnimationDriver::GlideOn() {
    constexpr float cStill = 0.0005f;
    while (std::abs(_dragMomentum.x) > cStill || std::abs(_dragMomentum.y) > cStill) {
        AdjustTime(_dragMomentum * GetWorld().FrameSeconds());
        _dragMomentum = _dragMomentum * (1 - MomentumFalloff);
        co_await NextFrame();
    }
}

void FingerInputAnimationDriver::SpringTo(Vec2 target, float duration, std::function<void()> postPanAction) {
    StopRoutine(_glide);
    _isInterruptible = duration <= 0;
    StartSpring(NearestRestingTimes(target), duration, std::move(postPanAction));
}

void FingerInputAnimationDriver::StartSpring(Vec2 target, float duration, std::function<void()> done) {
    GetWorld().Animations.Stop(_spring);
    if (duration <= 0) return AdjustTimeTo(target);
    _spring = GetWorld().Animations.Start(
        {.target = this,
         .seconds = duration,
         .step = [this, from = _animationTime, target](float t) { AdjustTimeTo(Lerp(from, target, t)); },
         .done =
             [this, done] {
                 _isInterruptible = true;
                 if (done) done();
             }});
}

} // namespace Brackwen::Client
