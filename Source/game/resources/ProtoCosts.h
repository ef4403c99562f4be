#pragma once
// Costs and credits in the content. ProtoLineItems.h describes the format.
//
//     QZ_KEY(_costToPlay, "cost_to_play").Validated();              // Ref<ProtoCosts<BetContext>>
//     const std::vector<SpendableAndAmount> costs = _costToPlay->GetCosts(context);
//     if (const auto unmet = _costToPlay->FindFailedCost(context)) OpenShop(unmet->Spendable);
//
//     _reward->ApplyCredits(context);                            // Ref<ProtoCredits<MetaSimContext>>
#include "game/resources/ProtoLineItems.h"

namespace Brackwen::Sim {

// Published when costs are paid. The times aren't set yet.
struct PayCostEvent {
    std::vector<SpendableAndAmount> Costs;
    int64_t TimePassed = 0;
    int64_t TimeRemaining = 0;

    static void Describe(DescriptionOf<PayCostEvent>& type);
};

} // namespace Brackwen::Sim

namespace Brackwen::Sim::Proto {

using ICostSource = IAmountSource<ISpendable>;
using IProtoCredits = IAmountSource<ICreditable>;

// The part of ProtoCosts that doesn't depend on the context type.
class AnyProtoCosts : public ProtoLineItems<ISpendable> {
public:
    static void Describe(DescriptionOf<AnyProtoCosts>& type);

    // Returns the total cost for each resource.
    std::vector<SpendableAndAmount> GetCosts(const Express::Context& context) const;
    // Returns the first cost that the player can't pay, or nullopt if the player can pay them all.
    std::optional<SpendableAndAmount> FindFailedCost(const Express::Context& context) const;
};

template<class TContext> class ProtoCosts final : public AnyProtoCosts {
public:
    using Context = Express::ContextOf<TContext>;

    static void Describe(DescriptionOf<ProtoCosts>& type) {
        DescribeFor(type, TypeOf<TContext>(), TypeOf<AnyProtoCosts>(), &NewObject<ProtoCosts>);
    }

    std::vector<SpendableAndAmount> GetCosts(const Context& context) const { return AnyProtoCosts::GetCosts(context); }
    std::optional<SpendableAndAmount> FindFailedCost(const Context& context) const {
        return AnyProtoCosts::FindFailedCost(context);
    }
    bool CanPay(const Context& context) const { return !FindFailedCost(context); }
};

class AnyProtoCredits : public ProtoLineItems<ICreditable> {
public:
    static void Describe(DescriptionOf<AnyProtoCredits>& type);

    int32_t LineItemCount() const { return static_cast<int32_t>(_items.size()); }
    std::vector<CreditableAndAmount> GetCredits(const Express::Context& context) const;
    void ApplyCredits(const Express::Context& context) const; // throws InvalidOperationException for a negative amount
};

template<class TContext> class ProtoCredits final : public AnyProtoCredits {
public:
    using Context = Express::ContextOf<TContext>;

    static void Describe(DescriptionOf<ProtoCredits>& type) {
        DescribeFor(type, TypeOf<TContext>(), TypeOf<AnyProtoCredits>(), &NewObject<ProtoCredits>);
    }

    std::vector<CreditableAndAmount> GetCredits(const Context& context) const {
        return AnyProtoCredits::GetCredits(context);
    }
    void ApplyCredits(const Context& context) const { AnyProtoCredits::ApplyCredits(context); }
};

} // namespace Brackwen::Sim::Proto
