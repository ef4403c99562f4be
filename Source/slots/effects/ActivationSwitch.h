#pragma once
// Components that show other objects when their own object appears.
//
//     {"type": "ActivationSwitch", "switchActivityOnThese": ["Star0", "Star1", "Star2"], "maxDelayBetweenSwitch": 0.3}
//                                                        shows them one after the other, or hides them if
//                                                        "activate" is false and "deactivate" is true
//     {"type": "EffectAdd", "goToAdd": "Effects/Rays"}   adds a copy of a template; does nothing while the reels turn,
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
    bool activate = true, deactivate = false; // exactly one must be true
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
