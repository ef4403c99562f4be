#pragma once
// Small things that templates of slot machines use.
//
//     {"type": "SpriteLayoutScaler", "minScale": 0.75}       // shrinks down to that where its LayoutElement gets less room
//     {"type": "CurvedTextCmpt", "VertexCurve": [[0, 0], [0.5, 0.02], [1, 0]]}      // bends the label beside it
//     {"type": "FitToScreen", "fitY": false}                 // as wide as the screen: for what is 2 units wide itself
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

class FitToScreen final : public Component {
public:
    static void Describe(DescriptionOf<FitToScreen>& type);
    void LateUpdate() override; // the player may turn his phone, or change a window

private:
    bool fitX = true, fitY = true;
    float resolutionOffset = 10;            // units more than the half of the screen
    bool doNotFollowCameraPosition = false; // it stays where it is, else it stands in the middle of the screen
};

// Pictures are as large as their object. With other numbers than 1 it is scaled, and with it what stands below it.
class SlicedSpriteLayoutSizer final : public Component {
public:
    static void Describe(DescriptionOf<SlicedSpriteLayoutSizer>& type);
    void Enabled() override { Resize(); }
    void FieldsChanged() override;

private:
    void Resize();
    float widthMultiplier = 1, heightMultiplier = 1;
    Vec2 _scaled{1, 1}; // by so much so far
};

// A mark that templates may have.
class DeepAnchorPosFixer final : public Component {
public:
    static void Describe(DescriptionOf<DeepAnchorPosFixer>& type);
};

} // namespace ZodaDerira2
