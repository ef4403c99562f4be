#include "slots/effects/EffectsControllerScriptBase.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Particles.h"

namespace ZodaDerira2 {

QZ_COMPONENT(EffectsControllerScriptBase, Component, LifeTime)
QZ_COMPONENT(BoxParticlesScript, EffectsControllerScriptBase)
QZ_COMPONENT(ObjectDestroyTimer, EffectsControllerScriptBase)
QZ_COMPONENT(ObjectDisableTimer, Component, LifeTime)
QZ_COMPONENT(UnpausableEffect, Component)

void EffectsControllerScriptBase::Update() {
    _age += Owner().Get<UnpausableEffect>() ? GetWorld().RealFrameSeconds() : GetWorld().FrameSeconds();
    if (LifeTime > 0 && _age > LifeTime) GetWorld().Destroy(Owner());
}

void ObjectDestroyTimer::Disabled() { GetWorld().Destroy(Owner()); }

Routine ObjectDisableTimer::Run() {
    co_await TimeSpan::FromSeconds(LifeTime);
    Owner().SetActive(false);
}

void UnpausableEffect::Created() {
    if (auto* particles = Owner().Get<Particles>()) particles->_isUnscaled = true;
}

} // namespace ZodaDerira2
