#pragma once
// Costs that aren't listed: one expression says what is to be paid with, and others how much of each. "*" stands for
// those that aren't named.
//
//     "dynamic_costs": {"spendables": "Command.Resources",
//                       "amount_map": {"Sim.Resources.Chips": 5, "*": "BaseContext.Command.Price * (SpendableIndex + 1)"}}
//
// The expressions see what surrounds the costs, and the amounts see a WrappingSpendableContext around that.
#include "content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"
#include "game/resources/ProtoCosts.h"

namespace Brackwen::Sim::Proto {

class ProtoDynamicCosts final : public ProtoObject, public ICostSource {
public:
    static void Describe(DescriptionOf<ProtoDynamicCosts>& type);
    // What the amounts see where the costs see a `context`. Programs that load content have to know the type by name:
    // SimCommandHandlers::Register() sees to it for those of commands.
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
    Amount _otherAmount;    // may be missing: what isn't named is free then
};

} // namespace Brackwen::Sim::Proto
