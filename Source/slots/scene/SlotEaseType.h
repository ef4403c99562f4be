#pragma once
// The easing curves of slot machines, with the names and numbers that configurations, scripts and templates use.
//
//     float shown = Evaluate(SlotEaseType::BounceOut, passed / seconds);
//     SlotEaseType ease = EaseCalled("SineIn");                        // Linear, or another default, if it is unknown
#include "slots/Names.h"

namespace ZodaDerira2 {

// clang-format off
enum class SlotEaseType : int32_t {
    Linear, SineIn, SineOut, SineInOut, QuadIn, QuadOut, QuadInOut, CubicIn, CubicOut, CubicInOut, QuartIn, QuartOut,
    QuartInOut, QuintIn, QuintOut, QuintInOut, ExpoIn, ExpoOut, ExpoInOut, CircIn, CircOut, CircInOut, ElasticIn,
    ElasticOut, ElasticInOut, Punch, BackIn, BackOut, BackInOut, BackInOutSmallBounce, BounceIn, BounceOut, BounceInOut,
    AnimationCurve // the tween has a curve of its own
};
// clang-format on
void Describe(DescriptionOf<SlotEaseType>& type);

float Evaluate(SlotEaseType ease, float t);
std::optional<SlotEaseType> TryEaseCalled(std::string_view name); // also accepts its number
SlotEaseType EaseCalled(std::string_view name, SlotEaseType byDefault = SlotEaseType::Linear);

} // namespace ZodaDerira2
