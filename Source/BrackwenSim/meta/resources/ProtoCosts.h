#pragma once
// What something costs, and what something gives, as content says it. ProtoLineItems.h has the form.
//
//     KEY(_costToPlay, "cost_to_play").Validated();              // Ref<ProtoCosts<BetContext>>
//     const std::vector<SpendableAndAmount> costs = _costToPlay->GetCosts(context);
//     if (const auto unmet = _costToPlay->FindFailedCost(context)) OpenShop(unmet->Spendable);
//
//     _reward->ApplyCredits(context);                            // Ref<ProtoCredits<MetaSimContext>>
#include "BrackwenSim/meta/resources/ProtoLineItems.h"

namespace Brackwen::Sim {

// Something was paid, by a command. The times are those that it saved, if it did.
struct PayCostEvent {
    std::vector<SpendableAndAmount> Costs;
    int64_t TimePassed = 0;
    int64_t TimeRemaining = 0;

    static void Describe(DescriptionOf<PayCostEvent>& type);
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

template<class TContext> using ICostSource = IAmountSource<TContext, ISpendable>;
template<class TContext> using IProtoCredits = IAmountSource<TContext, ICreditable>;

template<class TContext> class ProtoCosts final : public ProtoLineItems<TContext, ISpendable> {
public:
    ProtoCosts()
        requires ExpressionContext<TContext>
    = default;
    static void Describe(DescriptionOf<ProtoCosts>& type) {
        type.template Base<ProtoLineItems<TContext, ISpendable>>().Mark(Serialization::SerializedType());
        if constexpr (ExpressionContext<TContext>) type.template Constructor<>();
    }

    // One for each resource.
    std::vector<SpendableAndAmount> GetCosts(const Ref<TContext>& context) const {
        std::vector<SpendableAndAmount> costs;
        this->AddAmounts(context, costs);
        AggregateSpendableAmounts(costs);
        return costs;
    }
    bool CanPay(const Ref<TContext>& context) const { return !FindFailedCost(context); }
    // The first that can't be paid.
    std::optional<SpendableAndAmount> FindFailedCost(const Ref<TContext>& context) const {
        const std::vector<SpendableAndAmount> costs = GetCosts(context);
        const SpendableAndAmount* unmet = FindUnmetCost(costs);
        return unmet ? std::optional(*unmet) : std::nullopt;
    }
};

void AggregateCreditableAmounts(std::vector<CreditableAndAmount>& credits);
void ApplyCredits(const std::vector<CreditableAndAmount>& credits); // InvalidOperationException for a negative amount

template<class TContext> class ProtoCredits final : public ProtoLineItems<TContext, ICreditable> {
public:
    ProtoCredits()
        requires ExpressionContext<TContext>
    = default;
    static void Describe(DescriptionOf<ProtoCredits>& type) {
        type.template Base<ProtoLineItems<TContext, ICreditable>>().Mark(Serialization::SerializedType());
        if constexpr (ExpressionContext<TContext>) type.template Constructor<>();
    }

    int32_t LineItemCount() const { return static_cast<int32_t>(this->_items.size()); }
    std::vector<CreditableAndAmount> GetCredits(const Ref<TContext>& context) const {
        std::vector<CreditableAndAmount> credits;
        this->AddAmounts(context, credits);
        AggregateCreditableAmounts(credits);
        return credits;
    }
    void ApplyCredits(const Ref<TContext>& context) const { Proto::ApplyCredits(GetCredits(context)); }
};

} // namespace Brackwen::Sim::Proto
