#pragma once
// A card swings up in front of a dark background, then its contents pop in.
//
//     {"type": "DialogTransitionModal", "DarkBG": "Shade:CanvasGroup", "SlideBackground": "Card:CanvasGroup",
//      "TransitionChildren": ["Card/Prize:CanvasGroup"], "TransitionChildrenSubtle": ["Card/Text:CanvasGroup"]}
#include "screens/ui/transitions/TweenedTransition.h"

namespace Brackwen::Client {

class DialogTransitionModal final : public TweenedTransition {
public:
    static void Describe(DescriptionOf<DialogTransitionModal>& type);

    Handle<CanvasGroup> DarkBG;                                                    // may be null
    Handle<CanvasGroup> SlideBackground;                                           // the card
    std::vector<Handle<CanvasGroup>> TransitionChildren, TransitionChildrenSubtle; // TransitionChildren bounce in
    Vec2 _offscreenDelta{0, -100};
    float _offscreenRotationDelta = 3; // degrees

    void HideImmediate() override;
    void RevealImmediate() override;
    void TransitionOpen(const TransitionDone& done) override { AnimateIn(true, done); }
    void TransitionReshow(const TransitionDone& done) override { AnimateIn(false, done); }
    void TransitionClose(const TransitionDone& done) override { AnimateOut(true, done); }
    void TransitionHide(const TransitionDone& done) override { AnimateOut(false, done); }

protected:
    void OnInitialize() override;

private:
    void AnimateIn(bool withChildren, const TransitionDone& done);
    void AnimateOut(bool isLifted, const TransitionDone& done);
    void PlaceCard(Vec2 offset, float turn, float scale, float alpha);
    void PlaceChildren(float alpha, float scale);
    SceneObject& Card() const { return SlideBackground->Owner(); }
    Vec3 Turned(float degrees) const { return {_base.turn.x, _base.turn.y, _base.turn.z + degrees}; }

    Placement _base; // the card's placement at rest
    float _baseAlpha = 1;
};

} // namespace Brackwen::Client
