#include "engine/ui/Layout.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

namespace Qz::Engine {

QZ_RECORD(Padding, left, bottom, right, top)
QZ_ENUMERATION(Fit, Free, Least, Preferred)
QZ_ENUMERATION(AspectMode, None, HeightFollows, WidthFollows, FitInParent, CoverParent)
QZ_COMPONENT(LayoutElement, Component, _ignoresLayout, _least, _preferred, _flexible)
QZ_COMPONENT(SizeFitter, Component, _width, _height)
QZ_COMPONENT(AspectFitter, Component, _mode, _ratio)

void LayOutNow(SceneObject& object) {
    Screen* screen = Screen::Find(object);
    if (!screen) return; // objects are only laid out in a world
    SceneObject* outermost = nullptr;
    for (SceneObject* o = &object; o; o = o->Parent())
        if (o->Get<Canvas>()) outermost = o;
    if (outermost) screen->Output.LayOut(*outermost);
}

// Returns the sizes that are set by the object's LayoutElement. Sizes that it doesn't set are the largest that the
// object's layout groups, texts and pictures request.
static Wish FindWish(SceneObject& object, float Vec2::*axis, const auto& ofGroup, const auto& ofGraphic) {
    Wish wish;
    for (const auto& component : object.Components()) {
        if (!component->IsActive()) continue;
        if (auto* group = CastTo<LayoutGroup>(component.Get())) {
            const Wish own = ofGroup(*group);
            wish = {std::max(wish.least, own.least), std::max(wish.preferred, own.preferred),
                    std::max(wish.flexible, own.flexible)};
        } else if (auto* graphic = CastTo<Graphic>(component.Get())) {
            wish.preferred = std::max(wish.preferred, ofGraphic(*graphic));
        }
    }
    if (const auto* element = object.Get<LayoutElement>(); element && element->IsActive()) {
        const float least = element->_least.*axis, preferred = element->_preferred.*axis;
        if (least >= 0) wish.least = least;
        if (preferred >= 0) wish.preferred = preferred;
        if (element->_flexible.*axis >= 0) wish.flexible = element->_flexible.*axis;
    }
    wish.preferred = std::max(wish.preferred, wish.least);
    return wish;
}

Wish WantedWidthOf(SceneObject& object) {
    return FindWish(
        object, &Vec2::x, [](LayoutGroup& group) { return group.CachedWidth(); },
        [](Graphic& graphic) { return graphic.PreferredSize().x; });
}

Wish WantedHeightOf(SceneObject& object, float width) {
    return FindWish(
        object, &Vec2::y, [&](LayoutGroup& group) { return group.CachedHeight(width); },
        [&](Graphic& graphic) { return graphic.PreferredHeight(width); });
}

Vec2 SizeIn(const SceneObject& object, Vec2 parentSize) {
    return (object.Place.anchorMax - object.Place.anchorMin) * parentSize + object.Place.size;
}

Rect AreaInParent(const SceneObject& object) {
    const Rect parent = object.Parent() ? object.Parent()->Area : Rect{};
    const Vec2 size = SizeIn(object, parent.size) * object.Place.scale;
    return {object.Place.AnchorIn(parent) + object.Place.position - object.Place.pivot * size, size};
}

Offsets OffsetsOf(const Placement& place) {
    const Vec2 low = place.position - place.size * place.pivot;
    return {low, low + place.size};
}

void SetOffsets(Placement& place, const Offsets& offsets) {
    place.size = offsets.high - offsets.low;
    place.position = offsets.low + place.size * place.pivot;
}

static void FitAspect(Placement& place, const AspectFitter& fitter, Vec2 span, Vec2 parent) {
    const float ratio = fitter._ratio;
    if (fitter._mode == AspectMode::None || ratio <= 0) return;
    if (fitter._mode == AspectMode::HeightFollows) {
        place.size.y = (span.x + place.size.x) / ratio - span.y;
    } else if (fitter._mode == AspectMode::WidthFollows) {
        place.size.x = (span.y + place.size.y) * ratio - span.x;
    } else {
        const bool isWide = parent.x > parent.y * ratio; // whether the parent is wider than `ratio`
        const bool followsHeight = isWide == (fitter._mode == AspectMode::FitInParent);
        place.size = (followsHeight ? Vec2{parent.y * ratio, parent.y} : Vec2{parent.x, parent.x / ratio}) - span;
    }
}

void ApplyFitters(SceneObject& object, Vec2 parentSize) {
    Placement& place = object.Place;
    const Vec2 span = (place.anchorMax - place.anchorMin) * parentSize;
    if (const auto* fitter = object.Get<SizeFitter>(); fitter && fitter->IsActive()) {
        const auto chosen = [](Fit fit, const Wish& wish) { return fit == Fit::Least ? wish.least : wish.preferred; };
        if (fitter->_width != Fit::Free) place.size.x = chosen(fitter->_width, WantedWidthOf(object)) - span.x;
        if (fitter->_height != Fit::Free)
            place.size.y = chosen(fitter->_height, WantedHeightOf(object, span.x + place.size.x)) - span.y;
    }
    if (const auto* fitter = object.Get<AspectFitter>(); fitter && fitter->IsActive())
        FitAspect(place, *fitter, span, parentSize);
}

} // namespace Qz::Engine
