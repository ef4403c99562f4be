#pragma once
// A table from which results are picked at random. Most tables contain loot; others contain quests, powerups, loading
// tips or the stock of shops.
//
//     {"roll_strategy": "weighted", "num_rolls": 2, "unique": true, "table_entries": [
//         {"weight": 3, …what a TResult reads…}, {"weight": "Level", "include_if": "Level > 5", …},
//         {"weight": 1, "roll_strategy": "SelectAll", "table_entries": [ … ]},
//         {"weight": 1, "ref": "@p{loot_tables.common}"}]}
//
//     Ref<ProtoRandomTable<IQuestContext, ProtoTableRefEntry<ProtoQuest>>> _quests;
//     for (const Ref<ProtoTableRefEntry<ProtoQuest>>& quest : _quests->Roll(factory, context)) …
//
// Roll() is lazy: every iteration over its return value picks new results, one at a time. Iterate exactly once and to
// the end, because the server does the same. TContext must be an IRandomContext.
#include "content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"
#include "game/loot/RandomTableCursor.h"

namespace Brackwen::Sim::Proto {

// The part of a random table that depends on neither the result type nor the context type.
class AnyProtoRandomTable : public ProtoObject {
public:
    template<class T> using Expression = Ref<Express::AnyCompiledExpression<T>>;
    using TableExpression = Expression<Ref<AnyProtoRandomTable>>;
    using RollStrategies = RandomTables::RollStrategies;

    // An entry contains a result, a nested table, or an expression that returns another table.
    struct Entry {
        static void Describe(DescriptionOf<Entry>& type);

        bool IsIncluded(const Express::Context& context) const { return !IncludeIf || IncludeIf->Evaluate(context); }
        Ref<const AnyProtoRandomTable> ResolveTable(const Express::Context& context) const {
            return RefTable ? RefTable->Evaluate(context) : SubTable;
        }

        ProtoRef<ProtoPreviewProxy> PreviewProxy;
        Ref<Object> ResultYield;
        Ref<AnyProtoRandomTable> SubTable;
        TableExpression RefTable;
        Expression<bool> IncludeIf;
        Expression<int32_t> Weight;
        Expression<FixedPointNumber> MinRange, MaxRange;
    };

    static void Describe(DescriptionOf<AnyProtoRandomTable>& type);

    void InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) override;
    std::vector<Ref<IProtoValidated>> ProtosToValidate() override;
    void Validate(IValidationServices& services) override;

    // Expressions may use random numbers, too, so the order in which they are evaluated affects the results.
    RandomTables::RollPlan PlanRoll(const Express::Context& context, std::optional<int32_t> numRolls) const;

    ProtoRef<ProtoPreviewProxy> PreviewProxy;
    TableExpression RefTableExp; // returns the table to use instead of this one
    RollStrategies RollStrategy = RollStrategies::Undefined;
    Expression<int32_t> NumRollsExp;
    Expression<bool> UniqueExp;
    Expression<FixedPointNumber> RangeExp;
    Array<Entry> Entries;

protected:
    // Describes a derived class with the given context and result types.
    static void Describe(TypeDescription& type, const Type& context, const Type& result, Ref<Object> (*make)());

private:
    void ReadEntry(ProtoParsingServices& services, const JsonNode& json, Entry& entry) const;
    void PlanNumRolls(RandomTables::RollPlan& plan, const Express::Context& context,
                      std::optional<int32_t> numRolls) const;

    const Type* _result = nullptr; // the result type; only needed while the table is parsed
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
    // Overrides the table's number of rolls, but not that of the tables in its entries.
    Enumerable<Cursor> Roll(const RollFactory& factory, const Context& context, int32_t numRolls) const {
        return Walk<Cursor>(context, RandomTableView::Roll, {factory, context->Random(), numRolls});
    }
    // Returns all results in the table, whether or not they can be rolled.
    Enumerable<Cursor> All(const Context& context) const { return Walk<Cursor>(context, RandomTableView::All); }
    // Returns all results that can be rolled for the context, regardless of their odds.
    Enumerable<Cursor> Preview(const Context& context) const { return Walk<Cursor>(context, RandomTableView::Preview); }
    // Like Preview(), but returns preview proxies in place of the tables and entries that have one.
    Enumerable<PreviewCursor> PreviewWithProxies(const Context& context) const {
        return Walk<PreviewCursor>(context, RandomTableView::PreviewWithProxies);
    }

private:
    template<class C>
    Enumerable<C> Walk(const Context& context, RandomTableView view,
                       AnyRandomTableCursor::RollParams rollParams = {}) const {
        return Enumerable(
            C(*this, context.AsObject(), Express::ContextOf<TContext>(context), view, std::move(rollParams)));
    }
};

} // namespace Brackwen::Sim::Proto
