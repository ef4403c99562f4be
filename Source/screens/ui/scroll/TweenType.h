#pragma once
// The easing curves, with the names that lists and their content use.
//
//     float at = TweenBetween(TweenType::easeOutQuad, 0, 100, 0.5f);      // 75
#include "content/Names.h"
#include "runtime/types/Describe.h"

namespace Brackwen::Client {

enum class TweenType : int32_t {
    immediate,
    linear,
    spring,
    easeInQuad,
    easeOutQuad,
    easeInOutQuad,
    easeInCubic,
    easeOutCubic,
    easeInOutCubic,
    easeInQuart,
    easeOutQuart,
    easeInOutQuart,
    easeInQuint,
    easeOutQuint,
    easeInOutQuint,
    easeInSine,
    easeOutSine,
    easeInOutSine,
    easeInExpo,
    easeOutExpo,
    easeInOutExpo,
    easeInCirc,
    easeOutCirc,
    easeInOutCirc,
    easeInBounce,
    easeOutBounce,
    easeInOutBounce,
    easeInBack,
    easeOutBack,
    easeInOutBack,
    easeInElastic,
    easeOutElastic,
    easeInOutElastic,
};
void Describe(DescriptionOf<TweenType>& type);

float TweenBetween(TweenType type, float start, float end, float t);

} // namespace Brackwen::Client
