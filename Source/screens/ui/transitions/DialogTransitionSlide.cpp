#include "screens/ui/transitions/DialogTransitionSlide.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

using ESlideMode = DialogTransitionSlide::ESlideMode;
using ESlideDirection = DialogTransitionSlide::ESlideDirection;
QZ_ENUMERATION(ESlideMode, Dialog, Edge, EdgeVertical)
QZ_ENUMERATION(ESlideDirection, Auto, Edge, Left, Right, Up, Down)

QZ_COMPONENT(DialogTransitionSlide, TweenedTransition, SlideMode, SlideCloseDirection, SlideHideDirection, VisibleAlpha,
             _fadeDelay, _fadeDuration, _slideDelay, _slideDuration, _easing, _delta)
QZ_COMPONENT(DialogTransitionSlideConfigurable, DialogTransitionSlide, fadeDelay, fadeDuration, slideDelay,
             slideDuration, easing)

void DialogTransitionSlide::OnInitialize() {
    _canvasGroup = Owner().Get<CanvasGroup>();
    _basePosition = Owner().Place.position;
    ChooseDirections();
    _offsetClosedHidden = OffsetTo(SlideCloseDirection);
    _offsetStackHidden = OffsetTo(SlideHideDirection);
}

void DialogTransitionSlide::ChooseDirections() {
    using enum ESlideDirection;
    const Vec2 low = Owner().Place.anchorMin, high = Owner().Place.anchorMax;
    if (SlideMode == ESlideMode::Edge)
        SlideCloseDirection = SlideHideDirection = low.x < 1 - high.x ? Left : Right;
    else if (SlideMode == ESlideMode::EdgeVertical)
        SlideCloseDirection = SlideHideDirection = low.y < 1 - high.y ? Down : Up;
    else {
        SlideCloseDirection = Right;
        SlideHideDirection = Left;
    }
}

Vec2 DialogTransitionSlide::OffsetTo(ESlideDirection direction) const {
    switch (direction) {
    case ESlideDirection::Left: return {-_delta, 0};
    case ESlideDirection::Right: return {_delta, 0};
    case ESlideDirection::Up: return {0, _delta};
    case ESlideDirection::Down: return {0, -_delta};
    default: return {};
    }
}

void DialogTransitionSlide::Jump(float alpha, Vec2 offset) {
    StopPlaying();
    SetAlpha(_canvasGroup, alpha);
    Owner().Place.position = _basePosition + offset;
}

void DialogTransitionSlide::SlideTo(float alpha, Vec2 offset, const TransitionDone& done) {
    Tween slide =
        Sequence()
            .Insert(_slideDelay, Toward(Owner(), &Placement::position, _basePosition + offset, _slideDuration))
            .Insert(_fadeDelay, Fade(_canvasGroup, alpha, _fadeDuration));
    slide.ease = _easing;
    Play(std::move(slide), done);
}

void DialogTransitionSlideConfigurable::OnInitialize() {
    DialogTransitionSlide::OnInitialize();
    SetValues(fadeDelay, fadeDuration, slideDelay, slideDuration, easing);
}

void DialogTransitionSlideConfigurable::SetValues(float newFadeDelay, float newFadeDuration, float newSlideDelay,
                                                  float newSlideDuration, Ease newEasing) {
    fadeDelay = newFadeDelay;
    fadeDuration = newFadeDuration;
    slideDelay = newSlideDelay;
    slideDuration = newSlideDuration;
    easing = newEasing;
    _fadeDelay = std::max(0.0f, fadeDelay);
    _slideDelay = std::max(0.0f, slideDelay);
    _fadeDuration = fadeDuration > 0 ? fadeDuration : 0.05f;
    _slideDuration = slideDuration > 0 ? slideDuration : 0.5f;
    _easing = easing >= Ease::Linear && easing <= Ease::BackInOut ? easing : Ease::QuadraticInOut;
}

} // namespace Brackwen::Client
