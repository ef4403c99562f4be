#pragma once
// Supports a ScrollView inside another ScrollView that scrolls in the other direction. If the player drags in the outer
// view's direction, the outer view scrolls.
//
//     {"type": "ScrollView", "_content": "Cells", "_vertical": false}, {"type": "NestedScrollView"}
#include "engine/ui/ScrollView.h"
#include "loyalty/Names.h"

namespace Orvenna {

class NestedScrollView : public Component, public IBeginDragHandler {
public:
    static void Describe(DescriptionOf<NestedScrollView>& type);
    void Created() override; // logs a warning unless the two views scroll in different directions
    void OnBeginDrag(PointerEvent& event) override;

private:
    ScrollView* Outer() const; // returns null if there is no outer view
};

} // namespace Orvenna
