#include "screens/ui/widgets/Placing.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Brackwen::Client {

using GridAnchor = FlexibleGrid::GridAnchor;
QZ_ENUMERATION(GridAnchor, CENTER, TOP, BOTTOM, LEFT, RIGHT, TOP_LEFT, TOP_RIGHT, BOTTOM_LEFT, BOTTOM_RIGHT)
QZ_COMPONENT(FlexibleGridItem, Component)
QZ_COMPONENT(FlexibleGrid, Component, maxWidth, maxHeight, spacing, anchor, scaleToFit)
QZ_COMPONENT(AspectReposition, Component, _positionXCurve, _positionYCurve, _positionZCurve, _scaleCurve)
QZ_COMPONENT(ResizeGridLayout, Component)
QZ_COMPONENT(Vector2PositionBinder, SmartBinder<Vector2Model>)

void FlexibleGrid::Init() {
    Owner().Place.scale = {1, 1};
    const std::vector<GridRow> rows = FillRows();
    if (rows.empty()) return;
    const auto gaps = static_cast<float>(rows.size() - 1);
    const float height = rows.front().size.y * (gaps + 1) + spacing.y * gaps;
    float widest = 0;
    for (const GridRow& row : rows) {
        widest = std::max(widest, row.size.x);
        for (SceneObject* item : row.items) item->Place.position = item->Place.position + OffsetOf(row.size.x, height);
    }
    if (scaleToFit) ScaleUp(widest, height);
}

// Places the items row by row, relative to the grid's upper left corner.
std::vector<FlexibleGrid::GridRow> FlexibleGrid::FillRows() const {
    std::vector<GridRow> rows;
    float middle = 0; // vertical middle of the current row
    for (const Ref<SceneObject>& child : Owner().Children()) {
        const auto* item = child->IsActive() ? child->Get<FlexibleGridItem>() : nullptr;
        if (!item) continue;
        const Vec2 size = item->GetSize();
        if (rows.empty() || rows.back().size.x + spacing.x + size.x >= maxWidth) {
            middle = rows.empty() ? -size.y / 2 : middle - size.y - spacing.y;
            rows.push_back({size, {}});
        } else {
            rows.back().size = {rows.back().size.x + spacing.x + size.x, size.y};
        }
        rows.back().items.push_back(child.Get());
        child->Place.position = {rows.back().size.x - size.x / 2, middle};
    }
    return rows;
}

Vec2 FlexibleGrid::OffsetOf(float rowWidth, float gridHeight) const {
    using enum GridAnchor;
    const bool isLeft = anchor == LEFT || anchor == TOP_LEFT || anchor == BOTTOM_LEFT;
    const bool isRight = anchor == RIGHT || anchor == TOP_RIGHT || anchor == BOTTOM_RIGHT;
    const bool isTop = anchor == TOP || anchor == TOP_LEFT || anchor == TOP_RIGHT;
    const bool isBottom = anchor == BOTTOM || anchor == BOTTOM_LEFT || anchor == BOTTOM_RIGHT;
    return {isLeft ? 0 : isRight ? -rowWidth : -rowWidth / 2, isTop ? 0 : isBottom ? gridHeight : gridHeight / 2};
}

void FlexibleGrid::ScaleUp(float width, float height) {
    float scale = width > 0 && width < maxWidth ? maxWidth / width : 1;
    if (maxHeight > height) scale = std::min(scale, maxHeight / height);
    Owner().Place.scale = {scale, scale};
}

void AspectReposition::Start() {
    if (_positionXCurve.keys.empty()) return;
    const Vec2 screen = Screen::Of(*this).Size;
    const float aspect = screen.x / screen.y, scale = _scaleCurve.At(aspect);
    Owner().Place.position = {_positionXCurve.At(aspect), _positionYCurve.At(aspect)};
    Owner().Place.depth = _positionZCurve.At(aspect);
    Owner().Place.scale = {scale, scale};
    Owner().Place.depthScale = scale;
}

void ResizeGridLayout::SizeChanged() {
    auto* grid = Owner().Get<Grid>();
    if (!grid || grid->_count < 1) return;
    const auto active = std::ranges::count_if(Owner().Children(), &SceneObject::IsActiveSelf);
    const auto perLine = std::min<float>(static_cast<float>(grid->_count), static_cast<float>(active));
    Vec2 cell;
    if (perLine >= 1) {
        const float lines = std::ceil(static_cast<float>(active) / perLine);
        const Vec2 count = grid->_isByColumn ? Vec2{lines, perLine} : Vec2{perLine, lines};
        const Padding& padding = grid->_padding;
        const Vec2 available = Owner().Area.size - Vec2{padding.left + padding.right, padding.top + padding.bottom} -
                               grid->_spacing * (count - Vec2{1, 1});
        cell = {available.x / count.x, available.y / count.y};
    }
    _cellSize = grid->_cell = cell;
}

bool ResizeGridLayout::HasResized() const {
    const auto& children = Owner().Children();
    return _cellSize && children.size() >= 2 && children.front()->Area.size == *_cellSize;
}

void Vector2PositionBinder::Apply() {
    const Vector2<float> at = DataContext()->Value();
    Owner().Place.position = {at.x, at.y};
}

} // namespace Brackwen::Client
