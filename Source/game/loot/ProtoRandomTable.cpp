#include "game/loot/ProtoRandomTable.h"

#include "content/ProtoParsingServices.h"
#include "game/loot/TableReach.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

namespace {

// Markup for table classes that specifies the class of a table's results.
struct ResultsAre {
    const Type* type;
};

} // namespace

void AnyProtoRandomTable::Entry::Describe(DescriptionOf<Entry>& type) {
    using Self = Entry;
    type.Inside<AnyProtoRandomTable>().Mark(Serialization::SerializedType());
    QZ_EACH(QZ_SERIALIZED_FIELD, PreviewProxy, ResultYield, SubTable, RefTable, IncludeIf, Weight, MinRange, MaxRange)
}

void AnyProtoRandomTable::Describe(DescriptionOf<AnyProtoRandomTable>& type) {
    using Self = AnyProtoRandomTable;
    ProtoDescription b(type);
    b.Ignored();
    QZ_EACH(QZ_SERIALIZED_FIELD, PreviewProxy, RefTableExp, RollStrategy, NumRollsExp, UniqueExp, RangeExp, Entries)
}

void AnyProtoRandomTable::Describe(TypeDescription& type, const Type& context, const Type& result,
                                   Ref<Object> (*make)()) {
    DescribeFor(type, context, TypeOf<AnyProtoRandomTable>(), make);
    type.Mark(ResultsAre{&result});
}

void AnyProtoRandomTable::InitFromJsonNode(ProtoParsingServices& services, const JsonNode& json) {
    if (!_result) _result = GetType().FindMarkup<ResultsAre>(true)->type;
    json.GetValue("ref", RefTableExp);
    json.GetValue("preview_proxy", PreviewProxy);
    json.GetValue("roll_strategy", RollStrategy);
    if (RollStrategy == RollStrategies::Undefined) return;
    if (RandomTables::IsRanged(RollStrategy)) json.GetValue("range", RangeExp);
    json.GetValue("num_rolls", NumRollsExp);
    json.GetValue("unique", UniqueExp);
    for (const JsonNode& entry : json.GetArrayAsObjects("table_entries"))
        ReadEntry(services, entry, Entries.emplace_back());
}

void AnyProtoRandomTable::ReadEntry(ProtoParsingServices& services, const JsonNode& json, Entry& entry) const {
    json.GetValue("include_if", entry.IncludeIf);
    if (RollStrategy == RollStrategies::Weighted) json.GetValue("weight", entry.Weight);
    if (RandomTables::IsRanged(RollStrategy)) {
        json.GetValue("min_range", entry.MinRange);
        json.GetValue("max_range", entry.MaxRange);
    }
    // An entry with a "roll_strategy" is a nested table, and the table reads the preview proxy itself.
    if (json.ContainsChild("roll_strategy")) {
        entry.SubTable = services.CreateProto<AnyProtoRandomTable>(json.JsonPath());
        entry.SubTable->_result = _result;
        entry.SubTable->InitFromJsonNode(services, json);
        return;
    }
    json.GetValue("preview_proxy", entry.PreviewProxy);
    if (json.GetValue("ref", entry.RefTable)) return;
    entry.ResultYield = services.CreateProto(*_result, json.JsonPath());
    services.InitFromJson(*entry.ResultYield, json);
}

std::vector<Ref<IProtoValidated>> AnyProtoRandomTable::ProtosToValidate() {
    std::vector<Ref<IProtoValidated>> protos;
    for (const Entry& entry : Entries) {
        protos.push_back(entry.ResultYield.As<IProtoValidated>());
        protos.push_back(entry.SubTable);
    }
    return protos;
}

void AnyProtoRandomTable::Validate(IValidationServices& services) {
    services.RequireReference(PreviewProxy, ResolveParam::AllowNull);
    int64_t weights = 0;
    for (const Entry& entry : Entries) {
        services.RequireReference(entry.PreviewProxy, ResolveParam::AllowNull);
        if (int32_t weight = 0; entry.Weight && entry.Weight->TryGetLiteralValue(weight))
            weights += std::max(0, weight);
    }
    if (weights > INT32_MAX) services.RecordError(Format("The weights add up to more than {0}.", INT32_MAX));
    if (static_cast<bool>(RefTableExp) == (RollStrategy != RollStrategies::Undefined))
        services.RecordError("Table must either define a 'roll_strategy' or a 'ref' expression.");
    ValidateReach(*this, services);
}

template<class T>
static T EvaluateOr(const Ref<Express::AnyCompiledExpression<T>>& expression, const Express::Context& context,
                    T byDefault) {
    return expression ? expression->Evaluate(context) : byDefault;
}

RandomTables::RollPlan AnyProtoRandomTable::PlanRoll(const Express::Context& context,
                                                     std::optional<int32_t> numRolls) const {
    RandomTables::RollPlan plan{.strategy = RollStrategy};
    const bool isRanged = RandomTables::IsRanged(RollStrategy);
    if (isRanged) {
        PlanNumRolls(plan, context, numRolls);
        plan.upperRangeBound = EvaluateOr(RangeExp, context, FixedPointNumber::One);
    }
    for (size_t i = 0; i < Entries.size(); ++i) {
        const Entry& entry = Entries[i];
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
    if (!isRanged) PlanNumRolls(plan, context, numRolls);
    return plan;
}

void AnyProtoRandomTable::PlanNumRolls(RandomTables::RollPlan& plan, const Express::Context& context,
                                       std::optional<int32_t> numRolls) const {
    plan.selectsUniqueEntries = EvaluateOr(UniqueExp, context, false);
    if (RollStrategy == RollStrategies::SelectAll && plan.selectsUniqueEntries) return;
    plan.numRolls = numRolls ? *numRolls : EvaluateOr(NumRollsExp, context, 1);
}

} // namespace Brackwen::Sim::Proto
