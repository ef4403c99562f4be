#include "loyalty/views/NestedScrollView.h"

#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace Orvenna {

QZ_COMPONENT(NestedScrollView, Component)

void NestedScrollView::OnBeginDrag(PointerEvent& event) {
    ScrollView& inner = *Owner().Get<ScrollView>();
    ScrollView* outer = Owner().Parent() ? Owner().Parent()->GetAbove<ScrollView>() : nullptr;
    const Vec2 way = event.position - event.pressPosition;
    const bool isAcross = inner._vertical ? std::abs(way.x) > std::abs(way.y) : std::abs(way.y) > std::abs(way.x);
    if (!outer || !isAcross) return;
    inner.OnEndDrag(event);
    event.dragged = &outer->Owner(); // who hears of the rest of it
    outer->OnBeginDrag(event);
}

} // namespace Orvenna
