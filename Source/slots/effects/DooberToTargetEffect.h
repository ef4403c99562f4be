#pragma once
// Makes an object, such as a coin, fly to another object when the effect first appears.
//
//     {"type": "DooberToTargetEffect", "isEnabled": true, "doober": "Coin", "target1": "Purse", "startDelay": 0.2,
//      "dooberDuration": 0.6, "modifyScale": true, "ease": "EaseIn", "disableDooberOnEnd": true,
//      "endingEffect": "Bundles/_zidor/_common/zodaderira2/Prefabs/Effects/Sparks"}
//
// During its flight, the object is drawn in front of everything around it. On arrival, it returns to its parent, but
// keeps its position on the screen.
#include "slots/Names.h"

namespace ZodaDerira2 {

class DooberToTargetEffect final : public Component {
public:
    enum class Target : int32_t { Target1, Target2, Target3 };
    enum class DooberEase : int32_t { Linear, Exponential, EaseIn, EaseOut, EaseInOut, EaseInOutSmoother };

    static void Describe(DescriptionOf<DooberToTargetEffect>& type);
    void Enabled() override { _isReady = true; }
    void Update() override;
    void Disabled() override;

private:
    Routine Fly();
    Ref<SceneObject> ShowEffect(const Ref<SceneObject>& effect, const char* name, Vec3 place) const;

    Handle<SceneObject> doober, target1, target2, target3;
    Target target = Target::Target1;
    bool isEnabled = false;
    Ref<SceneObject> startingEffect, attachedEffect, endingEffect; // shown at the start, on the doober, and at the end
    DooberEase ease = DooberEase::Linear;                          // easing of the doober's size
    bool modifyScale = false;                                      // whether the doober takes on its target's scale
    bool disableDooberOnEnd = false;
    float startDelay = 1, dooberDuration = 1;
    float destroyDelay = 1; // lifetime of the starting and the ending effect, in seconds

    bool _isReady = false, _hasArrived = false;
    Handle<SceneObject> _attached, _parent; // _parent is only set while the doober flies
};
void Describe(DescriptionOf<DooberToTargetEffect::Target>& type);
void Describe(DescriptionOf<DooberToTargetEffect::DooberEase>& type);

} // namespace ZodaDerira2
