#pragma once
// A button that scrolls a snapping list by a number of cells. Inside a cell, it needs no fields and makes the list snap
// to that cell.
//
//     {"type": "ScrollArrow", "Scroller": "Words:Kestrune", "Cells": -1}
#include "engine/ui/Selectable.h"
#include "screens/ui/scroll/Kestrune.h"

namespace Brackwen::Client {

class ScrollArrow final : public Button {
public:
    static void Describe(DescriptionOf<ScrollArrow>& type);
    Handle<Kestrune> Scroller;
    int32_t Cells = 1; // number of cells that each tap scrolls; negative: backwards

    void OnPointerDown(PointerEvent& event) override; // players may also drag the list by the arrow
    void OnPointerClick(PointerEvent& event) override;
};

} // namespace Brackwen::Client
