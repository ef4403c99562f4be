#pragma once
// A picture on a mesh of knots: moving one of them bends the picture.
//
//     {"type": "EffectsVertControl", "Texture": "slots/fruit/flag", "vertexDensity": "FourByFour"}
//     {"target": "Mesh/Vert7", "field": "place.position.y", "keys": [[0, 0], [0.5, 12, "SineInOut"], …]}        in a clip
//
// The knots are objects below it, from the upper left, row by row. It creates them when it appears, spread over the
// size of the picture, unless its template has them.
#include "engine/ui/Canvas.h"
#include "slots/effects/SortingLayer.h"

namespace ZodaDerira2 {

class EffectsVertControl final : public Graphic {
public:
    // The number of fields in the mesh, across and down.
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
    int32_t Fields() const { return static_cast<int32_t>(vertexDensity) + 1; }
    Vec2 Size() const; // the size of the picture; 1 without one

    std::string Texture; // below Data/pictures
    VertDensity vertexDensity = VertDensity::OneByOne;
    ChosenTextureShader textureShader = ChosenTextureShader::Alpha; // Additive adds its light to what is below
    Color startColor;
    SortingLayer sortingLayer = SortingLayer::Default;
    int32_t orderInLayer = 0;
    bool editMode = false; // shows the knots

    Handle<SceneObject> _mesh;     // the parent of the knots
    std::optional<Vec2> _builtFor; // the picture's size; empty if the knots are the template's
};
void Describe(DescriptionOf<EffectsVertControl::VertDensity>& type);
void Describe(DescriptionOf<EffectsVertControl::ChosenTextureShader>& type);

} // namespace ZodaDerira2
