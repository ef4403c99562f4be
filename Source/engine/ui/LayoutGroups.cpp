#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Qz::Engine {

static constexpr float cEndless = 1e9f;

QZ_COMPONENT(Row, Line)
QZ_COMPONENT(Column, Line)
QZ_COMPONENT(Grid, LayoutGroup, _cell, _spacing, _count, _isByColumn, _sharesRoom)
void LayoutGroup::Describe(DescriptionOf<LayoutGroup>& type) {
    type.Base<Component>();
    type.Field("_padding", &LayoutGroup::_padding);
    type.Field("_align", &LayoutGroup::_align);
}
void Line::Describe(DescriptionOf<Line>& type) {
    type.Base<LayoutGroup>();
    type.Field("_spacing", &Line::_spacing);
    type.Field("_setsWidth", &Line::_setsWidth);
    type.Field("_setsHeight", &Line::_setsHeight);
    type.Field("_fillsWidth", &Line::_fillsWidth);
    type.Field("_fillsHeight", &Line::_fillsHeight);
    type.Field("_isReversed", &Line::_isReversed);
}

std::vector<SceneObject*> LayoutGroup::Members() const {
    std::vector<SceneObject*> members;
    for (const auto& child : Owner().Children()) {
        if (!child->IsActive() || child->IsDestroyed()) continue;
        const auto* element = child->Get<LayoutElement>();
        if (!element || !element->IsActive() || !element->_ignoresLayout) members.push_back(child.Get());
    }
    return members;
}

LayoutGroup::Cache& LayoutGroup::GetCache() {
    const Screen* screen = Screen::Find(Owner());
    const uint32_t pass = screen ? screen->Output.Pass() : 0;
    if (pass == 0 || pass != _cache.pass) _cache = {.pass = pass};
    return _cache;
}

Wish LayoutGroup::CachedWidth() {
    if (const auto cached = GetCache().width) return *cached;
    const Wish width = Width();
    _cache.width = width;
    return width;
}

Wish LayoutGroup::CachedHeight(float width) {
    if (const Cache& cached = GetCache(); cached.height && cached.forWidth == width) return *cached.height;
    const Wish height = Height(width);
    _cache.height = height;
    _cache.forWidth = width;
    return height;
}

void LayoutGroup::PlaceChild(SceneObject& child, Vec2 corner, Vec2 size) {
    Placement& place = child.Place;
    place.anchorMin = place.anchorMax = {0, 1};
    place.size = size;
    place.position = {corner.x + size.x * place.pivot.x, -corner.y - size.y * (1 - place.pivot.y)};
}

Vec2 LayoutGroup::WithoutPadding(Vec2 size) const {
    return size - Vec2{_padding.left + _padding.right, _padding.bottom + _padding.top};
}

std::vector<Wish> Line::Widths(const std::vector<SceneObject*>& members) const {
    std::vector<Wish> widths;
    for (SceneObject* member : members) {
        if (!_setsWidth) ApplyFitters(*member, Owner().Area.size);
        const float own = SizeIn(*member, Owner().Area.size).x;
        widths.push_back(_setsWidth ? WantedWidthOf(*member) : Wish{own, own});
    }
    return widths;
}

std::vector<Wish> Line::Heights(const std::vector<SceneObject*>& members, float available) const {
    const std::vector<Extent> widths = DivideSpace(Widths(members), AxisX(), available);
    std::vector<Wish> heights;
    for (size_t i = 0; i < members.size(); ++i) {
        const float own = SizeIn(*members[i], Owner().Area.size).y;
        heights.push_back(_setsHeight ? WantedHeightOf(*members[i], widths[i].size) : Wish{own, own});
    }
    return heights;
}

Wish Line::Sum(const std::vector<Wish>& wishes, Axis axis, float padding) const {
    Wish all;
    for (const Wish& wish : wishes) {
        all.least = axis.isAlong ? all.least + wish.least : std::max(all.least, wish.least);
        all.preferred = axis.isAlong ? all.preferred + wish.preferred : std::max(all.preferred, wish.preferred);
        all.flexible = axis.isAlong ? all.flexible + wish.flexible : std::max(all.flexible, wish.flexible);
    }
    const float spaces = axis.isAlong && !wishes.empty() ? _spacing * static_cast<float>(wishes.size() - 1) : 0;
    return {all.least + spaces + padding, all.preferred + spaces + padding, all.flexible};
}

Wish Line::Width() { return Sum(Widths(Members()), AxisX(), _padding.left + _padding.right); }

Wish Line::Height(float width) {
    return Sum(Heights(Members(), WithoutPadding({width, 0}).x), AxisY(), _padding.bottom + _padding.top);
}

std::vector<Line::Extent> Line::DivideSpace(std::vector<Wish> wishes, Axis axis, float available) const {
    std::vector<Extent> extents;
    for (Wish& wish : wishes)
        if (axis.fills) wish.flexible = std::max(wish.flexible, 1.0f);
    const Wish all = Sum(wishes, axis, 0);
    // `grown` is how far the members grow from their least to their preferred size, from 0 to 1. Flexible members share
    // `rest`.
    const float wanted = all.preferred - all.least;
    const float grown = wanted > 0 ? std::clamp((available - all.least) / wanted, 0.0f, 1.0f) : 1;
    const float rest = std::max(0.0f, available - all.preferred);
    for (const Wish& wish : wishes) {
        float cell = available;
        if (axis.isAlong) {
            cell = wish.least + (wish.preferred - wish.least) * grown;
            if (wish.flexible > 0) cell += rest * wish.flexible / all.flexible;
        }
        const float wantedHere = wish.flexible > 0 ? cell : std::min(cell, wish.preferred);
        extents.push_back({cell, axis.sets ? std::max(wantedHere, wish.least) : wish.preferred});
    }
    return extents;
}

void Line::Arrange(Vec2 size) {
    std::vector<SceneObject*> members = Members();
    if (_isReversed) std::ranges::reverse(members);
    const Vec2 available = WithoutPadding(size);
    const std::vector<Extent> widths = DivideSpace(Widths(members), AxisX(), available.x);
    const std::vector<Extent> heights = DivideSpace(Heights(members, available.x), AxisY(), available.y);

    float used = members.empty() ? 0 : _spacing * static_cast<float>(members.size() - 1);
    for (const Extent& extent : _isColumn ? heights : widths) used += extent.cell;
    const float right = _align.x, down = 1 - _align.y;
    float along = _isColumn ? (available.y - used) * down : (available.x - used) * right;
    for (size_t i = 0; i < members.size(); ++i) {
        const Vec2 start{_padding.left + (_isColumn ? 0 : along), _padding.top + (_isColumn ? along : 0)};
        const Vec2 free{widths[i].cell - widths[i].size, heights[i].cell - heights[i].size};
        PlaceChild(*members[i], start + free * Vec2{right, down}, {widths[i].size, heights[i].size});
        along += (_isColumn ? heights : widths)[i].cell + _spacing;
    }
}

Grid::Cells Grid::FindCells(size_t members, Vec2 available) const {
    const auto all = static_cast<int32_t>(members);
    const float fit = _isByColumn ? (available.y + _spacing.y) / (_cell.y + _spacing.y)
                                  : (available.x + _spacing.x) / (_cell.x + _spacing.x);
    const int32_t count = std::max(1, _count > 0 ? _count : std::min(all, static_cast<int32_t>(fit + 0.001f)));
    const int32_t others = (all + count - 1) / count;
    Vec2 size = _cell;
    if (_sharesRoom && available.x < cEndless) {
        const Vec2 free = available - _spacing * static_cast<float>(count - 1);
        size = size * (_isByColumn ? free.y / (_cell.y * static_cast<float>(count))
                                   : free.x / (_cell.x * static_cast<float>(count)));
    }
    return _isByColumn ? Cells{others, count, size} : Cells{count, others, size};
}

Vec2 Grid::TotalSize(const Cells& cells) const {
    const Vec2 count{static_cast<float>(cells.columns), static_cast<float>(cells.rows)};
    return cells.size * count + _spacing * Vec2{std::max(0.0f, count.x - 1), std::max(0.0f, count.y - 1)};
}

Wish Grid::Width() {
    const size_t members = Members().size();
    const float padding = _padding.left + _padding.right;
    const float all =
        TotalSize(FindCells(members, _isByColumn ? WithoutPadding(Owner().Area.size) : Vec2{cEndless, cEndless})).x;
    return {(_count > 0 || _isByColumn ? all : _cell.x) + padding, all + padding};
}

Wish Grid::Height(float width) {
    const Vec2 available{WithoutPadding({width, 0}).x, _isByColumn ? WithoutPadding(Owner().Area.size).y : 0};
    const float all = TotalSize(FindCells(Members().size(), available)).y + _padding.bottom + _padding.top;
    return {all, all};
}

void Grid::Arrange(Vec2 size) {
    const std::vector<SceneObject*> members = Members();
    const Vec2 available = WithoutPadding(size);
    const Cells cells = FindCells(members.size(), available);
    const Vec2 start =
        Vec2{_padding.left, _padding.top} + (available - TotalSize(cells)) * Vec2{_align.x, 1 - _align.y};
    // In a grid without `_count`, an incomplete last row is aligned like the grid.
    const int32_t missing =
        _count > 0 || _isByColumn ? 0 : cells.columns * cells.rows - static_cast<int32_t>(members.size());
    for (size_t i = 0; i < members.size(); ++i) {
        const auto at = static_cast<int32_t>(i);
        const int32_t column = _isByColumn ? at / cells.rows : at % cells.columns;
        const int32_t row = _isByColumn ? at % cells.rows : at / cells.columns;
        const float shift = row == cells.rows - 1 ? static_cast<float>(missing) * _align.x : 0;
        PlaceChild(*members[i],
                   start + (cells.size + _spacing) * Vec2{static_cast<float>(column) + shift, static_cast<float>(row)},
                   cells.size);
    }
}

} // namespace Qz::Engine
