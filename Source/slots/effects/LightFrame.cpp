#include "slots/effects/LightFrame.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(LightBlend, Additive, Alpha)
QZ_COMPONENT(LightFrame, Component, positionOffset, width, height, sparkleTexture, selectSparkleShader, sparkleColor,
             sparkleSizeMultiplier, highlightTexture, selectHighlightShader, highlightColor,
             highlightThicknessMultiplier)

static Ref<SceneObject> MakeBelow(SceneObject& parent, const std::string& name) {
    const Ref<SceneObject> made = New<SceneObject>();
    made->Name = name;
    made->SetParent(&parent);
    return made;
}

void LightFrame::Enabled() {
    const Ref<SceneObject> light = MakeBelow(Owner(), "Light");
    light->Layer = Owner().Layer;
    SetLocalPosition(*light, positionOffset);
    _light = light.Get();
    Build();
}

void LightFrame::Disabled() {
    if (const auto light = std::exchange(_light, {})) GetWorld().Destroy(*light);
}

SceneObject& LightFrame::Add(Vec2 at, Vec2 size) {
    const Ref<SceneObject> made = MakeBelow(*_light, "Side");
    made->Layer = _light->Layer;
    made->Place.position = at * Vec2{width, height} * 0.5f;
    made->Place.size = size;
    return *made;
}

Particles& LightFrame::AddSparks(const Sparks& sparks) {
    const Ref<Particles> flying = New<Particles>();
    flying->_picture = sparks.picture.empty() ? sparkleTexture : sparks.picture;
    flying->_glow = selectSparkleShader == LightBlend::Additive ? 1 : 0;
    flying->_color = sparkleColor;
    flying->_rate = sparks.rate;
    flying->_isLooping = sparks.seconds == 0 && sparks.burst == 0;
    if (sparks.seconds > 0) flying->_seconds = sparks.seconds;
    if (sparks.burst > 0) flying->_bursts = {{0, static_cast<float>(sparks.burst)}};
    flying->_life = {sparks.life * 0.7f, sparks.life};
    flying->_size = {sparks.size * 0.5f, sparks.size};
    flying->_turn = {0, 90};
    flying->_spin = {-90, 90};
    flying->_fade = 0.6f;
    flying->_speedX = sparks.speedX;
    flying->_speedY = sparks.speedY;
    flying->_gravity = sparks.gravity;
    Add(sparks.at, sparks.span * Vec2{width, height}).Add(flying);
    return *flying;
}

void LightFrame::FlashLines(float delay, int32_t times) {
    static constexpr float cSecondLineDelay = 0.1f, cThickness = 6;
    static constexpr Vec2 cSides[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    for (const Vec2 side : cSides)
        for (const float later : {0.0f, cSecondLineDelay}) {
            SceneObject& line =
                Add(side, side.x == 0 ? Vec2{width + cThickness, cThickness} : Vec2{cThickness, height + cThickness});
            auto& image = line.Add<Image>();
            image._picture = highlightTexture;
            image._glow = selectHighlightShader == LightBlend::Additive ? 1 : 0;
            image._color = highlightColor;
            image._softness = cThickness;
            image._takesTaps = false;
            StartRoutine(Flash(&line, side, delay + later, times));
        }
}

// Each time, the line slides outwards, thickens and fades.
Routine LightFrame::Flash(Handle<SceneObject> line, Vec2 outwards, float delay, int32_t times) const {
    static constexpr float cSeconds = 0.15f;
    const float thickness = ShorterSide() / 128 * highlightThicknessMultiplier * 1.5f;
    const Vec2 from = line->Place.position, to = from + outwards * (2 * thickness);
    const Vec2 thick = outwards.x == 0 ? Vec2{1, thickness} : Vec2{thickness, 1};
    SetOwnAlpha(*line, 0);
    co_await TimeSpan::FromSeconds(delay);
    for (; times > 0; --times)
        for (float time = 0; time < cSeconds; time += GetWorld().FrameSeconds()) {
            const float t = time / cSeconds;
            line->Place.position = Lerp(from, to, t);
            line->Place.scale = Lerp(Vec2{1, 1}, thick, t);
            SetOwnAlpha(*line, highlightColor.a * (1 - t));
            co_await NextFrame();
        }
    SetOwnAlpha(*line, 0);
}

} // namespace ZodaDerira2
