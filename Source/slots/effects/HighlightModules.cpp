#include "slots/effects/HighlightModules.h"

#include "engine/templates/IgnoredKeys.h"
#include "engine/ui/DescribeComponent.h"

#include <cmath>

namespace ZodaDerira2 {

QZ_COMPONENT(AHighlightModule, LightFrame, activationDelay)
void SquareHighlightSparkleModule::Describe(DescriptionOf<SquareHighlightSparkleModule>& type) {
    type.Base<AHighlightModule>();
    type.Constructor<>();
    type.Mark(IgnoredKeys{{"layer"}});
}
QZ_ENUMERATION(ChosenGridType, Burst, Highlight)
QZ_COMPONENT_IGNORING(GridHighlightModule, AHighlightModule,
                      (selectGridType, flashSprite, flashColor, selectSparkleSortingLayer, selectFlashSortingLayer,
                       sparkleOrderInLayer, flashOrderInLayer),
                      "frameTemplate", "sparkleMaterial", "flashMaterial")

Routine AHighlightModule::AddLightsAfterDelay() {
    if (activationDelay > 0) co_await TimeSpan::FromSeconds(activationDelay);
    AddLights();
}

std::vector<Particles*> AHighlightModule::AddSparksOnSides(float speed, float rate, float out) {
    const float size = sparkleSizeMultiplier * (ShorterSide() + 160) / 160 * 32, fast = size * speed;
    const float aside = 0.65f * fast, back = 0.15f * fast;
    const Vec2 both{-aside, aside}, up{-back, fast}, down{-fast, back};
    const float acrossRate = rate * width / 4, uprightRate = rate * height / 4;
    const Sparks sides[] = {
        {.at = Vec2{0, 1} * out, .span = {1, 0}, .speedX = both, .speedY = up, .rate = acrossRate, .size = size},
        {.at = Vec2{0, -1} * out, .span = {1, 0}, .speedX = both, .speedY = down, .rate = acrossRate, .size = size},
        {.at = Vec2{-1, 0} * out, .span = {0, 1}, .speedX = down, .speedY = both, .rate = uprightRate, .size = size},
        {.at = Vec2{1, 0} * out, .span = {0, 1}, .speedX = up, .speedY = both, .rate = uprightRate, .size = size}};
    std::vector<Particles*> added;
    for (const Sparks& side : sides) added.push_back(&AddSparks(side));
    return added;
}

void SquareHighlightSparkleModule::AddLights() {
    AddSparksOnSides(4, 1, 1);
    FlashLines(0, 1);
}

void GridHighlightModule::AddLights() {
    const bool isBurst = selectGridType == ChosenGridType::Burst;
    auto& flash = AddPart({}, Vec2{width, height} * 1.05f).Add<Image>();
    flash._picture = flashSprite;
    flash._radius = flash._softness = flashSprite.empty() ? 24.0f : 0.0f;
    flash._takesTaps = false;
    flash._order = OrderIn(selectFlashSortingLayer, flashOrderInLayer);
    for (Particles* sparks : AddSparksOnSides(isBurst ? 10 : 4, isBurst ? 1 : 0.25f, 0.95f)) {
        sparks->_isLooping = !isBurst;
        sparks->_order = OrderIn(selectSparkleSortingLayer, sparkleOrderInLayer);
    }
    StartRoutine(Flash(&flash));
}

Routine GridHighlightModule::Flash(Handle<Image> flash) const {
    const bool isBurst = selectGridType == ChosenGridType::Burst;
    const float seconds = isBurst ? 0.8f : 0.75f, rise = isBurst ? 0.1f : 0.5f; // `rise` is a share of `seconds`
    for (float passed = 0; flash && (!isBurst || passed < seconds); passed += GetWorld().FrameSeconds()) {
        const float t = std::fmod(passed, seconds) / seconds;
        flash->_color = flashColor;
        flash->_color.a *= t < rise ? t / rise : (1 - t) / (1 - rise);
        co_await NextFrame();
    }
    if (flash) flash->Owner().SetActive(false);
}

} // namespace ZodaDerira2
