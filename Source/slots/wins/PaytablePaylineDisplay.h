#pragma once
// Shows in art of one's own where paylines run, such as on a card of the paytable.
//
//     {"name": "Card", "components": [{"type": "PaytablePaylines", "startingPayline": 5,
//                                      "paylines": ["Line0:PaytablePaylineDisplay", "Line1:PaytablePaylineDisplay"]}],
//      "children": [{"name": "Line0", "components": [{"type": "PaytablePaylineDisplay", "rowsInPaylines": 3,
//                                                     "PaylineNumber": "Line0/Number:Label"}],
//                    "children": [{"name": "Number", …}, {"name": "Rows", "children": [{"name": "Row0", "children":
//                                 [{"name": "Square0", …}, …, {"name": "Square4", …}]}]}]}, …]}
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
    Color activeColor, inactiveColor; // of the squares on the line, and of the others
};

// Gives its displays the lines of the machine, from one on.
class PaytablePaylines final : public Component {
public:
    static void Describe(DescriptionOf<PaytablePaylines>& type);
    void Start() override { Build(); }
    void Build();

private:
    int32_t startingPayline = 0;
    std::vector<Handle<PaytablePaylineDisplay>> paylines;
};

} // namespace ZodaDerira2
