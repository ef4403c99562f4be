#pragma once
// Resizes its object whenever the size of another object changes. The new size is the other object's size, clamped to
// `minSize` and `maxSize`. It also becomes the preferred size of the object's LayoutElement.
//
//     {"type": "LayoutElement"}, {"type": "PreferredRelativeRectSize", "relativeRect": "Page", "minSize": [200, 80],
//                                 "maxSize": [600, 400]}
#include "engine/scene/SceneObject.h"
#include "loyalty/Names.h"

namespace Orvenna {

class PreferredRelativeRectSize final : public Component {
public:
    static void Describe(DescriptionOf<PreferredRelativeRectSize>& type);
    Handle<SceneObject> relativeRect;
    Vec2 minSize, maxSize;

    void Created() override;
    void LateUpdate() override;

private:
    Vec2 _lastSize; // last known size of relativeRect
};

} // namespace Orvenna
