#pragma once
// How costs are paid, and come back: the statistics hear of both, with the source that is named (SourceSinkEvents.h).
//
//     if (!CanSpend(costs)) return;
//     Pay(*sim, costs);
//     Refund(*sim, costs);                                     // what he paid for can't be given
#include "content/Names.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Brackwen::Sim {

class BrackwenSimulation;

struct RefundCostEvent {
    std::vector<SpendableAndAmount> Costs;
};

void Pay(BrackwenSimulation& sim, const std::vector<SpendableAndAmount>& costs);
void Refund(BrackwenSimulation& sim, const std::vector<SpendableAndAmount>& costs);

} // namespace Brackwen::Sim
