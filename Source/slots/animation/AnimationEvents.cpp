#include "slots/animation/AnimationEvents.h"

namespace ZodaDerira2 {

void AnimationEvents::Describe(DescriptionOf<AnimationEvents>& type) {
    type.Base<Component>();
    type.Constructor<>();
    type.Method("DispatchStringEvent", &AnimationEvents::DispatchStringEvent, {"text"});
    type.Method("DispatchAnimatorStringEvent", &AnimationEvents::DispatchAnimatorStringEvent, {"text"});
}

} // namespace ZodaDerira2
