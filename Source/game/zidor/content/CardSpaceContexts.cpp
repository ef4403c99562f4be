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

CardSpaceContext::CardSpaceContext(Ref<ZidorSim> sim, Ref<SpaceData> space)
    : _sim(std::move(sim)), _space(std::move(space)) {}
CardSpaceContext::~CardSpaceContext() = default;

Ref<ZidorSim> CardSpaceContext::Sim() const { return _sim; }
Ref<SpaceData> CardSpaceContext::Space() const { return _space; }
Ref<SpaceData> CardSpaceContext::GetSpace(int32_t cardIndex, int32_t row, int32_t column) const {
    const Ref<ZidorCardData>& card = _sim->GetZidorCard(cardIndex);
    return card->Proto()->CoordinatesAreValid(column, row) ? card->GetSpace(row, column) : nullptr;
}
void CardSpaceContext::Describe(DescriptionOf<CardSpaceContext>& type) { type.Implements<ICardSpaceContext>(); }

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
