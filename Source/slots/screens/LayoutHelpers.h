#pragma once
// Small things that templates of slot machines use.
//
//     {"type": "SpriteLayoutScaler", "minScale": 0.75}       // shrinks down to that where its LayoutElement gets less room
//     {"type": "CurvedTextCmpt", "VertexCurve": [[0, 0], [0.5, 0.02], [1, 0]]}      // bends the label beside it
#include "engine/math/Curve.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class SpriteLayoutScaler final : public Component {
public:
    static void Describe(DescriptionOf<SpriteLayoutScaler>& type);
    void Update() override;

private:
    float minScale = 0.75f;
};

// Shows each letter by itself, as high as the curve is there, and turned along it. The curve goes from 0 at the left
// end of the text's rectangle to 1 at the right one.
class CurvedTextCmpt final : public Component {
public:
    static void Describe(DescriptionOf<CurvedTextCmpt>& type);
    void LateUpdate() override;

private:
    void Bend();

    Curve VertexCurve;
    float CurveMultiplier = 100; // of its height, in sizes of the letters
    std::optional<std::string> _shown;
    std::vector<Handle<SceneObject>> _letters;
};

} // namespace ZodaDerira2
