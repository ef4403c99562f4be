#pragma once
// Base class of transitions that consist of tweens. Only one tween runs at a time. A new request or an immediate change
// replaces the running tween without calling its callback.
//
//     void TransitionOpen(const TransitionDone& done) override {
//         Play(Toward(*_group, &CanvasGroup::Alpha, 1, 0.25f), done);
//     }
//     void RevealImmediate() override { StopPlaying(); _group->Alpha = 1; }
#include "engine/frame/Sequence.h"
#include "engine/ui/Canvas.h"
#include "screens/ui/transitions/DialogTransitionBase.h"

namespace Brackwen::Client {

class TweenedTransition : public DialogTransitionBase {
public:
    static void Describe(DescriptionOf<TweenedTransition>& type);

protected:
    void Play(Tween tween, const TransitionDone& done); // in real time: dialogs also open while the game is paused
    void StopPlaying();

    // For use in a Sequence. If `group` is null, the tween only takes up time.
    static Tween Fade(const Handle<CanvasGroup>& group, float alpha, float seconds);
    static void SetAlpha(const Handle<CanvasGroup>& group, float alpha) {
        if (group) group->Alpha = alpha;
    }
    static Tween Eased(Tween tween, double (*curve)(double)); // applies a custom easing curve
    static double GentleElastic(double t) { return Core::Math::Ease::Elastic::Out(t, 0.45, 4); }

private:
    TweenId _running;
};

} // namespace Brackwen::Client
