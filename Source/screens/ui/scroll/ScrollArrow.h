#pragma once
// A button at the edge of a list that snaps to its cells: each tap moves the list on. Inside a cell it needs no fields,
// and makes the list snap to that cell.
//
//     {"type": "ScrollArrow", "Scroller": "Words:Kestrune", "Cells": -1}
#include "engine/ui/Selectable.h"
#include "screens/ui/scroll/Kestrune.h"

namespace Brackwen::Client {

class ScrollArrow final : public Button {
public:
    static void Describe(DescriptionOf<ScrollArrow>& type);
    Handle<Kestrune> Scroller;
    int32_t Cells = 1; // back if it is below 0

    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Brackwen::Client
