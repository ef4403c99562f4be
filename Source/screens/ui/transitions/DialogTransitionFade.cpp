#include "screens/ui/transitions/DialogTransitionFade.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(FadeTransition, TweenedTransition, Inverted)
QZ_COMPONENT(DialogTransitionFade, FadeTransition, VisibleAlpha, _duration)
QZ_COMPONENT(DialogTransitionFadeTo, FadeTransition, FadeTo, FadeFrom, Duration)

void FadeTransition::Jump(bool isPanelShown) {
    StopPlaying();
    SetAlpha(_canvasGroup, TargetAlpha(isPanelShown));
}

void FadeTransition::StartFade(bool isPanelShown, const TransitionDone& done) {
    Play(Fade(_canvasGroup, TargetAlpha(isPanelShown), GetFadeSettings().seconds), done);
}

} // namespace Brackwen::Client
