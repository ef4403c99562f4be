#pragma once
// Pays and refunds costs. Both are published for the telemetry, with the source that was set (SourceSinkEvents.h).
//
//     if (!CanSpend(costs)) return;
//     Pay(*sim, costs);
//     Refund(*sim, costs);                                     // what was paid for can't be granted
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
