#pragma once
// The contexts for the expressions of a powerup on a card.
//
//     "exclusion_zones": ["Space.Column == 0"],
//     "daub_sets": [{"spaces": ["GetSpace(Space.CardIndex, 0, Space.Column)"]}]
#include "game/SimContext.h"
#include "game/zidor/Names.h"

namespace Brackwen::Sim::Proto {

class ICardSpaceContext : public ISimContext<ZidorSim> {
public:
    static void Describe(DescriptionOf<ICardSpaceContext>& type);
    virtual Ref<SpaceData> Space() const = 0;
    virtual Ref<SpaceData> GetSpace(int32_t cardIndex, int32_t row, int32_t column) const = 0; // null if off the card
};

class CardSpaceContext final : public Object, public ICardSpaceContext {
public:
    CardSpaceContext(Ref<ZidorSim> sim, Ref<SpaceData> space);
    ~CardSpaceContext() override;
    static void Describe(DescriptionOf<CardSpaceContext>& type);

    Ref<ZidorSim> Sim() const override;
    Ref<SpaceData> Space() const override;
    Ref<SpaceData> GetSpace(int32_t cardIndex, int32_t row, int32_t column) const override;

private:
    Ref<ZidorSim> _sim;
    Ref<SpaceData> _space;
};

// The context for requirements on the spaces that a powerup daubs. The powerup is on Space, and may daub
// PotentialSpace.
class IPotentialPowerupDaubContext : public ISimContext<ZidorSim> {
public:
    static void Describe(DescriptionOf<IPotentialPowerupDaubContext>& type);
    virtual Ref<SpaceData> Space() const = 0;
    virtual Ref<SpaceData> PotentialSpace() const = 0;
};

class PotentialPowerupDaubContext final : public Object, public IPotentialPowerupDaubContext {
public:
    PotentialPowerupDaubContext(const ICardSpaceContext& powerup, Ref<SpaceData> potentialSpace);
    ~PotentialPowerupDaubContext() override;
    static void Describe(DescriptionOf<PotentialPowerupDaubContext>& type);

    Ref<ZidorSim> Sim() const override;
    Ref<SpaceData> Space() const override;
    Ref<SpaceData> PotentialSpace() const override;

private:
    Ref<ZidorSim> _sim;
    Ref<SpaceData> _space, _potentialSpace;
};

} // namespace Brackwen::Sim::Proto
