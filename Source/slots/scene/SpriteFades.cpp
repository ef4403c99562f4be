#include "slots/scene/SpriteFades.h"

namespace ZodaDerira2 {

static constexpr int32_t cOpaque = 255;

static Routine WaitForStep(World& world, float seconds, Steps time) {
    const float scale = world.GameTime.TimeScale;
    if (time == Steps::OfRealTime) {
        float left = seconds * scale;
        do {
            co_await NextFrame();
            left -= world.RealFrameSeconds();
        } while (left > cTimeTolerance);
    } else if (scale > 0) {
        co_await TimeSpan::FromSeconds(seconds * scale); // takes `seconds` of real time regardless of the game's speed
    }
}

Routine FadeInSteps(Graphic& sprite, int32_t targetAlpha, float seconds, int32_t steps, Steps time) {
    const Handle<Graphic> target = &sprite;
    World& world = sprite.GetWorld();
    const auto first = static_cast<int32_t>(sprite._color.a * cOpaque);
    const int32_t count = std::clamp(steps, 1, cOpaque), step = cOpaque / count;
    const int32_t direction = first < targetAlpha ? 1 : -1;
    co_await NextFrame();
    if (seconds > 0 && first != targetAlpha)
        for (int32_t alpha = first; target && (targetAlpha - alpha) * direction >= 0; alpha += step * direction) {
            target->_color.a = static_cast<float>(alpha) / cOpaque;
            co_await WaitForStep(world, seconds / static_cast<float>(count), time);
        }
    if (target) target->_color.a = static_cast<float>(targetAlpha) / cOpaque;
}

} // namespace ZodaDerira2
