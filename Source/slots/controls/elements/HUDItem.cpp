#include "slots/controls/elements/HUDItem.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/scene/SceneObjects.h"
#include "slots/scripts/LuaValue.h"

namespace ZodaDerira2 {

void HUDItem::Describe(DescriptionOf<HUDItem>& type) {
    using Self = HUDItem;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ToggleActivenessWhenChangingState, showingPosition, visiblePosition, hidingPosition)
    type.Method("Show", &Self::Show);
    type.Method("Hide", &Self::HideThen);
    type.Method("isShown", &Self::IsShown);
}

void HUDItem::Show(float interval) {
    _isShown = true;
    if (ToggleActivenessWhenChangingState) Owner().SetActive(true);
    SetLocalPosition(Owner(), showingPosition);
    MoveTo(visiblePosition, interval / 2, Ease::CubicIn, {});
    CallHideCallbacks(); // a Hide() that is still running ends here
}

void HUDItem::Hide(float interval, std::function<void()> done) {
    _isShown = false;
    if (!Owner().IsActive()) return;
    if (interval == 0) {
        GetWorld().Animations.Stop(_moving);
        SetLocalPosition(Owner(), showingPosition);
        return CallHideCallbacks();
    }
    if (done) _hideCallbacks.push_back(std::move(done));
    MoveTo(hidingPosition, interval / 2, Ease::CubicOut, [this] {
        if (ToggleActivenessWhenChangingState) Owner().SetActive(false);
        CallHideCallbacks();
    });
}

void HUDItem::CallHideCallbacks() {
    for (const auto& done : std::exchange(_hideCallbacks, {})) done();
}

void HUDItem::HideThen(const Ref<LuaValue>& callback, float interval) {
    Hide(interval, [callback] {
        if (callback) callback->Call();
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
