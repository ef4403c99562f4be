#include "slots/wins/PaytablePaylineCards.h"

#include "engine/ui/Label.h"
#include "slots/scene/SceneObjects.h"
#include "slots/strategies/IgnoredKeys.h"

namespace ZodaDerira2::Strategies {

QZ_STRATEGY(PaytablePaylineCards, APaytableDialogSubStrategy,
            (BundleName, PathName, PaylineLayoutBundleName, PaylineLayoutPathName, PaylineLayoutRowsPerPage,
             PaylineLayoutColumnsPerPage, PaylineLayoutInitialPosition, PaylineLayoutXOffset, PaylineLayoutYOffset,
             PaylineLayoutSquareOffset, InactiveColor, ActiveColor, MaxColumns, ReelSetStrategy),
            (), "CardObject", "SpriteRendererComponent")

Routine PaytablePaylineCards::AddCards(Handle<SliderDialog> dialog) {
    const Paylines lines(Game());
    const int32_t count = Game().Configuration.GameData.NumberOfPaylines;
    const int32_t perCard = PaylineLayoutRowsPerPage * PaylineLayoutColumnsPerPage;
    if (perCard < 1) co_return;
    Ref<SceneObject> layout, card;
    co_await Game().GetAsset(PaylineLayoutBundleName, PaylineLayoutPathName, layout);
    co_await Game().GetAsset(BundleName, PathName, card);
    if (!layout || !card) co_return;
    for (int32_t first = 0; first < count && dialog; first += perCard) {
        const Ref<SceneObject> filled = card->Instantiate(nullptr);
        AddLayouts(*filled, *layout, lines, first, std::min(perCard, count - first));
        dialog->AddCard(*filled);
        co_await NextFrame(); // each has many squares
    }
}

void PaytablePaylineCards::AddLayouts(SceneObject& card, const SceneObject& layout, const Paylines& lines,
                                      int32_t first, int32_t count) {
    for (int32_t i = 0; i < count; ++i) {
        const auto* rows = lines.RowsOf(first + i);
        if (!rows) continue;
        const Ref<SceneObject> made = layout.Instantiate(nullptr);
        const auto column = static_cast<float>(i / PaylineLayoutRowsPerPage),
                   row = static_cast<float>(i % PaylineLayoutRowsPerPage);
        SetLocalPosition(*made, PaylineLayoutInitialPosition +
                                    Vec3{PaylineLayoutXOffset * column, -PaylineLayoutYOffset * row, 0});
        if (const SceneObject* number = made->Find("PaylineNumber"))
            if (auto* label = number->GetBelow<Label>()) label->_text = std::to_string(first + i + 1);
        DrawLine(*made, *rows);
        made->SetParent(&card);
    }
}

void PaytablePaylineCards::DrawLine(SceneObject& layout, const std::vector<int32_t>& rows) const {
    SceneObject* const square = layout.Find("Square");
    if (!square || !ReelSetStrategy) return;
    const auto& reels = ReelSetStrategy->SlotReelStrategies;
    const size_t columns = MaxColumns > 0 ? std::min(reels.size(), static_cast<size_t>(MaxColumns)) : reels.size();
    for (size_t column = 0; column < columns; ++column) {
        const int32_t height = reels[column]->OutcomeSymbolsCount;
        for (int32_t row = 0; row < height; ++row) {
            const Ref<SceneObject> made = square->Instantiate(nullptr);
            made->Place.position = {square->Place.position.x + PaylineLayoutSquareOffset * static_cast<float>(column),
                                    PaylineLayoutSquareOffset *
                                        (static_cast<float>(height - 1) / 2 - static_cast<float>(row))};
            const bool isOnLine = column < rows.size() && rows[column] == row;
            if (auto* image = made->GetBelow<Image>()) image->_color = isOnLine ? ActiveColor : InactiveColor;
            made->SetParent(&layout);
        }
    }
    square->SetActive(false);
}

} // namespace ZodaDerira2::Strategies
