#pragma once
// Emits icons of a resource that the player has won. The higher the amount, the more icons are emitted.
//
//     {"type": "ResourceDooberParticles", "dooberEmitter": "Icons:Particles", "emissionRatePerQuantityCurve": [[0, 4], [100, 40]]}
//
//     doobers.EmitLootParticles(loot);
#include "engine/math/Curve.h"
#include "engine/ui/Particles.h"
#include "screens/EngineNames.h"

namespace Brackwen::Sim {
struct GeneratedLoot;
}

namespace Brackwen::Client {

class ResourceDooberParticles final : public Component {
public:
    static void Describe(DescriptionOf<ResourceDooberParticles>& type);

    Curve emissionRatePerQuantityCurve{{0, 10}, {100, 10}}; // particles per second, by the amount won
    Handle<Particles> dooberEmitter;

    void EmitLootParticles(const GeneratedLoot& loot);
};

} // namespace Brackwen::Client
