#pragma once
// BrackwenSimulation is the base class of the game's simulations: the meta game, the bingo room, and the player's side
// of a round.
//
//     sim->Random()->Range(1, 6);                             // only allowed inside sim->Process(…)
//     MetaSharedKeys::ClubZidor.Decode(sim->SharedExternalIDs(), {});
#include "game/shared/SharedKeyExternalIDs.h"
#include "simulation/Simulation.h"

namespace Brackwen::Sim {

class BrackwenSimulation : public Simulation {
public:
    using Simulation::Simulation;
    static void Describe(DescriptionOf<BrackwenSimulation>& type);

    // Returns the ids from which the names of shared documents are built.
    virtual SharedKeyExternalIDs SharedExternalIDs() const = 0;
};

} // namespace Brackwen::Sim
