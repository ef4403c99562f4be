#pragma once
// The base class of components that frame a rectangle with light while they are active: sparks that fly off its sides
// and corners, and lines on its sides that flash outwards. Templates say how large it is and what the light looks like.
//
//     class GoldenFrame final : public LightFrame {
//         void Build() override {
//             AddSparks({.at = {0, 1}, .span = {1, 0}, .speedY = {100, 300}, .rate = 20, .size = 40});     the top side
//             FlashLines(0.5f, 2);                                                    after half a second, twice
//         }
//     };
#include "engine/ui/Particles.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class LightBlend : int32_t { Additive, Alpha }; // added to what is below, or over it
void Describe(DescriptionOf<LightBlend>& type);

class LightFrame : public Component {
public:
    static void Describe(DescriptionOf<LightFrame>& type);
    void Enabled() override;
    void Disabled() override;

protected:
    struct Sparks {
        Vec2 at;             // the centre of the area in which they start, from -1 to 1: {0, 1} is on the top side
        Vec2 span;           // the size of that area, as a share of the width and height
        Vec2 speedX, speedY; // units a second, from and to
        float life = 1;      // seconds
        float rate = 0;      // a second, for `seconds`
        float seconds = 0;   // 0: until the frame disappears
        int32_t burst = 0;   // sparks that all start at the beginning
        float size = 20, gravity = 0;
        std::string picture = {}; // empty: the usual one
    };

    virtual void Build() = 0;
    Particles& AddSparks(const Sparks& sparks);
    SceneObject& Add(Vec2 at, Vec2 size);        // adds a part; for `at` see Sparks
    void FlashLines(float delay, int32_t times); // two on each side, the second a little later
    float ShorterSide() const { return std::min(width, height); }

    Vec3 positionOffset;
    float width = 320, height = 960;
    std::string sparkleTexture = "effects/glint"; // pictures; empty: a plain one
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
