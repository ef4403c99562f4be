#pragma once
// A list of amounts as content writes it, for costs and for credits (ProtoCosts.h): each item gives one, or leads to
// another list.
//
//     [{"spendable": "Sim.Resources.Chips", "amount": "Level * 10", "include_if": "Level > 1"},
//      {"ref": "@p{zidor_rooms.london}.CostToPlay"}]
#include "BrackwenSim/Names.h"
#include "QzDeferredSim/commands/SpendableAndAmount.h"
#include "QzDeferredSim/content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"

namespace Brackwen::Sim::Proto {

template<class Target> struct LineItemForm { // of an ISpendable
    using Amount = SpendableAndAmount;
    static constexpr const char* cKey = "spendable";
    static constexpr std::string_view cName = "Cost", cRef = "cost";
};
template<> struct LineItemForm<ICreditable> {
    using Amount = CreditableAndAmount;
    static constexpr const char* cKey = "creditable";
    static constexpr std::string_view cName = "Credit", cRef = "credit";
};

// Content classes with virtual operations that evaluate for a context are made for such alone: their types are also
// described over placeholders, for which expressions can't be compiled.
template<class T>
concept ExpressionContext = std::is_polymorphic_v<T>;

// Anything that has costs, or credits, of its own.
template<class TContext, class Target> class IAmountSource {
public:
    using Amounts = std::vector<typename LineItemForm<Target>::Amount>;

    virtual ~IAmountSource() = default;
    virtual void AddAmounts(const Ref<TContext>& context, Amounts& amounts) const = 0; // as they come, without sums
};

template<class TContext, class Target> class ProtoLineItem final : public ProtoComponent {
public:
    using Source = IAmountSource<TContext, Target>;
    template<class Result> using Expression = Ref<Express::CompiledExpression<TContext, Result>>;

    static void Describe(DescriptionOf<ProtoLineItem>& type) {
        ProtoDescription b(type);
        b.Ignored();
        KEY(IncludeIf, "include_if");
        KEY(What, LineItemForm<Target>::cKey);
        KEY(Amount, "amount");
        KEY(Other, "ref");
    }

    Expression<bool> IncludeIf; // doesn't count for another list
    Expression<Ref<Target>> What;
    Expression<int32_t> Amount;
    Expression<Ref<Source>> Other;
};

// Of one item; `form` is what differs between costs and credits.
struct LineItemCheck {
    bool hasOther, hasWhat, hasAmount;
    std::string_view name, ref, key;
    void Record(IValidationServices& services) const;
};

template<class TContext, class Target>
class ProtoLineItems : public ProtoIdentifiable,
                       public IProtoArrayOfObjectsParsed,
                       public IProtoValidated,
                       public IAmountSource<TContext, Target> {
public:
    using Form = LineItemForm<Target>;
    using Item = ProtoLineItem<TContext, Target>;
    using Source = IAmountSource<TContext, Target>;
    using typename Source::Amounts;

    ProtoLineItems()
        requires ExpressionContext<TContext>
    = default;
    static void Describe(DescriptionOf<ProtoLineItems>& type) {
        type.template Base<ProtoIdentifiable>().template Implements<IProtoArrayOfObjectsParsed>();
        type.template Implements<IProtoValidated>().template Implements<Source>();
        type.Mark(Serialization::SerializedType());
        type.Field("_items", &ProtoLineItems::_items).Mark(Serialization::SerializedField());
    }

    void AddAmounts(const Ref<TContext>& context, Amounts& amounts) const override {
        for (const Ref<Item>& item : _items) {
            if (item->Other) {
                if (const Ref<Source> other = item->Other->Evaluate(context)) other->AddAmounts(context, amounts);
            } else if (!item->IncludeIf || item->IncludeIf->Evaluate(context)) {
                const Ref<Target> what = item->What->Evaluate(context);
                if (what) amounts.push_back({what, item->Amount->Evaluate(context)});
            }
        }
    }

    void InitFromJsonNode(ProtoParsingServices&, const std::vector<JsonNode>& nodes) override {
        _items.resize(nodes.size());
        for (size_t i = 0; i < nodes.size(); ++i)
            if (!nodes[i].GetValue(_items[i])) _items[i] = New<Item>();
    }
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override { return {}; }
    void Validate(IValidationServices& services) override {
        for (const Ref<Item>& item : _items)
            LineItemCheck{bool{item->Other}, bool{item->What}, bool{item->Amount}, Form::cName, Form::cRef, Form::cKey}
                .Record(services);
    }

protected:
    std::vector<Ref<Item>> _items;
};

} // namespace Brackwen::Sim::Proto
