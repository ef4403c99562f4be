#pragma once
// Costs are a list of resources, with the amount of each that is to be paid. Check them first, then pay: if one of them
// can't be paid, those before it stay paid.
//
//     AggregateSpendableAmounts(costs);                        // so that each resource is checked for the whole sum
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

// Merges all costs of a resource into the first one. Here and in CanSpend(), amounts that are too large for an int32_t
// are clamped.
void AggregateSpendableAmounts(std::vector<SpendableAndAmount>& costs);

// Returns the first cost that can't be paid, or null. Negative amounts can't be paid, and are logged.
const SpendableAndAmount* FindUnmetCost(std::span<const SpendableAndAmount> costs,
                                        std::string_view logChannel = "Costs");
// The handler is told of the first cost that can't be paid.
bool CanSpend(std::span<const SpendableAndAmount> costs, IFailedPreconditionHandler& failed);
bool CanSpend(std::span<const SpendableAndAmount> costs, int32_t multipleTimes = 1);

void ApplyCosts(std::span<const SpendableAndAmount> costs); // throws InvalidOperationException if one can't be paid
void Refund(std::span<const SpendableAndAmount> costs);     // only pays back resources that can be credited

} // namespace Qz::DeferredSim
