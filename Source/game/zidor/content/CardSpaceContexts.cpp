#include "game/zidor/content/CardSpaceContexts.h"

#include "game/zidor/cards/ZidorCardData.h"
#include "game/zidor/round/ZidorSim.h"

namespace Brackwen::Sim::Proto {

void ICardSpaceContext::Describe(DescriptionOf<ICardSpaceContext>& type) {
    type.Implements<ISimContext<ZidorSim>>().Property("Space", &ICardSpaceContext::Space);
    type.Method("GetSpace", &ICardSpaceContext::GetSpace, {"cardIndex", "row", "column"});
}
void IPotentialPowerupDaubContext::Describe(DescriptionOf<IPotentialPowerupDaubContext>& type) {
    type.Implements<ISimContext<ZidorSim>>().Property("Space", &IPotentialPowerupDaubContext::Space);
    type.Property("PotentialSpace", &IPotentialPowerupDaubContext::PotentialSpace);
}

PotentialPowerupDaubContext::PotentialPowerupDaubContext(const ICardSpaceContext& powerup,
                                                         Ref<SpaceData> potentialSpace)
    : _sim(powerup.Sim()), _space(powerup.Space()), _potentialSpace(std::move(potentialSpace)) {}
PotentialPowerupDaubContext::~PotentialPowerupDaubContext() = default;

Ref<ZidorSim> PotentialPowerupDaubContext::Sim() const { return _sim; }
Ref<SpaceData> PotentialPowerupDaubContext::Space() const { return _space; }
Ref<SpaceData> PotentialPowerupDaubContext::PotentialSpace() const { return _potentialSpace; }
void PotentialPowerupDaubContext::Describe(DescriptionOf<PotentialPowerupDaubContext>& type) {
    type.Implements<IPotentialPowerupDaubContext>();
}

} // namespace Brackwen::Sim::Proto
