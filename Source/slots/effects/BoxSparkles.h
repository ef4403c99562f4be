#pragma once
// Sparks that run around a box, such as a symbol that has won.
//
//     {"type": "BoxParticles", "boxWidth": 130, "boxHeight": 130}, {"type": "Particles", "_staysBehind": true, …}
//     {"type": "BoxSparkleModule", "paylineBoxWidth": 130, "paylineBoxHeight": 130, "buildDynamicPaylineBox": true,
//      "sparkleTexture": "effects/spark", "sparkleSize": 30, "outerColor": "#ffd34d"}
#include "engine/ui/Particles.h"
#include "slots/effects/EffectsControllerScriptBase.h"
#include "slots/effects/LightFrame.h"

namespace ZodaDerira2 {

// Moves its object clockwise around the place where it was, from corner to corner. If emitsForOneRound is set, its
// Particles stop emitting after the first round.
class BoxParticles final : public EffectsControllerScriptBase {
public:
    static void Describe(DescriptionOf<BoxParticles>& type);
    void Created() override { _middle = Owner().Place.position; }
    void Update() override;

    float boxWidth = 320, boxHeight = 340, timeBetweenPoints = 0.3f;
    bool emitsForOneRound = true;
    float start = 0; // where it starts; 1 is the next corner

private:
    Vec2 _middle;
};

// Sparks with a trail run around the box while it is visible, on a frame if buildDynamicPaylineBox is set.
class BoxSparkleModule final : public Component {
public:
    enum class ChosenSparkle : int32_t { BoxSparkleNone, BoxSparkle1, BoxSparkle2, BoxSparkle3 }; // how many
    static void Describe(DescriptionOf<BoxSparkleModule>& type);
    void Enabled() override;
    void Disabled() override;

private:
    void AddRunner(const std::string& picture, LightBlend shader, Color color, Vec2 size, float start) const;
    SceneObject& AddBox(Vec2 size) const;
    void AddFrame(float inset, float thickness, Color color) const;

    ChosenSparkle selectBoxSparkle = ChosenSparkle::BoxSparkle1;
    Vec3 positionOffset;
    float width = 1, height = 1; // the sparks' path, as a share of the box
    std::string sparkleTexture, trailTexture;
    LightBlend selectSparkleShader = LightBlend::Additive, selectTrailShader = LightBlend::Additive;
    Color sparkleColor{1, 1, 1, 1}, trailColor{1, 1, 1, 1};
    float sparkleSize = 1, trailWidth = 1; // a trail of 1 is 70 wide
    int32_t sparkleSeed = 0;

    float paylineBoxWidth = 330, paylineBoxHeight = 330;
    bool buildDynamicPaylineBox = false; // whether there is a frame
    bool buildDynamicBoxMask = false;    // whether lines end at the frame
    Vec2 dynamicBoxMaskSizeAdjustment;   // how much larger than the frame the mask is
    Vec3 paylineBoxPositionOffset{0, 0, -0.02f};
    Color outerColor{1, 1, 1, 1}, innerColor{0.5f, 0.5f, 0.5f, 1};

    Handle<SceneObject> _effect;
};
void Describe(DescriptionOf<BoxSparkleModule::ChosenSparkle>& type);

} // namespace ZodaDerira2
