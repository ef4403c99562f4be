#pragma once
// BrackwenSimulation is the base of the game's simulations: the player's meta game, the bingo room, and the player's
// round in it.
//
//     sim->Random()->Range(1, 6);                             // only inside sim->Process(…)
//     MetaSharedKeys::ClubZidor.Decode(sim->SharedExternalIDs(), {});
#include "game/shared/SharedKeyExternalIDs.h"
#include "simulation/Simulation.h"

namespace Brackwen::Sim {

class BrackwenSimulation : public Simulation {
public:
    using Simulation::Simulation;
    static void Describe(DescriptionOf<BrackwenSimulation>& type);

    // The names of shared documents are made with these ids.
    virtual SharedKeyExternalIDs SharedExternalIDs() const = 0;
};

} // namespace Brackwen::Sim
