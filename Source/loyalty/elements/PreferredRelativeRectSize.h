#pragma once
// Gives its object the size of another object, within bounds, whenever that size changes. The LayoutElement beside it
// prefers the same size.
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
    Vec2 _followed; // the size of relativeRect at the last check
};

} // namespace Orvenna
