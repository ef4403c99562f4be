#include "screens/ui/transitions/DialogTransitionModal.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(DialogTransitionModal, TweenedTransition, DarkBG, SlideBackground, TransitionChildren,
             TransitionChildrenSubtle, _offscreenDelta, _offscreenRotationDelta)

void DialogTransitionModal::OnInitialize() {
    _base = Card().Place;
    _baseAlpha = SlideBackground->Alpha;
}

void DialogTransitionModal::HideImmediate() {
    StopPlaying();
    SetAlpha(DarkBG, 0);
    PlaceCard(_offscreenDelta, _offscreenRotationDelta, 1.05f, 0);
    PlaceChildren(0, 1.1f);
}

void DialogTransitionModal::RevealImmediate() {
    StopPlaying();
    SetAlpha(DarkBG, 1);
    PlaceCard({}, 0, 1, _baseAlpha);
    PlaceChildren(1, 1);
}

void DialogTransitionModal::PlaceCard(Vec2 offset, float turn, float scale, float alpha) {
    Card().Place.position = _base.position + offset;
    Card().Place.turn = Turned(turn);
    Card().Place.scale = _base.scale * scale;
    SlideBackground->Alpha = alpha;
}

void DialogTransitionModal::PlaceChildren(float alpha, float scale) {
    for (const auto* children : {&TransitionChildren, &TransitionChildrenSubtle})
        for (const Handle<CanvasGroup>& child : *children) {
            if (!child) continue;
            child->Alpha = alpha;
            child->Owner().Place.scale = {scale, scale};
        }
}

void DialogTransitionModal::AnimateIn(bool withChildren, const TransitionDone& done) {
    Sequence steps;
    const float start = DarkBG ? 0.25f : 0;
    if (DarkBG) steps.Insert(0, Fade(DarkBG, 1, 0.25f));
    steps.Insert(start, Fade(SlideBackground, _baseAlpha, 0.125f));
    steps.Insert(start, Toward(Card(), &Placement::position, _base.position, 0.25f));
    steps.Insert(start, TurnTo(Card(), _base.turn, 0.25f));
    if (withChildren) {
        steps.Insert(start + 0.25f, Toward(Card(), &Placement::scale, _base.scale, 0.1f));
        const auto popIn = [&](const std::vector<Handle<CanvasGroup>>& children, Ease ease) {
            for (const Handle<CanvasGroup>& child : children) {
                if (!child) continue;
                Tween grow = Toward(child->Owner(), &Placement::scale, {1, 1}, 0.35f);
                grow.ease = ease;
                steps.Insert(start + 0.35f, grow).Insert(start + 0.35f, Fade(child, 1, 0.35f));
            }
        };
        popIn(TransitionChildren, Ease::BounceOut);
        popIn(TransitionChildrenSubtle, Ease::QuadraticOut);
        steps.Insert(start + 0.7f, {.seconds = 0, .step = nullptr}); // keeps the duration the same without children
    }
    Tween all = steps;
    all.ease = Ease::QuadraticInOut;
    Play(std::move(all), done);
}

void DialogTransitionModal::AnimateOut(bool isLifted, const TransitionDone& done) {
    Sequence steps;
    if (isLifted) steps.Insert(0, Toward(Card(), &Placement::position, _base.position + Vec2{0, 10}, 0.1f));
    if (DarkBG) steps.Insert(0.25f, Fade(DarkBG, 0, 0.25f));
    steps.Insert(0.25f, TurnTo(Card(), Turned(-_offscreenRotationDelta), 0.25f));
    steps.Insert(0.25f, Toward(Card(), &Placement::position, _base.position + _offscreenDelta, 0.25f));
    steps.Insert(0.375f, Fade(SlideBackground, 0, 0.125f));
    Tween all = steps;
    all.ease = Ease::QuadraticInOut;
    Play(std::move(all), done);
}

} // namespace Brackwen::Client
