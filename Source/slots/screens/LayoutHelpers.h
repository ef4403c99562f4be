#pragma once
// Small layout components for the templates of slot machines.
//
//     {"type": "SpriteLayoutScaler", "minScale": 0.75}       // scales down to 0.75 if its LayoutElement lacks space
//     {"type": "CurvedTextCmpt", "VertexCurve": [[0, 0], [0.5, 0.02], [1, 0]]}      // bends the object's label
//     {"type": "FitToScreen", "fitY": false}                 // makes an object of 2 units as wide as the screen
//     {"type": "SlicedSpriteLayoutSizer", "widthMultiplier": 1.2}      // makes the object and its picture wider
#include "engine/math/Curve.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class SpriteLayoutScaler final : public Component {
public:
    static void Describe(DescriptionOf<SpriteLayoutScaler>& type);
    void Update() override;

private:
    float minScale = 0.75f;
    float _appliedScale = 0; // applied only when it changes, so that a button can shrink while it is held
};

// Places each letter of the label on the curve and rotates it to follow the curve. The curve goes from 0 at the left
// edge of the text's rectangle to 1 at the right edge.
class CurvedTextCmpt final : public Component {
public:
    static void Describe(DescriptionOf<CurvedTextCmpt>& type);
    void LateUpdate() override;

private:
    void BendText();

    Curve VertexCurve;
    float CurveMultiplier = 100; // height scale of the curve, in font sizes
    std::optional<std::string> _shownText;
    std::vector<Handle<SceneObject>> _letters;
};

class FitToScreen final : public Component {
public:
    static void Describe(DescriptionOf<FitToScreen>& type);
    void LateUpdate() override; // the player may rotate the phone or resize the window

private:
    bool fitX = true, fitY = true;
    float resolutionOffset = 10;            // units added to half of the screen's size
    bool doNotFollowCameraPosition = false; // if false, the object stays in the middle of the screen
};

// Pictures are always as large as their object, so the multipliers scale the object and everything below it.
class SlicedSpriteLayoutSizer final : public Component {
public:
    static void Describe(DescriptionOf<SlicedSpriteLayoutSizer>& type);
    void Enabled() override { Resize(); }
    void FieldsChanged() override;

private:
    void Resize();
    float widthMultiplier = 1, heightMultiplier = 1;
    Vec2 _appliedMultipliers{1, 1}; // multipliers that the current scale includes
};

// Does nothing, but templates may contain it.
class DeepAnchorPosFixer final : public Component {
public:
    static void Describe(DescriptionOf<DeepAnchorPosFixer>& type);
};

} // namespace ZodaDerira2
