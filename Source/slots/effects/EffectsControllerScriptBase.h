#pragma once
// Components that destroy or hide their object after a delay. Effects with a limited lifetime derive from
// EffectsControllerScriptBase.
//
//     {"type": "BoxParticlesScript", "LifeTime": 3}          // destroys its object after 3 seconds; 0: never
//     {"type": "ObjectDestroyTimer", "LifeTime": 3}          // also destroys its object as soon as it is deactivated
//     {"type": "ObjectDisableTimer", "LifeTime": 3}          // deactivates its object 3 seconds after each activation
//     {"type": "UnpausableEffect"}                           // keeps the first two running while the game is paused
#include "slots/Names.h"

namespace ZodaDerira2 {

class EffectsControllerScriptBase : public Component {
public:
    static void Describe(DescriptionOf<EffectsControllerScriptBase>& type);
    void Update() override;

    float LifeTime = 15;

protected:
    float Age() const noexcept { return _age; } // seconds since the component started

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

// Keeps the Particles and all EffectsControllerScriptBase components on its object running while the game is paused.
class UnpausableEffect final : public Component {
public:
    static void Describe(DescriptionOf<UnpausableEffect>& type);
    void Created() override;
};

} // namespace ZodaDerira2
