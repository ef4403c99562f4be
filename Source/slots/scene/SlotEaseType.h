#pragma once
// The easing curves of slot machines, with the names and numbers that configurations, scripts and templates use.
//
//     float shown = Evaluate(SlotEaseType::BounceOut, passed / seconds);
//     SlotEaseType ease = ParseEase("SineIn");                        // Linear by default if the name is unknown
#include "slots/Names.h"

namespace ZodaDerira2 {

// clang-format off
enum class SlotEaseType : int32_t {
    Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn, QuartOut,
    QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut, ElasticIn,
    ElasticOut, ElasticInOut, Punch, BackIn, BackOut, BackInOut, BackInOutSmallBounce, BounceIn, BounceOut, BounceInOut,
    AnimationCurve // the tween has its own curve
};
// clang-format on
void Describe(DescriptionOf<SlotEaseType>& type);

float Evaluate(SlotEaseType ease, float t);
std::optional<SlotEaseType> TryParseEase(std::string_view name); // also accepts a number
SlotEaseType ParseEase(std::string_view name, SlotEaseType byDefault = SlotEaseType::Linear);

} // namespace ZodaDerira2
