#include "game/store/ProtoDynamicCosts.h"

#include "content/ProtoParsingServices.h"
#include "game/loot/WrappingSpendableContext.h"
#include "runtime/types/Types.h"

namespace Brackwen::Sim::Proto {

// The wrapped context is an Object, because the context type of the costs is only known at run time.
using SpendableContext = WrappingSpendableContext<Object>;

void ProtoDynamicCosts::Describe(DescriptionOf<ProtoDynamicCosts>& type) {
    using Self = ProtoDynamicCosts;
    ProtoDescription b(type);
    b.Ignored();
    b.Implements<ICostSource>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _spendables, _keys, _amounts, _otherAmount)
}

const Type& ProtoDynamicCosts::AmountContextFor(const Type& context) {
    return Types::Narrow(TypeOf<SpendableContext>(), "BaseContext", context);
}

void ProtoDynamicCosts::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    if (!json.GetValue("spendables", _spendables)) return;
    const Type& amountContext = AmountContextFor(_spendables->ContextType());
    for (const auto& [name, child] : json.GetChild("amount_map").ChildNodes()) {
        const bool isOther = name == "*";
        if (!isOther) {
            using Key = Express::AnyCompiledExpression<Ref<ISpendable>>;
            _keys.push_back(services.ParseExpression(child.JsonPath(), name, TypeOf<Key>()).Cast<Key>());
        }
        const ExpressionScope scope(services, &amountContext);
        child.GetValue(isOther ? _otherAmount : _amounts.emplace_back());
    }
}

void ProtoDynamicCosts::Validate(IValidationServices& services) {
    if (_spendables && _amounts.empty() && !_otherAmount)
        services.RecordError("Must provide at least one entry in 'amount_map'");
}

std::vector<SpendableAndAmount> ProtoDynamicCosts::GetCosts(const Express::Context& context) const {
    std::vector<SpendableAndAmount> costs;
    AddAmounts(context, costs);
    AggregateSpendableAmounts(costs);
    return costs;
}

void ProtoDynamicCosts::AddAmounts(const Express::Context& context, Amounts& amounts) const {
    if (!_spendables) return;
    std::vector<Ref<ISpendable>> keys;
    for (const auto& key : _keys) keys.push_back(key->Evaluate(context));
    auto rented = SpendableContext::ContextPool().Rent();
    SpendableContext& amountContext = **rented;
    amountContext.BaseContext = context.ValueView::As<Ref<Object>>();
    amountContext.AllSpendables = _spendables->Evaluate(context);
    for (size_t i = 0; i < amountContext.AllSpendables.size(); ++i) {
        const Ref<ISpendable>& spendable = amountContext.AllSpendables[i];
        const auto key = static_cast<size_t>(std::ranges::find(keys, spendable) - keys.begin());
        const Amount& amount = key < keys.size() ? _amounts[key] : _otherAmount;
        if (!amount) continue;
        amountContext.SpendableIndex = static_cast<int32_t>(i);
        amounts.push_back({spendable, amount->Evaluate(RefTo(&amountContext))});
    }
}

} // namespace Brackwen::Sim::Proto
