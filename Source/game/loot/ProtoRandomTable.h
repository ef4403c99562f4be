#pragma once
// A random table: mostly for loot, but also for quests, powerups, loading tips and the stock of shops.
//
//     {"roll_strategy": "weighted", "num_rolls": 2, "unique": true, "table_entries": [
//         {"weight": 3, …what a TResult reads…}, {"weight": "Level", "include_if": "Level > 5", …},
//         {"weight": 1, "roll_strategy": "SelectAll", "table_entries": [ … ]},
//         {"weight": 1, "ref": "@p{loot_tables.common}"}]}
//
//     Ref<ProtoRandomTable<IQuestContext, ProtoTableRefEntry<ProtoQuest>>> _quests;
//     for (const Ref<ProtoTableRefEntry<ProtoQuest>>& quest : _quests->Roll(factory, context)) …
//
// Each loop over a roll draws again, one result at a time. Loop over it exactly once, and to its end, because the
// server does the same. TContext is an IRandomContext.
#include "content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"
#include "game/loot/RandomTableCursor.h"

namespace Brackwen::Sim::Proto {

// The part of a table that depends on neither the type of its results nor that of its context.
class AnyProtoRandomTable : public ProtoObject {
public:
    template<class T> using Expression = Ref<Express::AnyCompiledExpression<T>>;
    using Tables = Expression<Ref<AnyProtoRandomTable>>;
    using RollStrategies = RandomTables::RollStrategies;

    // An entry either has a result or leads to another table: one that is part of the entry, or one that an expression
    // finds.
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);

        bool IsIncluded(const Express::Context& context) const { return !IncludeIf || IncludeIf->Evaluate(context); }
        Ref<const AnyProtoRandomTable> ResolveTable(const Express::Context& context) const {
            return RefTable ? RefTable->Evaluate(context) : SubTable;
        }

        ProtoRef<ProtoPreviewProxy> PreviewProxy;
        Ref<Object> ResultYield;
        Ref<AnyProtoRandomTable> SubTable;
        Tables RefTable;
        Expression<bool> IncludeIf;
        Expression<int32_t> Weight;
        Expression<FixedPointNumber> MinRange, MaxRange;
    };

    static void Describe(DescriptionOf<AnyProtoRandomTable>& type);

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override;
    void Validate(IValidationServices& services) override;

    // The expressions may draw random numbers too, so the order in which they are evaluated affects the results.
    RandomTables::RollPlan PlanRoll(const Express::Context& context, std::optional<int32_t> numRolls) const;

    ProtoRef<ProtoPreviewProxy> PreviewProxy;
    Tables RefTableExp; // the table that takes this one's place
    RollStrategies RollStrategy = RollStrategies::Undefined;
    Expression<int32_t> NumRollsExp;
    Expression<bool> UniqueExp;
    Expression<FixedPointNumber> RangeExp;
    Array<Entry> Entries;

protected:
    // Describes a derived class whose context and results are of these types.
    static void Describe(TypeDescription& type, const Type& context, const Type& result, Ref<Object> (*make)());

private:
    void ReadEntry(ProtoParsingServices& services, const JsonNode& json, Entry& entry) const;
    void PlanPasses(RandomTables::RollPlan& plan, const Express::Context& context,
                    std::optional<int32_t> numRolls) const;

    const Type* _result = nullptr; // only needed while the table is read
};

template<class TContext, class TResult> class ProtoRandomTable : public AnyProtoRandomTable {
public:
    using Context = Ref<TContext>;
    using Cursor = RandomTableCursor<TResult>;
    using PreviewCursor = RandomTablePreviewCursor<TResult>;
    using RollFactory = AnyRandomTableCursor::RollFactory;

    static void Describe(DescriptionOf<ProtoRandomTable>& type) {
        AnyProtoRandomTable::Describe(type, TypeOf<TContext>(), TypeOf<TResult>(), &NewObject<ProtoRandomTable>);
    }

    Enumerable<Cursor> Roll(const RollFactory& factory, const Context& context) const {
        return Walk<Cursor>(context, RandomTableView::Roll, {factory, context->Random()});
    }
    // Overrides the table's number of rolls. Tables in its entries keep theirs.
    Enumerable<Cursor> Roll(const RollFactory& factory, const Context& context, int32_t numRolls) const {
        return Walk<Cursor>(context, RandomTableView::Roll, {factory, context->Random(), numRolls});
    }
    // Everything that is in the table, whether it can be rolled or not.
    Enumerable<Cursor> All(const Context& context) const { return Walk<Cursor>(context, RandomTableView::All); }
    // What can be rolled for the context, whatever the odds.
    Enumerable<Cursor> Preview(const Context& context) const { return Walk<Cursor>(context, RandomTableView::Preview); }
    // Like Preview(), but a preview proxy takes the place of the table or entry that has it.
    Enumerable<PreviewCursor> PreviewWithProxies(const Context& context) const {
        return Walk<PreviewCursor>(context, RandomTableView::PreviewWithProxies);
    }

private:
    template<class C>
    Enumerable<C> Walk(const Context& context, RandomTableView view, AnyRandomTableCursor::Dice dice = {}) const {
        return Enumerable(C(*this, context.AsObject(), Express::ContextOf<TContext>(context), view, std::move(dice)));
    }
};

} // namespace Brackwen::Sim::Proto
