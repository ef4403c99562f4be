#pragma once
// Layout groups position their children, and fitters resize their own object. The layout is updated in each frame
// before drawing, so changes needn't be reported. Call LayOutNow if you need the result immediately.
//
//     {"type": "Column", "_spacing": 12, "_padding": [16, 16, 16, 16], "_setsWidth": true, "_fillsWidth": true}
//     {"type": "Grid", "_cell": [120, 120], "_count": 5, "_spacing": [8, 8]}
//     {"type": "SizeFitter", "_height": "Preferred"}
//
// A group sets the positions and sizes of its children, and moves their anchors to its upper left corner.
#include "engine/scene/SceneObject.h"

namespace Qz::Engine {

// For components that need to know when the size of their object's rectangle has changed.
class ISizeListener {
public:
    virtual void SizeChanged() = 0;
};

void LayOutNow(SceneObject& object); // lays out the whole canvas around the object

// The size that an object requests along one axis.
struct Wish {
    float least = 0, preferred = 0;
    float flexible = 0; // share of the remaining space
};
Wish WantedWidthOf(SceneObject& object);
Wish WantedHeightOf(SceneObject& object, float width);

// Overrides the sizes that its object requests. Negative values keep the sizes requested by texts, pictures and
// children.
class LayoutElement : public Component {
public:
    static void Describe(DescriptionOf<LayoutElement>& type);
    bool _ignoresLayout = false; // true: the layout group doesn't move or resize the object
    Vec2 _least{-1, -1}, _preferred{-1, -1}, _flexible{-1, -1};
};

struct Padding {
    static void Describe(DescriptionOf<Padding>& type);
    float left = 0, bottom = 0, right = 0, top = 0;
};

class LayoutGroup : public Component {
public:
    static void Describe(DescriptionOf<LayoutGroup>& type);
    Padding _padding;
    Vec2 _align{0, 1}; // position of children that don't fill the group: 0 left or bottom, 1 right or top

    virtual Wish Width() = 0;
    virtual Wish Height(float width) = 0;
    virtual void Arrange(Vec2 size) = 0;

    // Return the same as Width and Height, but compute it only once per layout pass. Otherwise, a nested group would be
    // measured again for every group around it.
    Wish CachedWidth();
    Wish CachedHeight(float width);

protected:
    std::vector<SceneObject*> Members() const; // active children that don't ignore the layout
    // `corner` is the child's upper left corner, relative to that of the group, with y pointing down.
    static void PlaceChild(SceneObject& child, Vec2 corner, Vec2 size);
    Vec2 WithoutPadding(Vec2 size) const;

private:
    struct Cache {
        uint32_t pass = 0;
        std::optional<Wish> width, height;
        float forWidth = 0; // the width for which `height` was computed
    };
    Cache& GetCache();

    Cache _cache;
};

// Arranges its children in a row or column. If the group sets their sizes, the children get their preferred sizes, less
// if there isn't enough space, or more if they should fill the group. Otherwise, they keep their sizes.
class Line : public LayoutGroup {
public:
    static void Describe(DescriptionOf<Line>& type);
    float _spacing = 0;
    bool _setsWidth = false, _setsHeight = false;
    bool _fillsWidth = false, _fillsHeight = false; // if false, only flexible children share the remaining space
    bool _isReversed = false;

    Wish Width() override;
    Wish Height(float width) override;
    void Arrange(Vec2 size) override;

protected:
    explicit Line(bool isColumn) : _isColumn(isColumn) {}

private:
    // The space for a member along one axis, and the size of the member itself.
    struct Extent {
        float cell, size;
    };
    struct Axis {
        bool isAlong, sets, fills;
    };
    Axis AxisX() const { return {!_isColumn, _setsWidth, _fillsWidth}; }
    Axis AxisY() const { return {_isColumn, _setsHeight, _fillsHeight}; }
    Wish Sum(const std::vector<Wish>& wishes, Axis axis, float padding) const;
    std::vector<Extent> DivideSpace(std::vector<Wish> wishes, Axis axis, float available) const;
    std::vector<Wish> Widths(const std::vector<SceneObject*>& members) const;
    std::vector<Wish> Heights(const std::vector<SceneObject*>& members, float available) const;

    const bool _isColumn;
};

class Row final : public Line {
public:
    static void Describe(DescriptionOf<Row>& type);
    Row() : Line(false) {}
};
class Column final : public Line {
public:
    static void Describe(DescriptionOf<Column>& type);
    Column() : Line(true) {}
};

// Arranges its children in cells of equal size, row by row from the upper left, or column by column.
class Grid final : public LayoutGroup {
public:
    static void Describe(DescriptionOf<Grid>& type);
    Vec2 _cell{100, 100};
    Vec2 _spacing;
    int32_t _count = 0;       // number of columns, or of rows with `_isByColumn`; 0 for as many as fit
    bool _isByColumn = false; // fills each column from top to bottom before the next
    bool _sharesRoom = false; // scales the cells to fill the row or column, keeping their aspect ratio

    Wish Width() override;
    Wish Height(float width) override;
    void Arrange(Vec2 size) override;

private:
    struct Cells {
        int32_t columns, rows;
        Vec2 size;
    };
    Cells FindCells(size_t members, Vec2 available) const;
    Vec2 TotalSize(const Cells& cells) const;
};

enum class Fit : int32_t { Free, Least, Preferred };
void Describe(DescriptionOf<Fit>& type);

class SizeFitter : public Component {
public:
    static void Describe(DescriptionOf<SizeFitter>& type);
    Fit _width = Fit::Free, _height = Fit::Free;
};

// How an AspectFitter keeps its object's ratio of width to height at `_ratio`.
enum class AspectMode : int32_t { None, HeightFollows, WidthFollows, FitInParent, CoverParent };
void Describe(DescriptionOf<AspectMode>& type);

class AspectFitter : public Component {
public:
    static void Describe(DescriptionOf<AspectFitter>& type);
    AspectMode _mode = AspectMode::FitInParent;
    float _ratio = 1;
};

// Resizes the object according to its fitters. The painter calls this before it positions the object and its children.
void ApplyFitters(SceneObject& object, Vec2 parentSize);
Vec2 SizeIn(const SceneObject& object, Vec2 parentSize);
Rect AreaInParent(const SceneObject& object); // in the parent's space, calculated from the current Placement

// The corners of an object relative to its anchors: `low` is the lower left corner relative to `anchorMin`, and `high`
// the upper right corner relative to `anchorMax`.
struct Offsets {
    Vec2 low, high;
};
Offsets OffsetsOf(const Placement& place);
void SetOffsets(Placement& place, const Offsets& offsets);

} // namespace Qz::Engine
