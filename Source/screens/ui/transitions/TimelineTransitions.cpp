#include "screens/ui/transitions/TimelineTransitions.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

using OutroIntroResolutionType = ElementTransitionTimeline::OutroIntroResolutionType;
QZ_ENUMERATION(OutroIntroResolutionType, NONE, INTERRUPT, ADVANCE_TO_END)

QZ_COMPONENT(DialogTransitionAnimator, DialogTransitionBase, animator, Trigger_OnShow, Trigger_OnHide, OnShowDuration,
             OnHideDuration)

void DialogTransitionTimeline::Describe(DescriptionOf<DialogTransitionTimeline>& type) {
    type.Base<DialogTransitionBase>();
    type.Constructor<>();
    type.Field("OpenDirector", &DialogTransitionTimeline::OpenDirector);
    type.Field("HideDirector", &DialogTransitionTimeline::HideDirector);
    type.Field("ReshowDirector", &DialogTransitionTimeline::ReshowDirector);
    type.Method("Signal_TransitionFinished", &DialogTransitionTimeline::Signal_TransitionFinished);
}

void ElementTransitionTimeline::Describe(DescriptionOf<ElementTransitionTimeline>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Field("IntroDirector", &ElementTransitionTimeline::IntroDirector);
    type.Field("OutroDirector", &ElementTransitionTimeline::OutroDirector);
    type.Method("PlayIntro", &ElementTransitionTimeline::PlayIntro);
    type.Method("StopIntro", &ElementTransitionTimeline::StopIntro);
    type.Method("PlayOutro", &ElementTransitionTimeline::PlayOutro, {"resolution"});
}

void DialogTransitionAnimator::Trigger(const std::string& trigger, int32_t duration, const TransitionDone& done) {
    GetWorld().Animations.Stop(_running);
    if (!animator || trigger.empty()) return PostTransition(done);
    animator->SetTrigger(trigger);
    _running = GetWorld().Animations.CallLater(this, static_cast<float>(duration) / 1000,
                                               [this, done] { PostTransition(done); });
}

void DialogTransitionTimeline::Created() {
    HandleOpen = static_cast<bool>(OpenDirector);
    HandleHide = static_cast<bool>(HideDirector);
    HandleReshow = static_cast<bool>(ReshowDirector);
    for (const auto* director : {&OpenDirector, &HideDirector, &ReshowDirector})
        if (*director) (*director)->Stopped.Add({this, &DialogTransitionTimeline::OnStopped});
    DialogTransitionBase::Created();
}

void DialogTransitionTimeline::OnInitialize() {
    _canvasGroup = Owner().Get<CanvasGroup>();
    SetAlpha(OpenDirector ? 1 : 0);
}

void DialogTransitionTimeline::SetAlpha(float alpha) {
    if (_canvasGroup) _canvasGroup->Alpha = alpha;
}

// Clears `_runningDirector` first, so that stopping it isn't mistaken for the end of the transition.
void DialogTransitionTimeline::StopRunning() {
    _transitionCompleteCB = nullptr;
    if (const auto running = std::exchange(_runningDirector, {})) running->Stop();
}

void DialogTransitionTimeline::Play(const Handle<TimelinePlayer>& director, const TransitionDone& done) {
    SetAlpha(1);
    StopRunning();
    if (director) {
        director->Stop();
        director->Play();
    }
    if (!director || !director->IsPlaying() || director->Wrap != TimelineWrap::None) return PostTransition(done);
    _runningDirector = director;
    _transitionCompleteCB = done;
    director->Evaluate();
}

void DialogTransitionTimeline::Jump(const Handle<TimelinePlayer>& director, float alpha) {
    StopRunning();
    if (director) {
        director->SetTime(director->Duration());
        director->Evaluate();
    }
    SetAlpha(alpha);
}

// If the panel was deactivated in the meantime, the transition ends in the next frame, unless the panel is destroyed.
void DialogTransitionTimeline::OnStopped(const Ref<TimelinePlayer>& director) {
    if (director.Get() != _runningDirector.Get()) return;
    _runningDirector = {};
    if (IsActive()) return Signal_TransitionFinished();
    GetWorld().Animations.CallLater(this, 0, [this] { Signal_TransitionFinished(); });
}

void DialogTransitionTimeline::Signal_TransitionFinished() {
    PostTransition(std::exchange(_transitionCompleteCB, nullptr));
}

void ElementTransitionTimeline::PlayIntro() {
    if (!IntroDirector || IntroDirector->IsPlaying()) return;
    IntroDirector->Play();
    _playedOutro = false;
}

void ElementTransitionTimeline::StopIntro() {
    if (IntroDirector) IntroDirector->Stop();
}

void ElementTransitionTimeline::PlayOutro(OutroIntroResolutionType resolution) {
    if (_playedOutro || !OutroDirector) return;
    if (IntroDirector && IntroDirector->IsPlaying()) {
        if (resolution == OutroIntroResolutionType::ADVANCE_TO_END) {
            IntroDirector->SetTime(IntroDirector->Duration());
            IntroDirector->Evaluate();
        } else if (resolution == OutroIntroResolutionType::INTERRUPT) {
            IntroDirector->Stop();
        }
    }
    OutroDirector->Play();
    _playedOutro = true;
}

} // namespace Brackwen::Client
