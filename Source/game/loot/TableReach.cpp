#include "game/loot/TableReach.h"

#include "content/ProtoParsingServices.h"
#include "expressions/nodes/LiteralExpression.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/zidor/content/BetContext.h"

namespace Brackwen::Sim::Proto {

namespace {

using TableList = std::vector<Ref<const AnyProtoRandomTable>>;

// Returns the table that an expression names directly, such as "@p{gacha_tables.small}". Returns null for all other
// expressions, because their values are only known at runtime.
Ref<const AnyProtoRandomTable> FindTableNamedBy(const AnyProtoRandomTable::TableExpression& ref) {
    const auto literal = ref ? ref->Tree().As<Express::DelayedLiteralExpression>() : nullptr;
    if (!literal) return {};
    Value scratch;
    const ValueView named = literal->EvaluateView({}, scratch);
    return named.Is<AnyProtoRandomTable>() ? named.As<Ref<AnyProtoRandomTable>>() : nullptr;
}
Ref<const AnyProtoRandomTable> FindTableOf(const AnyProtoRandomTable::Entry& entry) {
    return entry.SubTable ? entry.SubTable : FindTableNamedBy(entry.RefTable);
}

TableList OpenedBySomeRoll(const AnyProtoRandomTable& table) {
    TableList next{FindTableNamedBy(table.RefTableExp)};
    for (const AnyProtoRandomTable::Entry& entry : table.Entries) next.push_back(FindTableOf(entry));
    return next;
}
TableList OpenedByEachRoll(const AnyProtoRandomTable& table) {
    TableList next{FindTableNamedBy(table.RefTableExp)};
    if (table.RollStrategy != RandomTables::RollStrategies::SelectAll || table.NumRollsExp) return next;
    for (const AnyProtoRandomTable::Entry& entry : table.Entries)
        if (!entry.IncludeIf) next.push_back(FindTableOf(entry));
    return next;
}

// Returns all tables that can be reached from a table in any number of steps. The table itself is only included if it
// leads back to itself.
TableList FindReachableTables(const AnyProtoRandomTable& from, TableList (*step)(const AnyProtoRandomTable& table)) {
    TableList reached;
    const auto add = [&](const TableList& next) {
        for (const auto& table : next)
            if (table && !std::ranges::count(reached, table)) reached.push_back(table);
    };
    add(step(from));
    for (size_t i = 0; i < reached.size(); ++i) add(step(*reached[i]));
    return reached;
}

// Also returns true for shared tables, such as a ProtoGachaTable, because the content that uses them determines whether
// they are for powerups.
bool IsForPowerups(const AnyProtoRandomTable& table) {
    const Type* context = EvaluatedFor::Of(table.GetType());
    return !context || context->IsA(TypeOf<PowerupContext>()) || !table.GetType().FindMarkup<EvaluatedFor>();
}

} // namespace

bool CanGive(const AnyProtoRandomTable& table, LootType type) {
    TableList tables = FindReachableTables(table, &OpenedBySomeRoll);
    tables.push_back(RefTo(&table));
    return std::ranges::any_of(tables, [&](const auto& each) {
        return std::ranges::any_of(each->Entries, [&](const AnyProtoRandomTable::Entry& entry) {
            const auto loot = entry.ResultYield.template As<ProtoLootTableEntry>();
            return loot && loot->LootType == type;
        });
    });
}

void ValidateReach(const AnyProtoRandomTable& table, IValidationServices& services) {
    if (std::ranges::count(FindReachableTables(table, &OpenedByEachRoll), RefTo(&table)))
        services.RecordError("Each roll of the table leads back to it.");
    if (!IsForPowerups(table) && CanGive(table, LootType::LootContainer))
        services.RecordError("Players get nothing for a 'LootContainer' here: only powerups of a room open one.");
}

} // namespace Brackwen::Sim::Proto
