#include "client/ui/transitions/DialogTransitionFade.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(DialogTransitionFade, DialogTransitionBase, Inverted, VisibleAlpha, _duration)

void DialogTransitionFade::Jump(float alpha) {
    GetWorld().Animations.Stop(_running);
    if (_canvasGroup) _canvasGroup->Alpha = alpha;
}

void DialogTransitionFade::FadeTo(float alpha, const TransitionDone& done) {
    GetWorld().Animations.Stop(_running);
    if (!_canvasGroup) return PostTransition(done);
    Tween fade = Toward(*_canvasGroup, &CanvasGroup::Alpha, alpha, _duration);
    fade.isUnscaled = true;
    fade.done = [this, done] { PostTransition(done); };
    fade.target = this;
    _running = GetWorld().Animations.Start(fade);
}

} // namespace Brackwen::Client
