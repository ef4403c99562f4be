#include "game/resources/Payments.h"

#include "game/BrackwenSimulation.h"
#include "game/resources/ProtoCosts.h"

namespace Brackwen::Sim {

void Pay(BrackwenSimulation& sim, const std::vector<SpendableAndAmount>& costs) {
    if (costs.empty()) return;
    ApplyCosts(costs);
    sim.Publish(PayCostEvent{costs});
}

void Refund(BrackwenSimulation& sim, const std::vector<SpendableAndAmount>& costs) {
    Refund(costs);
    sim.Publish(RefundCostEvent{costs});
}

} // namespace Brackwen::Sim
