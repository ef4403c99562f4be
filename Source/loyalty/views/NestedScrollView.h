#pragma once
// For a list inside another one that scrolls in the other direction: a drag across its own direction moves the outer
// list.
//
//     {"type": "ScrollView", "_content": "Cells", "_vertical": false}, {"type": "NestedScrollView"}
#include "engine/ui/ScrollView.h"
#include "loyalty/Names.h"

namespace Orvenna {

class NestedScrollView : public Component, public IBeginDragHandler {
public:
    static void Describe(DescriptionOf<NestedScrollView>& type);
    void Created() override; // warns unless the two lists scroll in different directions
    void OnBeginDrag(PointerEvent& event) override;

private:
    ScrollView* Outer() const; // null if there is none
};

} // namespace Orvenna
