#include "screens/ui/transitions/TweenedTransition.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(TweenedTransition, DialogTransitionBase)

void TweenedTransition::Play(Tween tween, const TransitionDone& done) {
    StopPlaying();
    tween.target = this;
    tween.isUnscaled = true;
    tween.done = [this, done] { PostTransition(done); };
    _running = GetWorld().Animations.Start(std::move(tween));
}

void TweenedTransition::StopPlaying() { GetWorld().Animations.Stop(_running); }

Tween TweenedTransition::Fade(const Handle<CanvasGroup>& group, float alpha, float seconds) {
    return group ? Toward(*group, &CanvasGroup::Alpha, alpha, seconds) : Tween{.seconds = seconds, .step = nullptr};
}

Tween TweenedTransition::Eased(Tween tween, double (*curve)(double)) {
    tween.ease = Ease::Linear;
    tween.step = [step = std::move(tween.step), curve](float t) { step(t == 1 ? 1 : static_cast<float>(curve(t))); };
    return tween;
}

} // namespace Brackwen::Client
