#include "screens/ui/scroll/ScrollArrow.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(ScrollArrow, Button, Scroller, Cells)

void ScrollArrow::OnPointerDown(PointerEvent& event) {
    Button::OnPointerDown(event);
    if (Scroller) event.dragged = &Scroller->Owner();
}

void ScrollArrow::OnPointerClick(PointerEvent& event) {
    if (!IsInteractable()) return;
    Button::OnPointerClick(event);
    if (Scroller) return Scroller->SnapBy(Cells);
    const auto* cell = Owner().GetAbove<KestruneCellView>();
    if (auto* list = cell ? cell->Owner().GetAbove<Kestrune>() : nullptr) list->SnapToCell(cell->cellIndex);
}

} // namespace Brackwen::Client
