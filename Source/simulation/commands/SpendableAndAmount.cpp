#include "simulation/commands/SpendableAndAmount.h"

#include "core/logging/QzLogger.h"
#include "runtime/types/Describe.h"
#include "simulation/commands/IFailedPreconditionHandler.h"

#include <algorithm>

namespace Qz::DeferredSim {

QZ_RECORD(SpendableAndAmount, Spendable, Amount)
QZ_RECORD(CreditableAndAmount, Creditable, Amount)

std::string SpendableAndAmount::ToString() const { return TypeOf<SpendableAndAmount>().FullName(); }

static int32_t Saturate(int64_t amount) {
    return static_cast<int32_t>(std::clamp<int64_t>(amount, INT32_MIN, INT32_MAX));
}

void AggregateSpendableAmounts(std::vector<SpendableAndAmount>& costs) {
    size_t kept = 0;
    for (size_t at = 0; at < costs.size(); ++at) {
        const auto end = costs.begin() + static_cast<ptrdiff_t>(kept);
        const auto first = std::ranges::find(costs.begin(), end, costs[at].Spendable, &SpendableAndAmount::Spendable);
        if (first != end)
            first->Amount = Saturate(int64_t{first->Amount} + costs[at].Amount);
        else
            std::swap(costs[kept++], costs[at]);
    }
    costs.resize(kept);
}

const SpendableAndAmount* FindUnmetCost(std::span<const SpendableAndAmount> costs, std::string_view logChannel) {
    for (const SpendableAndAmount& cost : costs) {
        if (cost.Amount < 0)
            Core::QzLogger::LogError(logChannel,
                                     "Cost amount for spendable '{0}' evaluated to the negative value '{1}' and has "
                                     "invalidated the CanPay() check",
                                     cost.Spendable, cost.Amount);
        if (cost.Amount < 0 || !cost.Spendable->CanSpend(cost.Amount)) return &cost;
    }
    return nullptr;
}

bool CanSpend(std::span<const SpendableAndAmount> costs, IFailedPreconditionHandler& failed) {
    const SpendableAndAmount* unmet = FindUnmetCost(costs);
    if (unmet) failed.OnFailedCost(*unmet);
    return !unmet;
}

bool CanSpend(std::span<const SpendableAndAmount> costs, int32_t multipleTimes) {
    if (multipleTimes <= 1) return !FindUnmetCost(costs);
    std::vector<SpendableAndAmount> all(costs.begin(), costs.end());
    for (SpendableAndAmount& cost : all) cost.Amount = Saturate(int64_t{cost.Amount} * multipleTimes);
    return !FindUnmetCost(all);
}

void ApplyCosts(std::span<const SpendableAndAmount> costs) {
    for (const auto& [spendable, amount] : costs) {
        if (amount < 0)
            throw InvalidOperationException(
                Format("Can't spend a negative value '{0}' for spendable '{1}'", amount, spendable));
        if (!spendable->CanSpend(amount))
            throw InvalidOperationException(
                Format("Unable to meet the cost amount of '{0}' for spendable '{1}'", amount, spendable));
        spendable->Spend(amount);
    }
}

void Refund(std::span<const SpendableAndAmount> costs) {
    for (const auto& [spendable, amount] : costs)
        if (const auto creditable = spendable.As<Core::ICreditable>()) creditable->Credit(amount);
}

} // namespace Qz::DeferredSim
