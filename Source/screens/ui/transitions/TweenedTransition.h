#pragma once
// A transition that is made of tweens. One runs at a time: a new request or a jump replaces the one that runs, which
// then doesn't call back.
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

    // For use in a sequence. Without a group, nothing changes.
    static Tween Fade(const Handle<CanvasGroup>& group, float alpha, float seconds);
    static void SetAlpha(const Handle<CanvasGroup>& group, float alpha) {
        if (group) group->Alpha = alpha;
    }
    static Tween Eased(Tween tween, double (*curve)(double)); // along a curve other than the usual ones
    static double GentleElastic(double t) { return Core::Math::Ease::Elastic::Out(t, 0.45, 4); }

private:
    TweenId _running;
};

} // namespace Brackwen::Client
