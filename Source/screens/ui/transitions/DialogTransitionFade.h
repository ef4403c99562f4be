#pragma once
// DialogTransitionFade fades the canvas group on its object in and out. DialogTransitionFadeTo fades it between two
// given values.
//
//     {"type": "DialogTransitionFade", "_duration": 0.25}
//     {"type": "DialogTransitionFadeTo", "FadeFrom": 0.3, "FadeTo": 0.9}
#include "screens/ui/transitions/TweenedTransition.h"

namespace Brackwen::Client {

class FadeTransition : public TweenedTransition {
public:
    static void Describe(DescriptionOf<FadeTransition>& type);

    bool Inverted = false; // true: visible while the panel is hidden

    void HideImmediate() override { Jump(false); }
    void RevealImmediate() override { Jump(true); }
    void TransitionOpen(const TransitionDone& done) override { StartFade(true, done); }
    void TransitionReshow(const TransitionDone& done) override { StartFade(true, done); }
    void TransitionClose(const TransitionDone& done) override { StartFade(false, done); }
    void TransitionHide(const TransitionDone& done) override { StartFade(false, done); }

protected:
    struct FadeSettings {
        float hiddenAlpha, shownAlpha, seconds;
    };
    virtual FadeSettings GetFadeSettings() const = 0;
    void OnInitialize() override { _canvasGroup = Owner().Get<CanvasGroup>(); }

private:
    float TargetAlpha(bool isPanelShown) const {
        return isPanelShown != Inverted ? GetFadeSettings().shownAlpha : GetFadeSettings().hiddenAlpha;
    }
    void Jump(bool isPanelShown);
    void StartFade(bool isPanelShown, const TransitionDone& done);

    Handle<CanvasGroup> _canvasGroup;
};

class DialogTransitionFade final : public FadeTransition {
public:
    static void Describe(DescriptionOf<DialogTransitionFade>& type);
    float VisibleAlpha = 1;
    float _duration = 0.25f; // seconds of real time

protected:
    FadeSettings GetFadeSettings() const override { return {0, VisibleAlpha, _duration}; }
};

class DialogTransitionFadeTo final : public FadeTransition {
public:
    static void Describe(DescriptionOf<DialogTransitionFadeTo>& type);
    float FadeTo = 1, FadeFrom = 0;
    float Duration = 0.25f;

protected:
    FadeSettings GetFadeSettings() const override { return {FadeFrom, FadeTo, Duration}; }
};

} // namespace Brackwen::Client
