#pragma once
// A small grid of squares that shows one payline, for example on a card of the paytable.
//
//     {"name": "Line", "components": [{"type": "PaytablePaylineDisplay", "rowsInPaylines": 3,
//                                      "PaylineNumber": "Number:Label"}],
//      "children": [{"name": "Number", …}, {"name": "Rows", "children": [{"name": "Row0", "children":
//                   [{"name": "Square0", …}, …, {"name": "Square4", …}]}]}]}
//
//     display.SetPayline(6, {0, 1, 2, 1, 0});                           // the row of each reel, counted from the top
#include "engine/ui/Label.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class PaytablePaylineDisplay final : public Component {
public:
    static void Describe(DescriptionOf<PaytablePaylineDisplay>& type);
    void SetPayline(int32_t paylineNumber, const std::vector<int32_t>& paylineControl);

private:
    int32_t rowsInPaylines = 0, columnsInPaylines = 5;
    Handle<Label> PaylineNumber;
    Color activeColor, inactiveColor; // colours of the squares on the line, and of the other squares
};

// A component for paytable cards that contain PaytablePaylineDisplays. It does nothing, because the card's template
// already shows the correct paylines.
class PaytablePaylines final : public Component {
public:
    static void Describe(DescriptionOf<PaytablePaylines>& type);
    void Build() {} // does nothing, but scripts may call it
};

} // namespace ZodaDerira2
