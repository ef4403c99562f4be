#pragma once
// A card that swings up in front of a dark background; then its contents pop in.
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
    std::vector<Handle<CanvasGroup>> TransitionChildren, TransitionChildrenSubtle; // the first kind bounces
    Vec2 _offscreenDelta{0, -100};
    float _offscreenRotationDelta = 3; // degrees

    void HideImmediate() override;
    void RevealImmediate() override;
    void TransitionOpen(const TransitionDone& done) override { ComeIn(true, done); }
    void TransitionReshow(const TransitionDone& done) override { ComeIn(false, done); }
    void TransitionClose(const TransitionDone& done) override { GoOut(true, done); }
    void TransitionHide(const TransitionDone& done) override { GoOut(false, done); }

protected:
    void OnInitialize() override;

private:
    void ComeIn(bool withChildren, const TransitionDone& done);
    void GoOut(bool isLifted, const TransitionDone& done);
    void Place(Vec2 offset, float turn, float scale, float alpha);
    void PlaceChildren(float alpha, float scale);
    SceneObject& Card() const { return SlideBackground->Owner(); }
    Vec3 Turned(float degrees) const { return {_base.turn.x, _base.turn.y, _base.turn.z + degrees}; }

    Placement _base; // where the card rests
    float _baseAlpha = 1;
};

} // namespace Brackwen::Client
