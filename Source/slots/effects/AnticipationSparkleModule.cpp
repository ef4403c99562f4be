#include "slots/effects/AnticipationSparkleModule.h"

#include "engine/templates/IgnoredKeys.h"

namespace ZodaDerira2 {

QZ_ENUMERATION(ChosenOutcome, AnticipationWin, AnticipationLose)
QZ_COMPONENT_IGNORING(AnticipationSparkleModule, LightFrame,
                      (anticipationOutcome, secondarySparkleTexture, offsetDelay), "layer")

// Adds sparks that run from the middle of the bottom edge to the lower corners, up the sides, and inwards from the
// upper corners.
void AnticipationSparkleModule::AddStreams(float size) {
    static constexpr float cSeconds = 2;
    const float across = 2 * width, up = height * 2 / 3;
    for (const float side : {-1.0f, 1.0f}) {
        const float out = side * across;
        AddSparks({.at = {0, -1},
                   .speedX = {out, out},
                   .life = 0.25f,
                   .rate = width * 3 / 64,
                   .seconds = cSeconds,
                   .size = size});
        AddSparks({.at = {side, -1},
                   .speedY = {up, up},
                   .life = 1.5f,
                   .rate = height / 64,
                   .seconds = cSeconds,
                   .size = size});
        AddSparks({.at = {side, 1},
                   .speedX = {-out, -out},
                   .life = 0.5f,
                   .rate = width * 3 / 64,
                   .seconds = cSeconds,
                   .size = size});
        AddSparks({.at = {side, -1},
                   .speedX = {0, out},
                   .speedY = {-across / 2, across},
                   .life = 0.5f,
                   .rate = 5,
                   .seconds = cSeconds,
                   .size = size,
                   .picture = secondarySparkleTexture});
    }
}

void AnticipationSparkleModule::Build() {
    const float size = sparkleSizeMultiplier * (ShorterSide() + 160) / 160 * 48;
    const float across = 2 * width;
    const auto horizontalBurst = static_cast<int32_t>(width / 64), verticalBurst = static_cast<int32_t>(height / 64);
    AddStreams(size);
    const bool isWon = anticipationOutcome == ChosenOutcome::AnticipationWin;
    for (const float side : {-1.0f, 1.0f}) {
        if (isWon) {
            AddSparks({.at = {0, side},
                       .span = {1, 0},
                       .speedX = {-across, across},
                       .burst = horizontalBurst,
                       .size = size * 1.5f,
                       .picture = secondarySparkleTexture});
            AddSparks({.at = {side, 0},
                       .span = {0, 1},
                       .speedX = {side * across / 4, side * across},
                       .burst = verticalBurst,
                       .size = size * 1.5f});
        } else {
            AddSparks({.at = {0, side}, .span = {1, 0}, .burst = horizontalBurst, .size = size, .gravity = size * 5});
            AddSparks({.at = {side, 0}, .span = {0, 1}, .burst = verticalBurst, .size = size, .gravity = size * 5});
        }
    }
    if (isWon) FlashLines(offsetDelay, 2);
}

} // namespace ZodaDerira2
