#pragma once
// The base of what moves an effect: it takes its object away after some time.
//
//     {"type": "BoxParticlesScript", "LifeTime": 3}          // nothing but that; 0: it stays
#include "slots/Names.h"

namespace ZodaDerira2 {

class EffectsControllerScriptBase : public Component {
public:
    static void Describe(DescriptionOf<EffectsControllerScriptBase>& type);
    void Start() override;
    void Update() override;

protected:
    float Age() const; // seconds since it started

private:
    float LifeTime = 15;
    TimeSpan _start;
};

class BoxParticlesScript final : public EffectsControllerScriptBase {
public:
    static void Describe(DescriptionOf<BoxParticlesScript>& type);
};

} // namespace ZodaDerira2
