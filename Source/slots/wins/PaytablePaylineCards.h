#pragma once
// Adds cards to the paytable that show the paylines. Each line has a small window of squares, in which its own are lit.
//
//     "LineCards": {"Type": "PaytablePaylineCards", "Strategies": {"ReelSetStrategy": "Reels"},
//                   "MetaData": {"PaylineLayoutColumnsPerPage": 3, "ActiveColor": "255,139,61"}}
//
// The template of such a window has an Image "Square", which is copied, and a "PaylineNumber". A card is filled from
// its top left, column by column.
#include "engine/ui/Image.h"
#include "slots/reels/ReelSetStrategy.h"
#include "slots/reels/playfields/MultiSlotsReelSetUtilityStrategy.h"
#include "slots/wins/Paylines.h"
#include "slots/wins/PaytableDialogStrategy.h"

namespace ZodaDerira2::Strategies {

class PaytablePaylineCards : public APaytableDialogSubStrategy {
public:
    static void Describe(DescriptionOf<PaytablePaylineCards>& type);
    Routine AddCards(Handle<SliderDialog> dialog) override;

protected:
    // The contents of a card.
    struct Card {
        int32_t first = 0, count = 0;   // lines
        int32_t rows = 0;               // windows in a column
        float xOffset = 0, yOffset = 0; // to the next window on the right, and below
    };
    // The reels of a window: how many rows each has, how far the window is moved down, and the first reel's index.
    struct Window {
        std::vector<int32_t> heights;
        float lowered = 0;
        int32_t firstReel = 0;
    };
    virtual Paylines FindPaylines() { return Paylines(Game()); }
    virtual std::vector<Card> PlanCards(const Paylines& lines) const;
    virtual Window WindowOf(int32_t line) const;

    std::vector<int32_t> ReelHeights() const;
    static void Plan(std::vector<Card>& cards, Card like, int32_t columns, int32_t end); // until all lines have a place

    int32_t PaylineLayoutRowsPerPage = 6, PaylineLayoutColumnsPerPage = 5;
    float PaylineLayoutXOffset = 300, PaylineLayoutYOffset = 150;

private:
    void AddWindow(SceneObject& card, const SceneObject& layout, const Paylines& lines, int32_t line, Vec3 place) const;

    std::string BundleName = "_tolvanex/_common/zodaderira2", PathName = "prefabs/Paytable/PaylineCard";
    std::string PaylineLayoutBundleName = "_tolvanex/_common/zodaderira2",
                PaylineLayoutPathName = "prefabs/paytable/DA2PaylineLayout";
    Vec3 PaylineLayoutInitialPosition{50, 845, -1};
    float PaylineLayoutSquareOffset = 35;
    Color InactiveColor{0, 155 / 255.0f, 227 / 255.0f, 1}, ActiveColor{1, 139 / 255.0f, 61 / 255.0f, 1};
    int32_t MaxColumns = 0; // reels that are shown; 0: all
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
};

// For machines with several playfields. If these have lines of their own, they also define the layout of the cards.
class MultiSlotsPaytablePaylineCards final : public PaytablePaylineCards {
public:
    static void Describe(DescriptionOf<MultiSlotsPaytablePaylineCards>& type);

protected:
    Paylines FindPaylines() override;
    std::vector<Card> PlanCards(const Paylines& lines) const override;
    Window WindowOf(int32_t line) const override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    int32_t TotalPaylineCards = 0; // 0: as many as the lines need
};

} // namespace ZodaDerira2::Strategies
