#pragma once
// One player's side of one round.
#include "game/BrackwenSimulation.h"
#include "game/zidor/Names.h"

namespace Vintrel::Sim::ZidorSim {

class ZidorSim : public BrackwenSimulation {
public:
    using BrackwenSimulation::BrackwenSimulation;
    static void Describe(DescriptionOf<ZidorSim>& type);
};

} // namespace Vintrel::Sim::ZidorSim
