#include "game/resources/ProtoCosts.h"

#include "runtime/text/Format.h"

namespace Brackwen::Sim {

QZ_RECORD(PayCostEvent, Costs, TimePassed, TimeRemaining)

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

void AnyProtoCosts::Describe(DescriptionOf<AnyProtoCosts>& type) {
    type.Base<ProtoLineItems<ISpendable>>().Mark(Serialization::SerializedType());
    type.Constructor<>();
}

std::vector<SpendableAndAmount> AnyProtoCosts::GetCosts(const Express::Context& context) const {
    std::vector<SpendableAndAmount> costs;
    AddAmounts(context, costs);
    AggregateSpendableAmounts(costs);
    return costs;
}

std::optional<SpendableAndAmount> AnyProtoCosts::FindFailedCost(const Express::Context& context) const {
    const std::vector<SpendableAndAmount> costs = GetCosts(context);
    const SpendableAndAmount* unmet = FindUnmetCost(costs, "ProtoCost");
    return unmet ? std::optional(*unmet) : std::nullopt;
}

void AnyProtoCredits::Describe(DescriptionOf<AnyProtoCredits>& type) {
    type.Base<ProtoLineItems<ICreditable>>().Mark(Serialization::SerializedType());
    type.Constructor<>();
}

std::vector<CreditableAndAmount> AnyProtoCredits::GetCredits(const Express::Context& context) const {
    std::vector<CreditableAndAmount> credits, sums;
    AddAmounts(context, credits);
    for (const CreditableAndAmount& credit : credits) {
        const auto sum = std::ranges::find(sums, credit.Creditable, &CreditableAndAmount::Creditable);
        if (sum == sums.end())
            sums.push_back(credit);
        else
            sum->Amount =
                static_cast<int32_t>(std::clamp<int64_t>(int64_t{sum->Amount} + credit.Amount, INT32_MIN, INT32_MAX));
    }
    return sums;
}

void AnyProtoCredits::ApplyCredits(const Express::Context& context) const {
    for (const auto& [creditable, amount] : GetCredits(context)) {
        if (amount < 0)
            throw InvalidOperationException(
                Format("Can't credit a negative value '{0}' for creditable '{1}'", amount, creditable));
        creditable->Credit(amount);
    }
}

} // namespace Brackwen::Sim::Proto
