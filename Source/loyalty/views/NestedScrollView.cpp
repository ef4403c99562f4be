#include "loyalty/views/NestedScrollView.h"

#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Orvenna {

QZ_COMPONENT(NestedScrollView, Component)

ScrollView* NestedScrollView::Outer() const {
    const SceneObject* parent = Owner().Parent();
    return parent ? parent->GetAbove<ScrollView>() : nullptr;
}

void NestedScrollView::Created() {
    const ScrollView* outer = Outer();
    if (!outer) return;
    const ScrollView& inner = *Owner().Get<ScrollView>();
    const auto warn = [](const char* text) { QzLogger::LogWarning("Loyalty", text); };
    if (inner._vertical && inner._horizontal)
        warn("NestedScrollView added to ScrollRect that scrolls both directions.");
    if (inner._vertical && !outer->_horizontal)
        warn("NestedScrollView parent ScrollRect doesn't support horizontal scrolling.");
    if (!inner._vertical && !outer->_vertical)
        warn("NestedScrollView parent ScrollRect doesn't support vertical scrolling.");
}

void NestedScrollView::OnBeginDrag(PointerEvent& event) {
    ScrollView& inner = *Owner().Get<ScrollView>();
    ScrollView* outer = Outer();
    const Vec2 movement = event.position - event.pressPosition;
    const bool isForOuter =
        inner._vertical ? std::abs(movement.x) > std::abs(movement.y) : std::abs(movement.y) > std::abs(movement.x);
    if (!outer || !isForOuter) return;
    inner.OnEndDrag(event);
    event.dragged = &outer->Owner(); // receives the rest of the drag
    outer->OnBeginDrag(event);
}

} // namespace Orvenna
