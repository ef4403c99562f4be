#pragma once
// Slides a dialog, or a bar at the screen's edge, in and out, and fades it at the same time.
//
//     {"type": "DialogTransitionSlide"}                          // enters from the right; hides to the left
//     {"type": "DialogTransitionSlide", "SlideMode": "Edge"}     // enters and leaves at the nearer side
#include "screens/ui/transitions/TweenedTransition.h"

namespace Brackwen::Client {

class DialogTransitionSlide : public TweenedTransition {
public:
    enum class ESlideMode : int32_t { Dialog, Edge, EdgeVertical };
    enum class ESlideDirection : int32_t { Auto, Edge, Left, Right, Up, Down };

    static void Describe(DescriptionOf<DialogTransitionSlide>& type);

    ESlideMode SlideMode = ESlideMode::Dialog;
    ESlideDirection SlideCloseDirection = ESlideDirection::Right, SlideHideDirection = ESlideDirection::Left;
    float VisibleAlpha = 1;
    float _fadeDelay = 0, _fadeDuration = 0.5f, _slideDelay = 0, _slideDuration = 0.5f; // seconds
    Ease _easing = Ease::QuadraticInOut;
    float _delta = 400; // sliding distance in units

    void HideImmediate() override { Jump(0, _offsetClosedHidden); }
    void RevealImmediate() override { Jump(VisibleAlpha, {}); }
    void TransitionOpen(const TransitionDone& done) override { SlideTo(VisibleAlpha, {}, done); }
    void TransitionReshow(const TransitionDone& done) override { SlideTo(VisibleAlpha, {}, done); }
    void TransitionClose(const TransitionDone& done) override { SlideTo(0, _offsetClosedHidden, done); }
    void TransitionHide(const TransitionDone& done) override { SlideTo(0, _offsetStackHidden, done); }

protected:
    void OnInitialize() override;

private:
    void ChooseDirections();
    Vec2 OffsetTo(ESlideDirection direction) const;
    void Jump(float alpha, Vec2 offset);
    void SlideTo(float alpha, Vec2 offset, const TransitionDone& done);

    Handle<CanvasGroup> _canvasGroup;
    Vec2 _basePosition, _offsetStackHidden, _offsetClosedHidden;
};
void Describe(DescriptionOf<DialogTransitionSlide::ESlideMode>& type);
void Describe(DescriptionOf<DialogTransitionSlide::ESlideDirection>& type);

// Its times and easing can also be changed while the screen is open. Invalid values are replaced by valid ones.
class DialogTransitionSlideConfigurable final : public DialogTransitionSlide {
public:
    static void Describe(DescriptionOf<DialogTransitionSlideConfigurable>& type);

    float fadeDelay = 0, fadeDuration = 1, slideDelay = 0, slideDuration = 1;
    Ease easing = Ease::QuadraticInOut;

    void SetValues(float newFadeDelay, float newFadeDuration, float newSlideDelay, float newSlideDuration,
                   Ease newEasing);

protected:
    void OnInitialize() override;
};

} // namespace Brackwen::Client
