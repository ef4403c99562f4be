#include "slots/effects/EffectsControllerScriptBase.h"

#include "engine/ui/DescribeComponent.h"

namespace ZodaDerira2 {

QZ_COMPONENT(EffectsControllerScriptBase, Component, LifeTime)
QZ_COMPONENT(BoxParticlesScript, EffectsControllerScriptBase)

void EffectsControllerScriptBase::Start() { _start = GetWorld().GameTime.Elapsed(); }

float EffectsControllerScriptBase::Age() const {
    return static_cast<float>((GetWorld().GameTime.Elapsed() - _start).TotalSeconds());
}

void EffectsControllerScriptBase::Update() {
    if (LifeTime > 0 && Age() > LifeTime) GetWorld().Destroy(Owner());
}

} // namespace ZodaDerira2
