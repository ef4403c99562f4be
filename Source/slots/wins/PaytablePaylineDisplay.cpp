#include "slots/wins/PaytablePaylineDisplay.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "slots/config/Counts.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_COMPONENT_WITH_METHODS(PaytablePaylineDisplay, Component,
                          (rowsInPaylines, columnsInPaylines, PaylineNumber, activeColor, inactiveColor), (SetPayline))
QZ_COMPONENT_WITH_METHODS(PaytablePaylines, Component, (), (Build), "startingPayline", "paylines", "PAYLINE_SPACING_X",
                          "PAYLINE_SPACING_Y")

void PaytablePaylineDisplay::SetPayline(int32_t paylineNumber, const std::vector<int32_t>& paylineControl) {
    static constexpr float cRowHeight = 105;
    if (PaylineNumber) PaylineNumber->_text = std::to_string(paylineNumber);
    SceneObject* rows = Owner().Find("Rows");
    const SceneObject* lowest = rows ? rows->Find("Row0") : nullptr;
    if (!lowest) return QzLogger::LogWarning("Slots", "{0} has no Rows/Row0.", Owner().Name);
    rows->Place.position = {0, -0.5f * cRowHeight * static_cast<float>(rowsInPaylines - 1)};
    for (int32_t row = 0; row < ClampCount(rowsInPaylines); ++row) {
        const std::string name = "Row" + std::to_string(row);
        SceneObject* shown = rows->Find(name);
        if (!shown) {
            CheckObjectLimits(*rows, lowest);
            shown = lowest->Instantiate(rows).Get();
            shown->Name = name;
            shown->Place.position = {0, cRowHeight * static_cast<float>(row)};
        }
        for (int32_t reel = 0; reel < ClampCount(columnsInPaylines); ++reel) {
            const SceneObject* square = shown->Find("Square" + std::to_string(reel));
            const bool isOnLine = reel < std::ssize(paylineControl) &&
                                  paylineControl[static_cast<size_t>(reel)] == rowsInPaylines - 1 - row;
            if (auto* image = square ? square->Get<Image>() : nullptr)
                image->_color = isOnLine ? activeColor : inactiveColor;
        }
    }
}

} // namespace ZodaDerira2
