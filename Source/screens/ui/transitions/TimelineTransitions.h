#pragma once
// Transitions that designers create as animator states or timelines.
//
//     {"type": "DialogTransitionAnimator", "animator": "Card:Animator", "Trigger_OnShow": "Open", "OnShowDuration": 400}
//     {"type": "DialogTransitionTimeline", "OpenDirector": "Open:TimelinePlayer"}
//
// A timeline can call "Signal_TransitionFinished" to end the transition before its last frame.
#include "engine/animation/Animator.h"
#include "engine/animation/TimelinePlayer.h"
#include "screens/ui/transitions/TweenedTransition.h"

namespace Brackwen::Client {

class DialogTransitionAnimator final : public DialogTransitionBase {
public:
    static void Describe(DescriptionOf<DialogTransitionAnimator>& type);

    Handle<Animator> animator;
    std::string Trigger_OnShow, Trigger_OnHide;
    int32_t OnShowDuration = 0, OnHideDuration = 0; // milliseconds of game time

    void TransitionOpen(const TransitionDone& done) override { Trigger(Trigger_OnShow, OnShowDuration, done); }
    void TransitionClose(const TransitionDone& done) override { Trigger(Trigger_OnHide, OnHideDuration, done); }

private:
    void Trigger(const std::string& trigger, int32_t duration, const TransitionDone& done);

    TweenId _running;
};

class DialogTransitionTimeline final : public DialogTransitionBase {
public:
    static void Describe(DescriptionOf<DialogTransitionTimeline>& type);

    Handle<TimelinePlayer> OpenDirector, HideDirector, ReshowDirector; // null: skips that transition

    void Created() override;
    void HideImmediate() override { Jump(HideDirector, 0); }
    void RevealImmediate() override { Jump(OpenDirector, 1); }
    void TransitionOpen(const TransitionDone& done) override { Play(OpenDirector, done); }
    void TransitionHide(const TransitionDone& done) override { Play(HideDirector, done); }
    void TransitionReshow(const TransitionDone& done) override { Play(ReshowDirector, done); }

    void Signal_TransitionFinished();

protected:
    void OnInitialize() override;

private:
    void Play(const Handle<TimelinePlayer>& director, const TransitionDone& done);
    void Jump(const Handle<TimelinePlayer>& director, float alpha);
    void StopRunning();
    void OnStopped(const Ref<TimelinePlayer>& director);
    void SetAlpha(float alpha);

    Handle<CanvasGroup> _canvasGroup;
    Handle<TimelinePlayer> _runningDirector;
    TransitionDone _transitionCompleteCB;
};

// Shows and hides an element with timelines, without a TransitionManager.
class ElementTransitionTimeline final : public Component {
public:
    // What happens to an intro that is still playing when the outro starts.
    enum class OutroIntroResolutionType : int32_t { NONE, INTERRUPT, ADVANCE_TO_END };

    static void Describe(DescriptionOf<ElementTransitionTimeline>& type);

    Handle<TimelinePlayer> IntroDirector, OutroDirector;

    void PlayIntro();
    void StopIntro();
    void PlayOutro(OutroIntroResolutionType resolution); // plays at most once after each intro

private:
    bool _playedOutro = false;
};
void Describe(DescriptionOf<ElementTransitionTimeline::OutroIntroResolutionType>& type);

} // namespace Brackwen::Client
