#include "slots/effects/BoxSparkles.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Image.h"
#include "slots/effects/BoxMask.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT_IGNORING(BoxParticles, EffectsControllerScriptBase,
                      (boxWidth, boxHeight, timeBetweenPoints, emitsForOneRound, start), "Position", "loopTime",
                      "emitTime", "controlPoints")
QZ_ENUMERATION(BoxSparkleModule::ChosenSparkle, BoxSparkleNone, BoxSparkle1, BoxSparkle2, BoxSparkle3)
QZ_COMPONENT_IGNORING(BoxSparkleModule, Component,
                      (selectBoxSparkle, positionOffset, width, height, sparkleTexture, trailTexture,
                       selectSparkleShader, selectTrailShader, sparkleColor, trailColor, sparkleSize, trailWidth,
                       sparkleSeed, paylineBoxWidth, paylineBoxHeight, buildDynamicPaylineBox, paylineBoxPositionOffset,
                       outerColor, innerColor, buildDynamicBoxMask, dynamicBoxMaskSizeAdjustment),
                      "layer")

void BoxParticles::Update() {
    static constexpr Vec2 cCorners[] = {{-0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, -0.5f}, {-0.5f, -0.5f}};
    // All boxes use the same clock, so their sparks are in sync even if the boxes appear at different times.
    const auto now =
        static_cast<float>(std::fmod(GetWorld().GameTime.Elapsed().TotalSeconds() / timeBetweenPoints, 4.0));
    const float progress = std::fmod(now + start, 4.0f); // position along the perimeter, in sides
    const auto corner = static_cast<size_t>(progress) % 4;
    const Vec2 place = Lerp(cCorners[corner], cCorners[(corner + 1) % 4], progress - std::floor(progress));
    Owner().Place.position = _middle + place * Vec2{boxWidth, boxHeight};
    if (emitsForOneRound && Age() > 4 * timeBetweenPoints)
        if (auto* particles = Owner().Get<Particles>()) particles->_emits = false;
    EffectsControllerScriptBase::Update();
}

void BoxSparkleModule::Enabled() {
    const auto effect = New<SceneObject>();
    effect->Name = "BoxSparkle";
    effect->SetParent(&Owner());
    _effect = effect.Get();
    if (buildDynamicPaylineBox) {
        AddFrame(0, 15, outerColor);
        AddFrame(7, 8, innerColor);
        if (buildDynamicBoxMask)
            AddBox(Vec2{paylineBoxWidth, paylineBoxHeight} + dynamicBoxMaskSizeAdjustment).Add<BoxMask>();
    }
    const auto count = static_cast<int32_t>(selectBoxSparkle);
    for (int32_t i = 0; i < count; ++i) {
        const float start = 4 * static_cast<float>(i) / static_cast<float>(count);
        AddRunningParticles(trailTexture, selectTrailShader, trailColor, {trailWidth * 50, trailWidth * 70}, start);
        AddRunningParticles(sparkleTexture, selectSparkleShader, sparkleColor, {sparkleSize, sparkleSize}, start);
    }
}

void BoxSparkleModule::Disabled() {
    if (const auto effect = std::exchange(_effect, {})) GetWorld().Destroy(*effect);
}

SceneObject& BoxSparkleModule::AddBox(Vec2 size) const {
    const auto object = New<SceneObject>();
    object->Place.position = {paylineBoxPositionOffset.x, paylineBoxPositionOffset.y};
    object->Place.depth = paylineBoxPositionOffset.z;
    object->Place.size = size;
    object->SetParent(_effect.Get());
    return *object;
}

void BoxSparkleModule::AddFrame(float inset, float thickness, Color color) const {
    auto& frame = AddBox(Vec2{paylineBoxWidth - 2 * inset, paylineBoxHeight - 2 * inset}).Add<Image>();
    frame._color = {color.r, color.g, color.b, 0};
    frame._edge = color;
    frame._border = thickness;
    frame._takesTaps = false;
}

void BoxSparkleModule::AddRunningParticles(const std::string& picture, LightBlend shader, Color color, Vec2 size,
                                           float start) const {
    const auto object = New<SceneObject>();
    object->Place.position = {positionOffset.x, positionOffset.y};
    object->Place.depth = positionOffset.z;
    object->Place.size = {};
    auto& particles = object->Add<Particles>();
    particles._picture = picture;
    particles._glow = shader == LightBlend::Additive ? 1.0f : 0.0f;
    particles._color = color;
    particles._size = size;
    particles._life = {0.15f, 0.4f};
    particles._fade = 0.9f;
    particles._rate = 35;
    particles._speedX = particles._speedY = {-20, 20};
    particles._turn = {0, 360};
    particles._staysBehind = true;
    particles._seed = static_cast<uint32_t>(sparkleSeed);
    auto& runner = object->Add<BoxParticles>();
    runner.boxWidth = paylineBoxWidth * width;
    runner.boxHeight = paylineBoxHeight * height;
    runner.emitsForOneRound = false;
    runner.LifeTime = 0;
    runner.start = start;
    object->SetParent(_effect.Get());
}

} // namespace ZodaDerira2
