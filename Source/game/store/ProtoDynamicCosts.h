#pragma once
// Costs that are calculated by expressions. "spendables" returns the resources to pay with, and "amount_map" contains
// an expression for the amount of each. The key "*" applies to all resources that aren't listed.
//
//     "dynamic_costs": {"spendables": "Command.Resources",
//                       "amount_map": {"Sim.Resources.Chips": 5, "*": "BaseContext.Command.Price * (SpendableIndex + 1)"}}
//
// The amounts are evaluated in a WrappingSpendableContext, which wraps the context of the costs. The other expressions
// are evaluated in the context of the costs itself.
#include "content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"
#include "game/resources/ProtoCosts.h"

namespace Brackwen::Sim::Proto {

class ProtoDynamicCosts final : public ProtoObject, public ICostSource {
public:
    static void Describe(DescriptionOf<ProtoDynamicCosts>& type);
    // Returns the context type of the amounts, for costs that are evaluated in `context`. Programs that load content
    // must register this type by name. SimCommandHandlers::Register() does so for commands.
    static const Type& AmountContextFor(const Type& context);
    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    void Validate(IValidationServices& services) override;

    std::vector<SpendableAndAmount> GetCosts(const Express::Context& context) const; // one entry per resource
    void AddAmounts(const Express::Context& context, Amounts& amounts) const override;

private:
    using Amount = Ref<Express::AnyCompiledExpression<int32_t>>;

    Ref<Express::AnyCompiledExpression<Array<Ref<ISpendable>>>> _spendables;
    Array<Ref<Express::AnyCompiledExpression<Ref<ISpendable>>>> _keys;
    Array<Amount> _amounts; // in the order of _keys
    Amount _otherAmount;    // for "*"; if null, resources that aren't listed are free
};

} // namespace Brackwen::Sim::Proto
