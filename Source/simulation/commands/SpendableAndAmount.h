#pragma once
// Costs are a list of resources with the amount to be paid of each. Check that all costs can be paid before paying
// them: if one of them can't be paid, the costs before it aren't refunded.
//
//     AggregateSpendableAmounts(costs);                        // adds up the costs of each resource
//     if (!CanSpend(costs, failedPreconditionHandler)) return false;
//     ApplyCosts(costs);
#include "core/utilities/ISpendable.h"
#include "runtime/objects/Ref.h"

#include <span>
#include <vector>

namespace Qz::DeferredSim {

class IFailedPreconditionHandler;

struct SpendableAndAmount {
    Ref<Core::ISpendable> Spendable;
    int32_t Amount = 0;

    std::string ToString() const;
    static void Describe(DescriptionOf<SpendableAndAmount>& type);
};

struct CreditableAndAmount {
    Ref<Core::ICreditable> Creditable;
    int32_t Amount = 0;
    static void Describe(DescriptionOf<CreditableAndAmount>& type);
};

// Merges all costs of the same resource into the first one. Amounts that are too large for an int32_t are clamped, here
// and in CanSpend().
void AggregateSpendableAmounts(std::vector<SpendableAndAmount>& costs);

// Returns the first cost that can't be paid, or null. Negative amounts can't be paid and are logged.
const SpendableAndAmount* FindUnmetCost(std::span<const SpendableAndAmount> costs,
                                        std::string_view logChannel = "Costs");
// Returns whether all costs can be paid. If not, reports the first unmet cost to `failed`.
bool CanSpend(std::span<const SpendableAndAmount> costs, IFailedPreconditionHandler& failed);
bool CanSpend(std::span<const SpendableAndAmount> costs, int32_t multipleTimes = 1);

void ApplyCosts(std::span<const SpendableAndAmount> costs); // throws InvalidOperationException if a cost is unmet
void Refund(std::span<const SpendableAndAmount> costs);     // skips resources that can't be credited

} // namespace Qz::DeferredSim
