#include "loyalty/elements/PreferredRelativeRectSize.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"

namespace Orvenna {

QZ_COMPONENT(PreferredRelativeRectSize, Component, relativeRect, minSize, maxSize)

void PreferredRelativeRectSize::Created() {
    if (relativeRect) _lastSize = relativeRect->Area.size;
}

void PreferredRelativeRectSize::LateUpdate() {
    if (!relativeRect || relativeRect->Area.size == _lastSize) return;
    _lastSize = relativeRect->Area.size;
    const Vec2 size{std::max(minSize.x, std::min(_lastSize.x, maxSize.x)),
                    std::max(minSize.y, std::min(_lastSize.y, maxSize.y))};
    if (auto* element = Owner().Get<LayoutElement>()) element->_preferred = size;
    Placement& place = Owner().Place;
    place.size = size - (place.anchorMax - place.anchorMin) * Owner().Parent()->Area.size;
}

} // namespace Orvenna
