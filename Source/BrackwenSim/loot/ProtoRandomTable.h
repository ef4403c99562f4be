#pragma once
// What content leaves to chance: loot above all, but also quests, powerups, loading tips and the stock of shops.
//
//     {"roll_strategy": "weighted", "num_rolls": 2, "unique": true, "table_entries": [
//         {"weight": 3, …what a TResult reads…}, {"weight": "Level", "include_if": "Level > 5", …},
//         {"weight": 1, "roll_strategy": "SelectAll", "table_entries": [ … ]},
//         {"weight": 1, "ref": "@p{loot_tables.common}"}]}
//
//     Ref<ProtoRandomTable<IQuestContext, ProtoTableRefEntry<ProtoQuest>>> _quests;
//     for (const Ref<ProtoTableRefEntry<ProtoQuest>>& quest : _quests->Roll(factory, context)) …
//
// Each loop over a roll draws anew, as far as it gets. Loop over it exactly once, and to its end: the server does so
// too. TContext is an IRandomContext.
#include "BrackwenSim/loot/RandomTableCursor.h"
#include "QzDeferredSim/content/ProtoDescription.h"
#include "expressions/CompiledExpression.h"

namespace Brackwen::Sim::Proto {

template<class TContext, class TResult>
using RandomTableExpression = Ref<Express::CompiledExpression<TContext, TResult>>;

// Either gives a result or leads to another table: one that is part of it, or one that is found by an expression.
template<class TContext, class TResult> struct ProtoRandomTableEntry {
    using Table = ProtoRandomTable<TContext, TResult>;

    static void Describe(DescriptionOf<ProtoRandomTableEntry>& type) {
        using Self = ProtoRandomTableEntry;
        type.Mark(Serialization::SerializedType());
        QZ_EACH(QZ_SERIALIZED_FIELD, PreviewProxy, ResultYield, SubTable, RefTable, IncludeIf, Weight, MinRange,
                MaxRange)
    }

    void Read(const JsonNode& json, RandomTables::RollStrategies strategy) {
        json.GetValue("include_if", IncludeIf);
        if (strategy == RandomTables::RollStrategies::Weighted) json.GetValue("weight", Weight);
        if (RandomTables::IsRanged(strategy)) {
            json.GetValue("min_range", MinRange);
            json.GetValue("max_range", MaxRange);
        }
        // The table in the entry has the same proxy.
        if (json.ContainsChild("roll_strategy")) return void(json.GetValue(SubTable));
        json.GetValue("preview_proxy", PreviewProxy);
        if (!json.GetValue("ref", RefTable)) json.GetValue(ResultYield);
    }

    bool IsIncluded(const Ref<TContext>& context) const { return !IncludeIf || IncludeIf->Evaluate(context); }
    Ref<const Table> ResolveTable(const Ref<TContext>& context) const {
        return RefTable ? RefTable->Evaluate(context) : SubTable;
    }

    ProtoRef<ProtoPreviewProxy> PreviewProxy;
    Ref<TResult> ResultYield;
    Ref<Table> SubTable;
    RandomTableExpression<TContext, Ref<Table>> RefTable;
    RandomTableExpression<TContext, bool> IncludeIf;
    RandomTableExpression<TContext, int32_t> Weight;
    RandomTableExpression<TContext, FixedPointNumber> MinRange, MaxRange;
};

template<class TContext, class TResult> class ProtoRandomTable : public ProtoObject {
public:
    using Context = Ref<TContext>;
    using Cursor = RandomTableCursor<TContext, TResult>;
    using PreviewCursor = RandomTablePreviewCursor<TContext, TResult>;
    using RollFactory = typename Cursor::RollFactory;
    using RollStrategies = RandomTables::RollStrategies;

    static void Describe(DescriptionOf<ProtoRandomTable>& type) {
        using Self = ProtoRandomTable;
        ProtoDescription b(type);
        b.Ignored();
        QZ_EACH(QZ_SERIALIZED_FIELD, PreviewProxy, RefTableExp, RollStrategy, NumRollsExp, UniqueExp, RangeExp, Entries)
    }

    Enumerable<Cursor> Roll(const RollFactory& factory, const Context& context) const {
        return Enumerable(Cursor(this, context, RandomTableView::Roll, factory));
    }
    // With another number of rolls than the table says. Tables in its entries keep theirs.
    Enumerable<Cursor> Roll(const RollFactory& factory, const Context& context, int32_t numRolls) const {
        return Enumerable(Cursor(this, context, RandomTableView::Roll, factory, numRolls));
    }
    // Everything that is in the table, whether it can be rolled or not.
    Enumerable<Cursor> All(const Context& context) const {
        return Enumerable(Cursor(this, context, RandomTableView::All));
    }
    // What can be rolled for the context, whatever the odds.
    Enumerable<Cursor> Preview(const Context& context) const {
        return Enumerable(Cursor(this, context, RandomTableView::Preview));
    }
    // The same, with the proxies of tables and entries in their place.
    Enumerable<PreviewCursor> PreviewWithProxies(const Context& context) const {
        return Enumerable(PreviewCursor(this, context, RandomTableView::PreviewWithProxies));
    }

    void InitFromJsonNode(ProtoParsingServices&, const JsonNode& json) override {
        json.GetValue("ref", RefTableExp);
        json.GetValue("preview_proxy", PreviewProxy);
        json.GetValue("roll_strategy", RollStrategy);
        if (RollStrategy == RollStrategies::Undefined) return;
        if (RandomTables::IsRanged(RollStrategy)) json.GetValue("range", RangeExp);
        json.GetValue("num_rolls", NumRollsExp);
        json.GetValue("unique", UniqueExp);
        for (const JsonNode& entry : json.GetArrayAsObjects("table_entries"))
            Entries.emplace_back().Read(entry, RollStrategy);
    }

    std::vector<Ref<IProtoValidated>> ProtosToValidate() override {
        std::vector<Ref<IProtoValidated>> protos;
        for (const auto& entry : Entries)
            for (Object* part : {entry.ResultYield.AsObject(), entry.SubTable.AsObject()})
                protos.push_back(RefTo(part).template As<IProtoValidated>());
        return protos;
    }
    void Validate(IValidationServices& services) override {
        services.RequireReference(PreviewProxy, ResolveParam::AllowNull);
        for (const auto& entry : Entries) services.RequireReference(entry.PreviewProxy, ResolveParam::AllowNull);
        if (static_cast<bool>(RefTableExp) == (RollStrategy != RollStrategies::Undefined))
            services.RecordError("Table must either define a 'roll_strategy' or a 'ref' expression.");
    }

    // The expressions may draw too, so the order in which they are evaluated decides what comes out.
    RandomTables::RollPlan PlanRoll(const Context& context, std::optional<int32_t> numRolls) const {
        RandomTables::RollPlan plan{.strategy = RollStrategy};
        const bool isRanged = RandomTables::IsRanged(RollStrategy);
        if (isRanged) {
            PlanPasses(plan, context, numRolls);
            plan.upperRangeBound = EvaluateOr(RangeExp, context, FixedPointNumber::One);
        }
        for (size_t i = 0; i < Entries.size(); ++i) {
            const auto& entry = Entries[i];
            if (!entry.IsIncluded(context)) continue;
            RandomTables::RollPlan::Entry planned{.index = static_cast<int32_t>(i)};
            planned.weight = EvaluateOr(entry.Weight, context, 1);
            if (isRanged) {
                planned.minRange =
                    std::max(FixedPointNumber::Zero, EvaluateOr(entry.MinRange, context, FixedPointNumber::Zero));
                planned.maxRange =
                    std::min(plan.upperRangeBound, EvaluateOr(entry.MaxRange, context, plan.upperRangeBound));
            }
            if (planned.weight > 0) plan.entries.push_back(planned);
        }
        if (!isRanged) PlanPasses(plan, context, numRolls);
        return plan;
    }

    ProtoRef<ProtoPreviewProxy> PreviewProxy;
    RandomTableExpression<TContext, Ref<ProtoRandomTable>> RefTableExp; // the table that takes this one's place
    RollStrategies RollStrategy = RollStrategies::Undefined;
    RandomTableExpression<TContext, int32_t> NumRollsExp;
    RandomTableExpression<TContext, bool> UniqueExp;
    RandomTableExpression<TContext, FixedPointNumber> RangeExp;
    Array<ProtoRandomTableEntry<TContext, TResult>> Entries;

private:
    template<class T>
    static T EvaluateOr(const RandomTableExpression<TContext, T>& expression, const Context& context, T byDefault) {
        return expression ? expression->Evaluate(context) : byDefault;
    }

    void PlanPasses(RandomTables::RollPlan& plan, const Context& context, std::optional<int32_t> numRolls) const {
        plan.selectsUniqueEntries = EvaluateOr(UniqueExp, context, false);
        if (RollStrategy == RollStrategies::SelectAll && plan.selectsUniqueEntries) return;
        plan.numRolls = numRolls ? *numRolls : EvaluateOr(NumRollsExp, context, 1);
    }
};

} // namespace Brackwen::Sim::Proto
