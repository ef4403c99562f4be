/*
 * Holds the parts of costs and credits that don't depend on a context type, so that the templates
 * share them. Line items are checked here when content is validated; credits are summed for each
 * creditable and then given out.
 */
#include "BrackwenSim/meta/resources/ProtoCosts.h"

#include "runtime/text/Format.h"

namespace Brackwen::Sim {

QZ_RECORD(PayCostEvent, Costs, TimePassed, TimeRemaining)

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

void LineItemCheck::Record(IValidationServices& services) const {
    if (hasOther && (hasWhat || hasAmount))
        services.RecordError(Format("{0} line items that define a 'ref' {1} expression can't include a 'spendable' or "
                                    "'amount' expression.",
                                    name, ref));
    // An item with a reference needs no other keys, so the checks for missing ones must not run
    // for it.
    if (hasOther) return;
    if (!hasWhat) services.RecordError(Format("{0} line item must define an '{1}' expression", name, key));
    if (!hasAmount) services.RecordError(Format("{0} line item must define an 'amount' expression", name));
}

// Keeps the order of first appearance: A 50, B 5, A 20 become A 70, B 5. Sums are made in 64 bits
// and clamped, so 2000000000 twice gives 2147483647.
void AggregateCreditableAmounts(std::vector<CreditableAndAmount>& credits) {
    std::vector<CreditableAndAmount> sums;
    for (const CreditableAndAmount& credit : credits) {
        const auto known = std::ranges::find(sums, credit.Creditable, &CreditableAndAmount::Creditable);
        if (known == sums.end())
            sums.push_back(credit);
        else
            known->Amount =
                static_cast<int32_t>(std::clamp<int64_t>(int64_t{known->Amount} + credit.Amount, INT32_MIN, INT32_MAX));
    }
    credits = std::move(sums);
}

void ApplyCredits(const std::vector<CreditableAndAmount>& credits) {
    for (const auto& [creditable, amount] : credits) {
        // ProtoCredits passes sums, so 10 and -4 for one creditable arrive as 6 and pass.
        if (amount < 0)
            throw InvalidOperationException(
                Format("Can't credit a negative value '{0}' for creditable '{1}'", amount, creditable));
        creditable->Credit(amount);
    }
}

} // namespace Brackwen::Sim::Proto
