#pragma once
// Components that place objects in rows, by the aspect ratio of the screen, or at a position from a model.
//
//     {"type": "FlexibleGrid", "maxWidth": 600, "spacing": [12, 8], "anchor": "CENTER"}     // places FlexibleGridItems
//     {"type": "AspectReposition", "_positionYCurve": [[0.46, -200], [0.75, -80]], …}       // by width / height
//     {"type": "Grid", "_count": 5}, {"type": "ResizeGridLayout"}
#include "engine/math/Curve.h"
#include "engine/ui/Layout.h"
#include "screens/binding/SmartBinder.h"
#include "screens/binding/models/ValueModels.h"

namespace Brackwen::Client {

class FlexibleGridItem : public Component {
public:
    static void Describe(DescriptionOf<FlexibleGridItem>& type);
    virtual Vec2 GetSize() const = 0;
};

// Fills each row with as many items as fit, and aligns each row separately.
class FlexibleGrid final : public Component {
public:
    enum class GridAnchor : int32_t {
        CENTER,
        TOP,
        BOTTOM,
        LEFT,
        RIGHT,
        TOP_LEFT,
        TOP_RIGHT,
        BOTTOM_LEFT,
        BOTTOM_RIGHT
    };

    static void Describe(DescriptionOf<FlexibleGrid>& type);
    float maxWidth = 0, maxHeight = 0;
    Vec2 spacing;
    GridAnchor anchor = GridAnchor::CENTER; // the point of the grid that is at its object's position
    bool scaleToFit = false;                // enlarges the grid up to its maximum size

    void Start() override { Init(); }
    void Init();

private:
    struct GridRow {
        Vec2 size;
        std::vector<SceneObject*> items;
    };
    std::vector<GridRow> FillRows() const;
    Vec2 OffsetOf(float rowWidth, float gridHeight) const;
    void ScaleUp(float width, float height);
};
void Describe(DescriptionOf<FlexibleGrid::GridAnchor>& type);

class AspectReposition final : public Component {
public:
    static void Describe(DescriptionOf<AspectReposition>& type);
    Curve _positionXCurve, _positionYCurve, _positionZCurve, _scaleCurve;

    void Start() override;
};

// Sizes the cells of the grid on its object so that the active cells fill the grid.
class ResizeGridLayout final : public Component, public ISizeListener {
public:
    static void Describe(DescriptionOf<ResizeGridLayout>& type);
    bool HasResized() const; // whether its children have their new size

    void SizeChanged() override;

private:
    std::optional<Vec2> _cellSize;
};

class Vector2PositionBinder final : public SmartBinder<Vector2Model> {
public:
    static void Describe(DescriptionOf<Vector2PositionBinder>& type);

protected:
    void Apply() override;
};

} // namespace Brackwen::Client
