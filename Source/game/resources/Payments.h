#pragma once
// Pays and refunds costs, and publishes events for telemetry. SourceSinkEvents.h sets their source.
//
//     if (!CanSpend(costs)) return;
//     Pay(*sim, costs);
//     Refund(*sim, costs);                                     // if the purchase can't be granted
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
