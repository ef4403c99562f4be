#pragma once
// Easing curves for effects in templates and for scripted movements, such as SineEaseIn and BounceEaseOut. Curves that
// overshoot go further than their counterparts in SlotEaseType.
//
//     float shown = Evaluate(EaseType::BackEaseOut, passed / seconds);
#include "slots/Names.h"

namespace ZodaDerira2 {

// clang-format off
enum class EaseType : int32_t {
    Linear, SineEaseIn, SineEaseOut, SineEaseInOut, QuadraticEaseIn, QuadraticEaseOut, QuadraticEaseInOut, CubicEaseIn,
    CubicEaseOut, CubicEaseInOut, QuarticEaseIn, QuarticEaseOut, QuarticEaseInOut, QuinticEaseIn, QuinticEaseOut,
    QuinticEaseInOut, ExponentialEaseIn, ExponentialEaseOut, ExponentialEaseInOut, CircularEaseIn, CircularEaseOut,
    CircularEaseInOut, BackEaseIn, BackEaseOut, BackEaseInOut, ElasticEaseIn, ElasticEaseOut, ElasticEaseInOut,
    BounceEaseOut
};
// clang-format on
void Describe(DescriptionOf<EaseType>& type);

float Evaluate(EaseType ease, float t);                             // unknown values are linear
inline float Evaluate(EaseType ease, float passed, float seconds) { // returns 1 for a duration of 0
    return seconds > 0 ? Evaluate(ease, passed / seconds) : 1;
}

} // namespace ZodaDerira2
