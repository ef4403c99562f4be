#pragma once
// Sparks that run around a box, such as a winning symbol.
//
//     {"type": "BoxParticles", "boxWidth": 130, "boxHeight": 130}, {"type": "Particles", "_staysBehind": true, …}
//     {"type": "BoxSparkleModule", "paylineBoxWidth": 130, "paylineBoxHeight": 130, "buildDynamicPaylineBox": true,
//      "sparkleTexture": "effects/spark", "sparkleSize": 30, "outerColor": "#ffd34d"}
#include "engine/ui/Particles.h"
#include "slots/effects/EffectsControllerScriptBase.h"
#include "slots/effects/LightFrame.h"

namespace ZodaDerira2 {

// Moves its object clockwise along the sides of a box that is centred on the object's original position. If
// emitsForOneRound is set, the object's Particles stop emitting after the first round.
class BoxParticles final : public EffectsControllerScriptBase {
public:
    static void Describe(DescriptionOf<BoxParticles>& type);
    void Created() override { _middle = Owner().Place.position; }
    void Update() override;

    float boxWidth = 320, boxHeight = 340, timeBetweenPoints = 0.3f;
    bool emitsForOneRound = true;
    float start = 0; // offset along the box, in sides

private:
    Vec2 _middle;
};

// Makes sparks with trails run around a box while its object is active. If buildDynamicPaylineBox is set, the box also
// gets a frame.
class BoxSparkleModule final : public Component {
public:
    // The number of sparks.
    enum class ChosenSparkle : int32_t { BoxSparkleNone, BoxSparkle1, BoxSparkle2, BoxSparkle3 };
    static void Describe(DescriptionOf<BoxSparkleModule>& type);
    void Enabled() override;
    void Disabled() override;

private:
    void AddRunningParticles(const std::string& picture, LightBlend shader, Color color, Vec2 size, float start) const;
    SceneObject& AddBox(Vec2 size) const;
    void AddFrame(float inset, float thickness, Color color) const;

    ChosenSparkle selectBoxSparkle = ChosenSparkle::BoxSparkle1;
    Vec3 positionOffset;
    float width = 1, height = 1; // size of the sparks' path, as a share of the box
    std::string sparkleTexture, trailTexture;
    LightBlend selectSparkleShader = LightBlend::Additive, selectTrailShader = LightBlend::Additive;
    Color sparkleColor{1, 1, 1, 1}, trailColor{1, 1, 1, 1};
    float sparkleSize = 1, trailWidth = 1; // a trailWidth of 1 is 50 to 70 units
    int32_t sparkleSeed = 0;

    float paylineBoxWidth = 330, paylineBoxHeight = 330;
    bool buildDynamicPaylineBox = false; // whether the box has a frame
    bool buildDynamicBoxMask = false;    // whether paylines end at the frame
    Vec2 dynamicBoxMaskSizeAdjustment;   // difference between the sizes of the mask and the frame
    Vec3 paylineBoxPositionOffset{0, 0, -0.02f};
    Color outerColor{1, 1, 1, 1}, innerColor{0.5f, 0.5f, 0.5f, 1};

    Handle<SceneObject> _effect;
};
void Describe(DescriptionOf<BoxSparkleModule::ChosenSparkle>& type);

} // namespace ZodaDerira2
