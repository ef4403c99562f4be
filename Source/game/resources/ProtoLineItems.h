#pragma once
// A list of costs or credits in the content (ProtoCosts.h). Each item is an amount or a reference to another list.
//
//     [{"spendable": "Sim.Resources.Chips", "amount": "Level * 10", "include_if": "Level > 1"},
//      {"ref": "@p{zidor_rooms.london}.CostToPlay"}]
#include "content/Names.h"
#include "content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"
#include "simulation/commands/SpendableAndAmount.h"

namespace Brackwen::Sim::Proto {

// How costs and credits differ in the content. The primary template is for costs.
template<class Target> struct LineItemForm {
    using Amount = SpendableAndAmount;
    static constexpr const char* cKey = "spendable";
    static constexpr std::string_view cName = "Cost", cRef = "cost";
};
template<> struct LineItemForm<ICreditable> {
    using Amount = CreditableAndAmount;
    static constexpr const char* cKey = "creditable";
    static constexpr std::string_view cName = "Credit", cRef = "credit";
};

// An object that has costs or credits, such as a shop item or a list in the content.
template<class Target> class IAmountSource {
public:
    using Amounts = std::vector<typename LineItemForm<Target>::Amount>;

    virtual ~IAmountSource() = default;
    virtual void AddAmounts(const Express::Context& context, Amounts& amounts) const = 0; // appends to `amounts`
};

template<class Target> class ProtoLineItem final : public ProtoComponent {
public:
    static void Describe(DescriptionOf<ProtoLineItem>& type);

    Ref<Express::AnyCompiledExpression<bool>> IncludeIf; // ignored if the item refers to another list
    Ref<Express::AnyCompiledExpression<Ref<Target>>> What;
    Ref<Express::AnyCompiledExpression<int32_t>> Amount;
    Ref<Express::AnyCompiledExpression<Ref<IAmountSource<Target>>>> Other;
};

template<class Target>
class ProtoLineItems : public ProtoIdentifiable,
                       public IProtoArrayOfObjectsParsed,
                       public IProtoValidated,
                       public IAmountSource<Target> {
public:
    using typename IAmountSource<Target>::Amounts;

    static void Describe(DescriptionOf<ProtoLineItems>& type);

    void AddAmounts(const Express::Context& context, Amounts& amounts) const override;
    void InitFromJsonNode(ProtoParsingServices& services, const std::vector<JsonNode>& nodes) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override { return {}; }
    void Validate(IValidationServices& services) override;

protected:
    std::vector<Ref<ProtoLineItem<Target>>> _items;
};
extern template class ProtoLineItems<ISpendable>;
extern template class ProtoLineItems<ICreditable>;

} // namespace Brackwen::Sim::Proto
