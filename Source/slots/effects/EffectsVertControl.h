#pragma once
// A picture on a deformable mesh. Moving a vertex distorts the picture.
//
//     {"type": "EffectsVertControl", "Texture": "slots/fruit/flag", "vertexDensity": "FourByFour"}
//     {"target": "Mesh/Vert7", "field": "place.position.y", "keys": [[0, 0], [0.5, 12, "SineInOut"], …]}        in a clip
//
// The vertices are the children of the child object "Mesh", row by row from the upper left. If the template doesn't
// contain them, they are created with the object, and distributed evenly over the picture.
#include "engine/ui/Canvas.h"
#include "slots/effects/SortingLayer.h"

namespace ZodaDerira2 {

class EffectsVertControl final : public Graphic {
public:
    // The number of mesh cells in each direction.
    // clang-format off
    enum class VertDensity : int32_t {
        OneByOne, TwoByTwo, ThreeByThree, FourByFour, FiveByFive, SixBySix, SevenBySeven, EightByEight, NineByNine, TenByTen
    };
    // clang-format on
    enum class ChosenTextureShader : int32_t { Additive, Alpha, Sprite };

    static void Describe(DescriptionOf<EffectsVertControl>& type);
    void Created() override { createPlane(); }
    void FieldsChanged() override;
    void Draw(Painter& painter) override;

private:
    void createPlane();
    int32_t CellsAcross() const { return static_cast<int32_t>(vertexDensity) + 1; }
    Vec2 Size() const; // the size of the picture; {1, 1} without a picture

    std::string Texture; // path below Data/pictures
    VertDensity vertexDensity = VertDensity::OneByOne;
    ChosenTextureShader textureShader = ChosenTextureShader::Alpha;
    Color startColor;
    SortingLayer sortingLayer = SortingLayer::Default;
    int32_t orderInLayer = 0;
    bool editMode = false; // shows the vertices

    Handle<SceneObject> _mesh;     // the parent of the vertices
    std::optional<Vec2> _builtFor; // picture size for which the vertices were created; empty if the template has them
};
void Describe(DescriptionOf<EffectsVertControl::VertDensity>& type);
void Describe(DescriptionOf<EffectsVertControl::ChosenTextureShader>& type);

} // namespace ZodaDerira2
