#pragma once
// Shows on cards of the paytable where each payline runs: a small window of squares for each, in which the line's own
// are lit.
//
//     "LineCards": {"Type": "PaytablePaylineCards", "Strategies": {"ReelSetStrategy": "Reels"},
//                   "MetaData": {"PaylineLayoutColumnsPerPage": 3, "ActiveColor": "255,139,61"}}
//
// The template of such a window has an Image "Square", which is copied, and a "PaylineNumber". A card is filled from
// its top left, column by column.
#include "engine/ui/Image.h"
#include "slots/reels/ReelSetStrategy.h"
#include "slots/wins/Paylines.h"
#include "slots/wins/PaytableDialogStrategy.h"

namespace ZodaDerira2::Strategies {

class PaytablePaylineCards : public APaytableDialogSubStrategy {
public:
    static void Describe(DescriptionOf<PaytablePaylineCards>& type);
    Routine AddCards(Handle<SliderDialog> dialog) override;

private:
    void AddLayouts(SceneObject& card, const SceneObject& layout, const Paylines& lines, int32_t first, int32_t count);
    void DrawLine(SceneObject& layout, const std::vector<int32_t>& rows) const;

    std::string BundleName = "_tolvanex/_common/zodaderira2", PathName = "prefabs/Paytable/PaylineCard";
    std::string PaylineLayoutBundleName = "_tolvanex/_common/zodaderira2",
                PaylineLayoutPathName = "prefabs/paytable/DA2PaylineLayout";
    int32_t PaylineLayoutRowsPerPage = 6, PaylineLayoutColumnsPerPage = 5;
    Vec3 PaylineLayoutInitialPosition{50, 845, -1};
    float PaylineLayoutXOffset = 300, PaylineLayoutYOffset = 150; // to the next one on the right, and below
    float PaylineLayoutSquareOffset = 35;
    Color InactiveColor{0, 155 / 255.0f, 227 / 255.0f, 1}, ActiveColor{1, 139 / 255.0f, 61 / 255.0f, 1};
    int32_t MaxColumns = 0; // reels that are shown; 0: all
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
};

} // namespace ZodaDerira2::Strategies
