#pragma once
// Costs that are calculated: one expression returns what to pay with, and others the amount of each. "*" stands for
// everything that isn't named.
//
//     "dynamic_costs": {"spendables": "Command.Resources",
//                       "amount_map": {"Sim.Resources.Chips": 5, "*": "BaseContext.Command.Price * (SpendableIndex + 1)"}}
//
// The expressions are evaluated in the context of the costs, the amounts in a WrappingSpendableContext around it.
#include "content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"
#include "game/resources/ProtoCosts.h"

namespace Brackwen::Sim::Proto {

class ProtoDynamicCosts final : public ProtoObject, public ICostSource {
public:
    static void Describe(DescriptionOf<ProtoDynamicCosts>& type);
    // The context type of the amounts, if `context` is that of the costs. Programs that load content have to know the
    // type by name: SimCommandHandlers::Register() takes care of that for commands.
    static const Type& AmountContextFor(const Type& context);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    std::vector<SpendableAndAmount> GetCosts(const Express::Context& context) const; // one for each resource
    void AddAmounts(const Express::Context& context, Amounts& amounts) const override;

private:
    using Amount = Ref<Express::AnyCompiledExpression<int32_t>>;

    Ref<Express::AnyCompiledExpression<Array<Ref<ISpendable>>>> _spendables;
    Array<Ref<Express::AnyCompiledExpression<Ref<ISpendable>>>> _keys;
    Array<Amount> _amounts; // in the order of the keys
    Amount _otherAmount;    // may be null: resources that aren't named are then free
};

} // namespace Brackwen::Sim::Proto
