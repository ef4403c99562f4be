#pragma once
// Makes a dialog pop up: it starts slightly enlarged and springs to its normal size. It shrinks when another dialog
// covers it.
//
//     {"type": "DialogTransitionPop"}            // also fades a CanvasGroup on the same object
#include "screens/ui/transitions/TweenedTransition.h"

namespace Brackwen::Client {

class DialogTransitionPop final : public TweenedTransition {
public:
    static void Describe(DescriptionOf<DialogTransitionPop>& type);

    float _delay = 0, _duration = 0.25f; // seconds
    Vec2 _scaleStackHidden{0.75f, 0.75f}, _scaleClosedHidden{1.25f, 1.25f};

    void HideImmediate() override { Jump(0, _scaleClosedHidden); }
    void RevealImmediate() override { Jump(1, _baseScale); }
    void TransitionOpen(const TransitionDone& done) override;
    void TransitionReshow(const TransitionDone& done) override;
    void TransitionClose(const TransitionDone& done) override { AnimateOut(_scaleClosedHidden, done); }
    void TransitionHide(const TransitionDone& done) override { AnimateOut(_scaleStackHidden, done); }

protected:
    void OnInitialize() override;

private:
    void Jump(float alpha, Vec2 scale);
    void AnimateOut(Vec2 scale, const TransitionDone& done);

    Handle<CanvasGroup> _canvasGroup;
    Vec2 _baseScale{1, 1};
};

// Shows and hides a panel without any animation.
class DialogTransitionSimpleShow final : public TweenedTransition {
public:
    static void Describe(DescriptionOf<DialogTransitionSimpleShow>& type);

    void HideImmediate() override { SetAlpha(_canvasGroup, 0); }
    void RevealImmediate() override { SetAlpha(_canvasGroup, 1); }
    void TransitionOpen(const TransitionDone& done) override {
        RevealImmediate();
        PostTransition(done);
    }
    void TransitionReshow(const TransitionDone& done) override {
        RevealImmediate();
        PostTransition(done);
    }
    void TransitionClose(const TransitionDone& done) override {
        HideImmediate();
        PostTransition(done);
    }
    void TransitionHide(const TransitionDone& done) override {
        HideImmediate();
        PostTransition(done);
    }

protected:
    void OnInitialize() override { _canvasGroup = Owner().Get<CanvasGroup>(); }

private:
    Handle<CanvasGroup> _canvasGroup;
};

} // namespace Brackwen::Client
