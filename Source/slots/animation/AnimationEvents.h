#pragma once
// Beside an Animator: what its clips say reaches whoever listens.
//
//     "calls": [[0.5, "DispatchStringEvent", ["Lamp1_Shine"]], [1.2, "DispatchStringEvent", ["Open_AnimationCompleted"]]]
//
//     events.StringEventListener.Add({this, &Door::OnText});
#include "engine/animation/Animator.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class AnimationEvents final : public Component {
public:
    static void Describe(DescriptionOf<AnimationEvents>& type);

    WeakEvent<std::string> StringEventListener;
    WeakEvent<Ref<Animator>, std::string> AnimatorStringEventListener; // with that of this object

private:
    void DispatchStringEvent(const std::string& text) { StringEventListener.Invoke(text); }
    void DispatchAnimatorStringEvent(const std::string& text) {
        AnimatorStringEventListener.Invoke(RefTo(Owner().Get<Animator>()), text);
    }
};

} // namespace ZodaDerira2
