#pragma once
// The base class of components that frame a rectangle with light while they are active. Sparks fly off the sides and
// corners, and lines along the sides flash outwards. Templates set the size of the rectangle and the look of the light.
//
//     class GoldenFrame final : public LightFrame {
//         void Build() override {
//             AddSparks({.at = {0, 1}, .span = {1, 0}, .speedY = {100, 300}, .rate = 20, .size = 40});     the top side
//             FlashLines(0.5f, 2);                                                    twice, after half a second
//         }
//     };
#include "engine/ui/Particles.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class LightBlend : int32_t { Additive, Alpha }; // added to what is below, or drawn over it
void Describe(DescriptionOf<LightBlend>& type);

class LightFrame : public Component {
public:
    static void Describe(DescriptionOf<LightFrame>& type);
    void Enabled() override;
    void Disabled() override;

protected:
    struct Sparks {
        Vec2 at;             // centre of the area where sparks start, from -1 to 1: {0, 1} is on the top side
        Vec2 span;           // size of this area, as a share of the frame's width and height
        Vec2 speedX, speedY; // minimum and maximum, in units per second
        float life = 1;      // seconds
        float rate = 0;      // sparks per second
        float seconds = 0;   // duration of the emission; 0: until the frame is deactivated
        int32_t burst = 0;   // number of sparks that start immediately
        float size = 20, gravity = 0;
        std::string picture = {}; // if empty, sparkleTexture is used
    };

    virtual void Build() = 0;
    Particles& AddSparks(const Sparks& sparks);
    SceneObject& AddPart(Vec2 at, Vec2 size);    // for `at` see Sparks
    void FlashLines(float delay, int32_t times); // flashes two lines on each side, the second slightly later
    float ShorterSide() const { return std::min(width, height); }

    Vec3 positionOffset;
    float width = 320, height = 960;
    std::string sparkleTexture = "effects/glint"; // a picture; if empty, a soft disc
    LightBlend selectSparkleShader = LightBlend::Additive;
    Color sparkleColor;
    float sparkleSizeMultiplier = 1;
    std::string highlightTexture;
    LightBlend selectHighlightShader = LightBlend::Additive;
    Color highlightColor{1, 1, 1, 0.5f};
    float highlightThicknessMultiplier = 1;

private:
    Routine Flash(Handle<SceneObject> line, Vec2 outwards, float delay, int32_t times) const;

    Handle<SceneObject> _light;
};

} // namespace ZodaDerira2
