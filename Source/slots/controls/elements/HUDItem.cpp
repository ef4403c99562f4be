#include "slots/controls/elements/HUDItem.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_COMPONENT(HUDItem, Component, ToggleActivenessWhenChangingState, showingPosition, visiblePosition, hidingPosition)

void HUDItem::Show(float interval) {
    _isShown = true;
    if (ToggleActivenessWhenChangingState) Owner().SetActive(true);
    SetLocalPosition(Owner(), showingPosition);
    MoveTo(visiblePosition, interval / 2, Ease::CubicIn, {});
}

void HUDItem::Hide(float interval, std::function<void()> done) {
    _isShown = false;
    if (!Owner().IsActive()) return;
    if (interval == 0) {
        GetWorld().Animations.Stop(_moving);
        return SetLocalPosition(Owner(), showingPosition);
    }
    MoveTo(hidingPosition, interval / 2, Ease::CubicOut, [this, done = std::move(done)] {
        if (ToggleActivenessWhenChangingState) Owner().SetActive(false);
        if (done) done();
    });
}

void HUDItem::MoveTo(Vec3 position, float seconds, Ease ease, std::function<void()> done) {
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_moving);
    _moving = tweens.Start({.target = this,
                            .seconds = seconds,
                            .ease = ease,
                            .step = [this, from = LocalPosition(Owner()),
                                     position](float t) { SetLocalPosition(Owner(), Lerp(from, position, t)); },
                            .done = std::move(done)});
}

} // namespace ZodaDerira2
