#include "slots/effects/LightFrame.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(LightBlend, Additive, Alpha)
QZ_COMPONENT(LightFrame, Component, positionOffset, width, height, sparkleTexture, selectSparkleShader, sparkleColor,
             sparkleSizeMultiplier, highlightTexture, selectHighlightShader, highlightColor,
             highlightThicknessMultiplier)

static Ref<SceneObject> CreateChild(SceneObject& parent, const std::string& name) {
    const Ref<SceneObject> made = New<SceneObject>();
    made->Name = name;
    made->SetParent(&parent);
    return made;
}

void LightFrame::Enabled() {
    const Ref<SceneObject> light = CreateChild(Owner(), "Light");
    light->Layer = Owner().Layer;
    SetLocalPosition(*light, positionOffset);
    _light = light.Get();
    Build();
}

void LightFrame::Disabled() {
    if (const auto light = std::exchange(_light, {})) GetWorld().Destroy(*light);
}

SceneObject& LightFrame::AddPart(Vec2 at, Vec2 size) {
    const Ref<SceneObject> made = CreateChild(*_light, "Side");
    made->Layer = _light->Layer;
    made->Place.position = at * Vec2{width, height} * 0.5f;
    made->Place.size = size;
    return *made;
}

Particles& LightFrame::AddSparks(const Sparks& sparks) {
    const Ref<Particles> particles = New<Particles>();
    particles->_picture = sparks.picture.empty() ? sparkleTexture : sparks.picture;
    particles->_glow = selectSparkleShader == LightBlend::Additive ? 1 : 0;
    particles->_color = sparkleColor;
    particles->_rate = sparks.rate;
    particles->_isLooping = sparks.seconds == 0 && sparks.burst == 0;
    if (sparks.seconds > 0) particles->_seconds = sparks.seconds;
    if (sparks.burst > 0) particles->_bursts = {{0, static_cast<float>(sparks.burst)}};
    particles->_life = {sparks.life * 0.7f, sparks.life};
    particles->_size = {sparks.size * 0.5f, sparks.size};
    particles->_turn = {0, 90};
    particles->_spin = {-90, 90};
    particles->_fade = 0.6f;
    particles->_speedX = sparks.speedX;
    particles->_speedY = sparks.speedY;
    particles->_gravity = sparks.gravity;
    AddPart(sparks.at, sparks.span * Vec2{width, height}).Add(particles);
    return *particles;
}

void LightFrame::FlashLines(float delay, int32_t times) {
    static constexpr float cSecondLineDelay = 0.1f, cThickness = 6;
    static constexpr Vec2 cSides[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};
    for (const Vec2 side : cSides)
        for (const float later : {0.0f, cSecondLineDelay}) {
            SceneObject& line = AddPart(side, side.x == 0 ? Vec2{width + cThickness, cThickness}
                                                          : Vec2{cThickness, height + cThickness});
            auto& image = line.Add<Image>();
            image._picture = highlightTexture;
            image._glow = selectHighlightShader == LightBlend::Additive ? 1 : 0;
            image._color = highlightColor;
            image._softness = cThickness;
            image._takesTaps = false;
            StartRoutine(Flash(&line, side, delay + later, times));
        }
}

// In each flash, the line slides outwards, thickens and fades.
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
