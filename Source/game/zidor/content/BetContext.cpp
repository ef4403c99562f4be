#include "game/zidor/content/BetContext.h"

#include "game/MetaSimulation.h"
#include "game/zidor/content/ProtoZidorBetLevel.h"
#include "game/zidor/round/ZidorSim.h"

namespace Brackwen::Sim::Generated {

void IBetContext::Describe(DescriptionOf<IBetContext>& type) {
    type.Implements<ILootTableContext>().Property("BetLevel", &IBetContext::BetLevel);
}
void IZidorSimBetContext::Describe(DescriptionOf<IZidorSimBetContext>& type) {
    type.Implements<IBetContext>().Implements<ISimContext<ZidorSim>>();
}

} // namespace Brackwen::Sim::Generated

namespace Brackwen::Sim::Proto {

BetContext::BetContext(Ref<IRandomNumberGenerator> random, Ref<ProtoZidorBetLevel> betLevel, const Ref<ZidorSim>& sim)
    : _random(std::move(random)), _betLevel(std::move(betLevel)), _sim(sim) {}
BetContext::~BetContext() = default;

Ref<ProtoZidorBetLevel> BetContext::BetLevel() const { return _betLevel; }
Ref<ZidorSim> BetContext::Sim() const { return _sim.Lock(); }

void BetContext::Describe(DescriptionOf<BetContext>& type) { type.Implements<IZidorSimBetContext>(); }
void PowerupContext::Describe(DescriptionOf<PowerupContext>& type) {
    type.Base<BetContext>().Field("UnlockedZidorPass", &PowerupContext::UnlockedZidorPass);
}
void RoomItemContext::Describe(DescriptionOf<RoomItemContext>& type) { type.Base<BetContext>(); }

} // namespace Brackwen::Sim::Proto
