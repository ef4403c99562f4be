#pragma once
// Components that remove or hide the objects of effects after some time, and the base class of those that also move
// them.
//
//     {"type": "BoxParticlesScript", "LifeTime": 3}          // only destroys its object after 3 seconds; 0: never
//     {"type": "ObjectDestroyTimer", "LifeTime": 3}          // also as soon as it is no longer active
//     {"type": "ObjectDisableTimer", "LifeTime": 3}          // switches it off, each time it appears
//     {"type": "UnpausableEffect"}                           // next to these: they continue while the game is paused
#include "slots/Names.h"

namespace ZodaDerira2 {

class EffectsControllerScriptBase : public Component {
public:
    static void Describe(DescriptionOf<EffectsControllerScriptBase>& type);
    void Update() override;

    float LifeTime = 15;

protected:
    float Age() const noexcept { return _age; } // seconds since it started

private:
    float _age = 0;
};

class BoxParticlesScript final : public EffectsControllerScriptBase {
public:
    static void Describe(DescriptionOf<BoxParticlesScript>& type);
};

class ObjectDestroyTimer final : public EffectsControllerScriptBase {
public:
    static void Describe(DescriptionOf<ObjectDestroyTimer>& type);
    void Disabled() override;
};

class ObjectDisableTimer final : public Component {
public:
    static void Describe(DescriptionOf<ObjectDisableTimer>& type);
    void Enabled() override { StartRoutine(Run()); }

private:
    Routine Run();
    float LifeTime = 15;
};

// Also of the Particles on its object.
class UnpausableEffect final : public Component {
public:
    static void Describe(DescriptionOf<UnpausableEffect>& type);
    void Created() override;
};

} // namespace ZodaDerira2
