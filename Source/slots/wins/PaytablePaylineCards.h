#pragma once
// Adds payline cards to the paytable. Each payline is shown in a small window: a grid of squares, with the squares on
// the line highlighted.
//
//     "LineCards": {"Type": "PaytablePaylineCards", "Strategies": {"ReelSetStrategy": "Reels"},
//                   "MetaData": {"PaylineLayoutColumnsPerPage": 3, "ActiveColor": "255,139,61"}}
//
// A window's template contains a "PaylineNumber" and an Image "Square". The square is copied for each position in the
// window. Cards are filled column by column, starting at the top left.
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
        int32_t first = 0, count = 0;   // the first line, and the number of lines
        int32_t rows = 0;               // windows per column
        float xOffset = 0, yOffset = 0; // distances to the next window on the right, and below
    };
    // The reels in a window: their heights in rows, how far the squares are moved down, and the first reel's index.
    struct Window {
        std::vector<int32_t> heights;
        float lowered = 0;
        int32_t firstReel = 0;
    };
    virtual Paylines FindPaylines() { return Paylines(Game()); }
    virtual std::vector<Card> PlanCards(const Paylines& lines) const;
    virtual Window WindowOf(int32_t line) const;

    std::vector<int32_t> ReelHeights() const;
    // Appends copies of `card` until they contain all lines from `card.first` up to `end`.
    static void AppendCards(std::vector<Card>& cards, Card card, int32_t columns, int32_t end);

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
    int32_t MaxColumns = 0; // maximum number of reels in a window; 0: all
    Handle<Strategies::ReelSetStrategy> ReelSetStrategy;
};

// Adds cards for machines with several playfields. Playfields with their own paylines also define the card layout.
class MultiSlotsPaytablePaylineCards final : public PaytablePaylineCards {
public:
    static void Describe(DescriptionOf<MultiSlotsPaytablePaylineCards>& type);

protected:
    Paylines FindPaylines() override;
    std::vector<Card> PlanCards(const Paylines& lines) const override;
    Window WindowOf(int32_t line) const override;

private:
    Handle<Strategies::MultiSlotsReelSetUtilityStrategy> MultiSlotsReelSetUtilityStrategy;
    int32_t TotalPaylineCards = 0; // maximum number of cards; 0: as many as needed
};

} // namespace ZodaDerira2::Strategies
