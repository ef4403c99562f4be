#pragma once
// Groups that place their children, and fitters that size their own object. Everything is laid out in each frame before
// it is drawn, so changes needn't be reported. Call LayOutNow if you need the result immediately.
//
//     {"type": "Column", "_spacing": 12, "_padding": [16, 16, 16, 16], "_setsWidth": true, "_fillsWidth": true}
//     {"type": "Grid", "_cell": [120, 120], "_count": 5, "_spacing": [8, 8]}
//     {"type": "SizeFitter", "_height": "Preferred"}
//
// A group moves its children and sets their sizes; their anchors are moved to its upper left corner.
#include "engine/scene/SceneObject.h"

namespace Qz::Engine {

// A component that is told when the size of its object's rectangle has changed.
class ISizeListener {
public:
    virtual void SizeChanged() = 0;
};

void LayOutNow(SceneObject& object); // with the whole canvas around it

// The size that an object wants along one axis.
struct Wish {
    float least = 0, preferred = 0;
    float flexible = 0; // its share of the room that is left
};
Wish WidthOf(SceneObject& object);
Wish HeightOf(SceneObject& object, float width);

// Sets the sizes that its object wants. Negative values leave them to the object's texts, pictures and children.
class LayoutElement : public Component {
public:
    static void Describe(DescriptionOf<LayoutElement>& type);
    bool _ignoresLayout = false; // stays where it is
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
    Vec2 _align{0, 1}; // where the children are if they don't fill the group: 0 left or bottom, 1 right or top

    virtual Wish Width() = 0;
    virtual Wish Height(float width) = 0;
    virtual void Arrange(Vec2 size) = 0;

    // Return what Width and Height do, but compute it only once per layout pass. Otherwise, each group would compute it
    // again for every group around it.
    Wish KnownWidth();
    Wish KnownHeight(float width);

protected:
    std::vector<SceneObject*> Members() const; // active, and not ignoring the layout
    // Places the child. `corner` is the way from the group's upper left corner to the child's, with y going down.
    static void Put(SceneObject& child, Vec2 corner, Vec2 size);
    Vec2 Inside(Vec2 size) const; // without the padding

private:
    struct Known {
        uint32_t pass = 0;
        std::optional<Wish> width, height;
        float forWidth = 0; // the width for which `height` is known
    };
    Known& Recall();

    Known _known;
};

// Children in a line. If the group sets their sizes, they get what they want, less if there isn't enough room, or more
// if they should fill it. Otherwise, they keep their sizes.
class Line : public LayoutGroup {
public:
    static void Describe(DescriptionOf<Line>& type);
    float _spacing = 0;
    bool _setsWidth = false, _setsHeight = false;
    bool _fillsWidth = false, _fillsHeight = false; // otherwise only flexible children share the room that is left
    bool _isReversed = false;

    Wish Width() override;
    Wish Height(float width) override;
    void Arrange(Vec2 size) override;

protected:
    explicit Line(bool isColumn) : _isColumn(isColumn) {}

private:
    // Along one axis: the room that a member gets, and the member's own size.
    struct Extent {
        float cell, size;
    };
    struct Axis {
        bool isAlong, sets, fills;
    };
    Axis AxisX() const { return {!_isColumn, _setsWidth, _fillsWidth}; }
    Axis AxisY() const { return {_isColumn, _setsHeight, _fillsHeight}; }
    Wish Sum(const std::vector<Wish>& wishes, Axis axis, float padding) const;
    std::vector<Extent> Divide(std::vector<Wish> wishes, Axis axis, float room) const;
    std::vector<Wish> Widths(const std::vector<SceneObject*>& members) const;
    std::vector<Wish> Heights(const std::vector<SceneObject*>& members, float room) const;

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

// Children in cells of one size, row by row from the upper left, or column by column.
class Grid final : public LayoutGroup {
public:
    static void Describe(DescriptionOf<Grid>& type);
    Vec2 _cell{100, 100};
    Vec2 _spacing;
    int32_t _count = 0;       // columns, or with `_isByColumn` rows; 0: as many as fit
    bool _isByColumn = false; // first down, then right
    bool _sharesRoom = false; // the cells keep their shape, but are scaled to fill the row, or column

    Wish Width() override;
    Wish Height(float width) override;
    void Arrange(Vec2 size) override;

private:
    struct Cells {
        int32_t columns, rows;
        Vec2 size;
    };
    Cells Find(size_t members, Vec2 room) const;
    Vec2 Total(const Cells& cells) const;
};

enum class Fit : int32_t { Free, Least, Preferred };
void Describe(DescriptionOf<Fit>& type);

class SizeFitter : public Component {
public:
    static void Describe(DescriptionOf<SizeFitter>& type);
    Fit _width = Fit::Free, _height = Fit::Free;
};

// How an AspectFitter keeps its object `_ratio` times as wide as high.
enum class AspectMode : int32_t { None, HeightFollows, WidthFollows, FitInParent, CoverParent };
void Describe(DescriptionOf<AspectMode>& type);

class AspectFitter : public Component {
public:
    static void Describe(DescriptionOf<AspectFitter>& type);
    AspectMode _mode = AspectMode::FitInParent;
    float _ratio = 1;
};

// Gives the object the size that its fitters ask for. The painter calls this, then places the object, then its
// children.
void ApplyFitters(SceneObject& object, Vec2 parentSize);
Vec2 SizeIn(const SceneObject& object, Vec2 parentSize);
Rect AreaInParent(const SceneObject& object); // in its parent's space, by what its Placement says now

// The corners of an object relative to its anchors: `low` is the lower left corner, seen from `anchorMin`, and `high`
// the upper right corner, seen from `anchorMax`.
struct Offsets {
    Vec2 low, high;
};
Offsets OffsetsOf(const Placement& place);
void SetOffsets(Placement& place, const Offsets& offsets);

} // namespace Qz::Engine
