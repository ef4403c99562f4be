#pragma once
// A transition that is made of tweens. One runs at a time: a new request or a jump takes the place of what runs, whose
// end then isn't told.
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
    void Play(Tween tween, const TransitionDone& done); // in real time: dialogs open also while the game rests
    void StopPlaying();

    // To be parts of a sequence; nothing moves where there is no group.
    static Tween Fade(const Handle<CanvasGroup>& group, float alpha, float seconds);
    static void SetAlpha(const Handle<CanvasGroup>& group, float alpha) {
        if (group) group->Alpha = alpha;
    }
    static Tween Eased(Tween tween, double (*curve)(double)); // along another curve than the usual ones
    static double GentleElastic(double t) { return Core::Math::Ease::Elastic::Out(t, 0.45, 4); }

private:
    TweenId _running;
};

} // namespace Brackwen::Client
