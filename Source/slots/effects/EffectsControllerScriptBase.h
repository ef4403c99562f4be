#pragma once
// Components that destroy or hide their object after some time. Components that also move it derive from
// EffectsControllerScriptBase.
//
//     {"type": "BoxParticlesScript", "LifeTime": 3}          // only destroys its object after 3 seconds; 0: never
//     {"type": "ObjectDestroyTimer", "LifeTime": 3}          // also as soon as it is no longer active
//     {"type": "ObjectDisableTimer", "LifeTime": 3}          // deactivates its object 3 seconds after each appearance
//     {"type": "UnpausableEffect"}                           // lets the first two continue while the game is paused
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

// Applies to all components on its object that derive from EffectsControllerScriptBase, and to its Particles.
class UnpausableEffect final : public Component {
public:
    static void Describe(DescriptionOf<UnpausableEffect>& type);
    void Created() override;
};

} // namespace ZodaDerira2
