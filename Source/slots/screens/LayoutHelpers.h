#pragma once
// Small components for the templates of slot machines.
//
//     {"type": "SpriteLayoutScaler", "minScale": 0.75}       // shrinks down to that if its LayoutElement has less room
//     {"type": "CurvedTextCmpt", "VertexCurve": [[0, 0], [0.5, 0.02], [1, 0]]}      // bends the label beside it
//     {"type": "FitToScreen", "fitY": false}                 // as wide as the screen: for objects 2 units wide
//     {"type": "SlicedSpriteLayoutSizer", "widthMultiplier": 1.2}      // the picture beside it is larger than its object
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

// Shows each letter separately, at the height of the curve, and turned along it. The curve goes from 0 at the left end
// of the text's rectangle to 1 at the right one.
class CurvedTextCmpt final : public Component {
public:
    static void Describe(DescriptionOf<CurvedTextCmpt>& type);
    void LateUpdate() override;

private:
    void Bend();

    Curve VertexCurve;
    float CurveMultiplier = 100; // scales the curve's height, in font sizes
    std::optional<std::string> _shown;
    std::vector<Handle<SceneObject>> _letters;
};

class FitToScreen final : public Component {
public:
    static void Describe(DescriptionOf<FitToScreen>& type);
    void LateUpdate() override; // the player may rotate the phone, or resize a window

private:
    bool fitX = true, fitY = true;
    float resolutionOffset = 10;            // units, added to half of the screen
    bool doNotFollowCameraPosition = false; // it stays where it is, else it is in the middle of the screen
};

// Pictures are as large as their object, so the multipliers scale the object, and with it everything below it.
class SlicedSpriteLayoutSizer final : public Component {
public:
    static void Describe(DescriptionOf<SlicedSpriteLayoutSizer>& type);
    void Enabled() override { Resize(); }
    void FieldsChanged() override;

private:
    void Resize();
    float widthMultiplier = 1, heightMultiplier = 1;
    Vec2 _scaled{1, 1}; // the multipliers that are already applied
};

// Does nothing, but templates may contain it.
class DeepAnchorPosFixer final : public Component {
public:
    static void Describe(DescriptionOf<DeepAnchorPosFixer>& type);
};

} // namespace ZodaDerira2
