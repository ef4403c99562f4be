#include "slots/wins/PaytablePaylineCards.h"

#include "engine/ui/Label.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(PaytablePaylineCards, APaytableDialogSubStrategy,
            (BundleName, PathName, PaylineLayoutBundleName, PaylineLayoutPathName, PaylineLayoutRowsPerPage,
             PaylineLayoutColumnsPerPage, PaylineLayoutInitialPosition, PaylineLayoutXOffset, PaylineLayoutYOffset,
             PaylineLayoutSquareOffset, InactiveColor, ActiveColor, MaxColumns, ReelSetStrategy),
            (), "CardObject", "SpriteRendererComponent")
QZ_STRATEGY(MultiSlotsPaytablePaylineCards, PaytablePaylineCards, (MultiSlotsReelSetUtilityStrategy, TotalPaylineCards),
            (), "SceneObjectContainerList")

Routine PaytablePaylineCards::AddCards(Handle<SliderDialog> dialog) {
    const Paylines lines = FindPaylines();
    Ref<SceneObject> layout, cardTemplate;
    co_await Game().GetAsset(PaylineLayoutBundleName, PaylineLayoutPathName, layout);
    co_await Game().GetAsset(BundleName, PathName, cardTemplate);
    if (!layout || !cardTemplate) co_return;
    for (const Card& card : PlanCards(lines)) {
        if (!dialog) co_return;
        const Ref<SceneObject> made = cardTemplate->Instantiate(Game().GetWorld());
        for (int32_t i = 0; i < card.count; ++i) {
            const auto column = static_cast<float>(i / card.rows), row = static_cast<float>(i % card.rows);
            AddWindow(*made, *layout, lines, card.first + i,
                      PaylineLayoutInitialPosition + Vec3{card.xOffset * column, -card.yOffset * row, 0});
        }
        dialog->AddCard(*made);
        co_await NextFrame(); // one card per frame, because each has many squares
    }
}

void PaytablePaylineCards::AddWindow(SceneObject& card, const SceneObject& layout, const Paylines& lines, int32_t line,
                                     Vec3 place) const {
    const auto* lineRows = lines.RowsOf(line);
    if (!lineRows) return;
    const Ref<SceneObject> made = layout.Instantiate(nullptr);
    SetLocalPosition(*made, place);
    if (const SceneObject* number = made->Find("PaylineNumber"))
        if (auto* label = number->GetBelow<Label>()) label->_text = std::to_string(line + 1);
    if (SceneObject* square = made->Find("Square")) {
        const auto [heights, lowered, firstReel] = WindowOf(line);
        const float step = PaylineLayoutSquareOffset;
        for (size_t reel = 0; reel < heights.size(); ++reel)
            for (int32_t row = 0; row < heights[reel]; ++row) {
                const Ref<SceneObject> copy = square->Instantiate(nullptr);
                copy->Name = Format("C{0}R{1}", firstReel + static_cast<int32_t>(reel), row);
                copy->Place.position.x += step * static_cast<float>(reel);
                copy->Place.position.y =
                    step * (static_cast<float>(heights[reel] - 1) / 2 - static_cast<float>(row)) - lowered;
                const bool isLit = reel < lineRows->size() && (*lineRows)[reel] == row;
                if (auto* image = copy->GetBelow<Image>()) image->_color = isLit ? ActiveColor : InactiveColor;
                copy->SetParent(made.Get());
            }
        square->SetActive(false);
    }
    made->SetParent(&card);
}

void PaytablePaylineCards::AppendCards(std::vector<Card>& cards, Card card, int32_t columns, int32_t end) {
    const int32_t capacity = card.rows * columns;
    for (; capacity > 0 && card.first < end; card.first += capacity) {
        card.count = std::min(capacity, end - card.first);
        cards.push_back(card);
    }
}

std::vector<PaytablePaylineCards::Card> PaytablePaylineCards::PlanCards(const Paylines& lines) const {
    std::vector<Card> cards;
    AppendCards(cards,
                {.rows = PaylineLayoutRowsPerPage, .xOffset = PaylineLayoutXOffset, .yOffset = PaylineLayoutYOffset},
                PaylineLayoutColumnsPerPage,
                std::min(Game().Configuration.GameData.NumberOfPaylines, static_cast<int32_t>(lines.Count())));
    return cards;
}

std::vector<int32_t> PaytablePaylineCards::ReelHeights() const {
    std::vector<int32_t> heights;
    if (ReelSetStrategy)
        for (const auto& reel : ReelSetStrategy->SlotReelStrategies) heights.push_back(reel->VisibleRows());
    return heights;
}

PaytablePaylineCards::Window PaytablePaylineCards::WindowOf(int32_t) const {
    std::vector<int32_t> heights = ReelHeights();
    if (MaxColumns > 0) heights.resize(std::min(heights.size(), static_cast<size_t>(MaxColumns)));
    return {std::move(heights)};
}

Paylines MultiSlotsPaytablePaylineCards::FindPaylines() {
    if (!MultiSlotsReelSetUtilityStrategy) return PaytablePaylineCards::FindPaylines();
    MultiSlotsReelSetUtilityStrategy->Init(static_cast<int32_t>(ReelHeights().size()));
    return MultiSlotsReelSetUtilityStrategy->PaylineContainerUtility.empty()
               ? PaytablePaylineCards::FindPaylines() // the paylines are the same on all playfields
               : Paylines(Game(), *MultiSlotsReelSetUtilityStrategy);
}

std::vector<PaytablePaylineCards::Card> MultiSlotsPaytablePaylineCards::PlanCards(const Paylines& lines) const {
    std::vector<Card> cards;
    const auto end = static_cast<int32_t>(lines.Count());
    int32_t next = 0;
    if (MultiSlotsReelSetUtilityStrategy)
        for (const auto& own : MultiSlotsReelSetUtilityStrategy->PaylineContainerUtility)
            for (int32_t card = own->CardStartIndex; card <= own->CardEndIndex && next < end; ++card) {
                const int32_t capacity = own->PaylineLayoutRowsPerPage * own->PaylineLayoutColumnsPerPage;
                if (capacity < 1) break;
                cards.push_back({next, std::min(capacity, end - next), own->PaylineLayoutRowsPerPage,
                                 own->PaylineLayoutXOffset, own->PaylineLayoutYOffset});
                next += capacity;
            }
    if (cards.empty())
        AppendCards(
            cards, {.rows = PaylineLayoutRowsPerPage, .xOffset = PaylineLayoutXOffset, .yOffset = PaylineLayoutYOffset},
            PaylineLayoutColumnsPerPage, end);
    if (TotalPaylineCards > 0) cards.resize(std::min(cards.size(), static_cast<size_t>(TotalPaylineCards)));
    return cards;
}

PaytablePaylineCards::Window MultiSlotsPaytablePaylineCards::WindowOf(int32_t line) const {
    std::vector<int32_t> heights = ReelHeights();
    if (!MultiSlotsReelSetUtilityStrategy) return {heights};
    const auto& playfields = *MultiSlotsReelSetUtilityStrategy;
    heights.resize(std::min(heights.size(), static_cast<size_t>(playfields.TotalReelsPerReelSet())));
    if (playfields.PaylineContainerUtility.empty()) return {heights};
    const int32_t playfield = playfields.ActivePlayfieldIndexFromPaylineIndex(line);
    const int32_t rows = ClampCount(playfields.PaylineContainerUtility.at(static_cast<size_t>(playfield))->SymbolRows);
    std::ranges::fill(heights, rows);
    // The templates expect the squares to be 100 units lower for each further playfield.
    return {heights, 100 * static_cast<float>(playfield), playfield * playfields.TotalReelsPerReelSet()};
}

} // namespace ZodaDerira2::Strategies
