#pragma once
// A list inside another that moves the other way: a drag across its own way moves the outer one.
//
//     {"type": "ScrollView", "_content": "Cells", "_vertical": false}, {"type": "NestedScrollView"}
#include "engine/ui/ScrollView.h"
#include "loyalty/Names.h"

namespace Orvenna {

class NestedScrollView : public Component, public IBeginDragHandler {
public:
    static void Describe(DescriptionOf<NestedScrollView>& type);
    void Created() override; // tells authors of lists that don't fit together
    void OnBeginDrag(PointerEvent& event) override;

private:
    ScrollView* Outer() const; // null if there is none
};

} // namespace Orvenna
