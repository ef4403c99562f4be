#include "loyalty/elements/PreferredRelativeRectSize.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"

namespace Orvenna {

QZ_COMPONENT(PreferredRelativeRectSize, Component, relativeRect, minSize, maxSize)

void PreferredRelativeRectSize::Created() {
    if (relativeRect) _followed = relativeRect->Area.size;
}

void PreferredRelativeRectSize::LateUpdate() {
    if (!relativeRect || relativeRect->Area.size == _followed) return;
    _followed = relativeRect->Area.size;
    const Vec2 size{std::max(minSize.x, std::min(_followed.x, maxSize.x)),
                    std::max(minSize.y, std::min(_followed.y, maxSize.y))};
    if (auto* element = Owner().Get<LayoutElement>()) element->_preferred = size;
    Placement& place = Owner().Place;
    place.size = size - (place.anchorMax - place.anchorMin) * Owner().Parent()->Area.size;
}

} // namespace Orvenna
