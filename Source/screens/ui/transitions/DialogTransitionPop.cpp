#include "screens/ui/transitions/DialogTransitionPop.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(DialogTransitionPop, TweenedTransition, _delay, _duration, _scaleStackHidden, _scaleClosedHidden)
QZ_COMPONENT(DialogTransitionSimpleShow, TweenedTransition)

void DialogTransitionPop::OnInitialize() {
    _canvasGroup = Owner().Get<CanvasGroup>();
    _baseScale = Owner().Place.scale;
}

void DialogTransitionPop::Jump(float alpha, Vec2 scale) {
    StopPlaying();
    SetAlpha(_canvasGroup, alpha);
    Owner().Place.scale = scale;
}

void DialogTransitionPop::TransitionOpen(const TransitionDone& done) {
    Owner().Place.scale = _scaleClosedHidden;
    TransitionReshow(done);
}

void DialogTransitionPop::TransitionReshow(const TransitionDone& done) {
    Play(Sequence()
             .Insert(_delay, Eased(Toward(Owner(), &Placement::scale, _baseScale, _duration), &GentleElastic))
             .Insert(_delay, Fade(_canvasGroup, 1, _duration)),
         done);
}

void DialogTransitionPop::AnimateOut(Vec2 scale, const TransitionDone& done) {
    Play(Sequence()
             .Insert(_delay, Toward(Owner(), &Placement::scale, scale, _duration))
             .Insert(_delay, Fade(_canvasGroup, 0, _duration)),
         done);
}

} // namespace Brackwen::Client
