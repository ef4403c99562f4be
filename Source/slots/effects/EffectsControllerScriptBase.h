#pragma once
// What takes the objects of effects away after some time, and the base of what moves them meanwhile.
//
//     {"type": "BoxParticlesScript", "LifeTime": 3}          // nothing but that; 0: it stays
//     {"type": "ObjectDestroyTimer", "LifeTime": 3}          // also as soon as it is no longer active
//     {"type": "ObjectDisableTimer", "LifeTime": 3}          // switches it off, each time it appears
//     {"type": "UnpausableEffect"}                           // beside them: its time goes on when the game's stands still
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
