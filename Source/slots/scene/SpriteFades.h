#pragma once
// Fades a graphic in a few visible steps for a flickering look. For smooth fades, use Fade() or FadeOwn()
// (SceneObjects.h).
//
//     co_await FadeInSteps(*lamp, 0, 0.5f);                                // to an alpha of 0 (of 255) in five steps
//     co_await FadeInSteps(*lamp, 255, 0.5f, 10, Steps::OfRealTime);       // if paused, each step takes one frame
//
// No program uses this header yet.
#include "engine/ui/Canvas.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

enum class Steps : uint8_t { OfGameTime, OfRealTime };

Routine FadeInSteps(Graphic& sprite, int32_t targetAlpha, float seconds, int32_t steps = 5,
                    Steps time = Steps::OfGameTime);

} // namespace ZodaDerira2
