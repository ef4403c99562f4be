#pragma once
// Fades one graphic in a few steps, for a flickering look. Fade and FadeOwn (SceneObjects.h) do it smoothly.
//
//     co_await FadeInSteps(*lamp, 0, 0.5f);                                // to 0 of 255, in five steps
//     co_await FadeInSteps(*lamp, 255, 0.5f, 10, Steps::OfRealTime);       // even while the game is paused
//
// No program uses this header yet.
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class Steps : uint8_t { OfGameTime, OfRealTime };

Routine FadeInSteps(Graphic& sprite, int32_t targetAlpha, float seconds, int32_t steps = 5,
                    Steps time = Steps::OfGameTime);

} // namespace ZodaDerira2
