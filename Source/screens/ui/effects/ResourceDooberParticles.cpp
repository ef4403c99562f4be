#include "screens/ui/effects/ResourceDooberParticles.h"

#include "engine/ui/DescribeComponent.h"
#include "game/loot/GeneratedLoot.h"
#include "game/resources/ProtoResource.h"

namespace Brackwen::Client {

QZ_COMPONENT(ResourceDooberParticles, Component, emissionRatePerQuantityCurve, dooberEmitter)

void ResourceDooberParticles::EmitLootParticles(const GeneratedLoot& loot) {
    const auto resource = loot.ProtoAs<ProtoResource>();
    if (!dooberEmitter || !resource) return;
    const float amount = loot.HasAmount() ? static_cast<float>(loot.WholeAmount()) : 1;
    dooberEmitter->_picture = resource->Icon;
    dooberEmitter->_rate = emissionRatePerQuantityCurve.At(amount);
    for (IParticles* particles : dooberEmitter->Owner().GetAllBelow<IParticles>()) particles->Play();
}

} // namespace Brackwen::Client
