#pragma once
// Components that make other objects appear together with their own.
//
//     {"type": "ActivationSwitch", "switchActivityOnThese": ["Star0", "Star1", "Star2"], "maxDelayBetweenSwitch": 0.3}
//                                                        one after the other; with "activate": false, "deactivate": true
//                                                        they disappear
//     {"type": "EffectAdd", "goToAdd": "Effects/Rays"}   a copy of a template; not while reels turn, which it may disturb,
//                                                        unless "shouldShowDuringLock" is set
#include "slots/Names.h"

namespace ZodaDerira2 {

class ActivationSwitch final : public Component {
public:
    static void Describe(DescriptionOf<ActivationSwitch>& type);
    void Enabled() override { StartRoutine(activateEngaged()); }

private:
    Routine activateEngaged();

    std::vector<Handle<SceneObject>> switchActivityOnThese;
    float minStartDelay = 0, maxStartDelay = 0, minDelayBetweenSwitch = 0, maxDelayBetweenSwitch = 0; // seconds
    bool activate = true, deactivate = false;                                                         // one of them
};

class EffectAdd final : public Component {
public:
    static void Describe(DescriptionOf<EffectAdd>& type);
    void Enabled() override;
    void Disabled() override;

private:
    Ref<SceneObject> goToAdd;
    bool shouldShowDuringLock = false;
    bool destoryOnDeactiveate = true; // if false, the copy is kept and shown again next time
    Handle<SceneObject> _added;
};

} // namespace ZodaDerira2
