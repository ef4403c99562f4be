#include "screens/ui/transitions/DialogTransitionFade.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(FadeTransition, TweenedTransition, Inverted)
QZ_COMPONENT(DialogTransitionFade, FadeTransition, VisibleAlpha, _duration)
QZ_COMPONENT(DialogTransitionFadeTo, FadeTransition, FadeTo, FadeFrom, Duration)

void FadeTransition::Jump(bool isPanelShown) {
    StopPlaying();
    SetAlpha(_canvasGroup, AlphaWhile(isPanelShown));
}

void FadeTransition::FadeOver(bool isPanelShown, const TransitionDone& done) {
    Play(Fade(_canvasGroup, AlphaWhile(isPanelShown), GetSpan().seconds), done);
}

} // namespace Brackwen::Client
