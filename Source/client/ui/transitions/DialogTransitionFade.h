#pragma once
// Fades the canvas group on its object in and out.
//
//     {"type": "DialogTransitionFade", "_duration": 0.25}
#include "client/ui/transitions/DialogTransitionBase.h"
#include "engine/ui/Canvas.h"

namespace Brackwen::Client {

class DialogTransitionFade final : public DialogTransitionBase {
public:
    static void Describe(DescriptionOf<DialogTransitionFade>& type);

    bool Inverted = false; // it is seen while the panel isn't
    float VisibleAlpha = 1;
    float _duration = 0.25f; // seconds of real time

    void HideImmediate() override { Jump(HiddenAlpha()); }
    void RevealImmediate() override { Jump(ShownAlpha()); }
    void TransitionOpen(const TransitionDone& done) override { FadeTo(ShownAlpha(), done); }
    void TransitionReshow(const TransitionDone& done) override { FadeTo(ShownAlpha(), done); }
    void TransitionClose(const TransitionDone& done) override { FadeTo(HiddenAlpha(), done); }
    void TransitionHide(const TransitionDone& done) override { FadeTo(HiddenAlpha(), done); }

protected:
    void OnInitialize() override { _canvasGroup = Owner().Get<CanvasGroup>(); }

private:
    float ShownAlpha() const { return Inverted ? 0 : VisibleAlpha; }
    float HiddenAlpha() const { return Inverted ? VisibleAlpha : 0; }
    void Jump(float alpha);
    void FadeTo(float alpha, const TransitionDone& done);

    Handle<CanvasGroup> _canvasGroup;
    TweenId _running;
};

} // namespace Brackwen::Client
