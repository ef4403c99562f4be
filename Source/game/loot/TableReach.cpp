#include "game/loot/TableReach.h"

#include "content/ProtoParsingServices.h"
#include "expressions/nodes/LiteralExpression.h"
#include "game/loot/ProtoLootTableEntry.h"
#include "game/zidor/content/BetContext.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

namespace {

using TableList = std::vector<Ref<const AnyProtoRandomTable>>;

// The table that an expression names directly, such as "@p{gacha_tables.small}". Null for all other expressions,
// because only the running game knows where they lead.
Ref<const AnyProtoRandomTable> NamedBy(const AnyProtoRandomTable::Tables& ref) {
    const auto literal = ref ? ref->Tree().As<Express::DelayedLiteralExpression>() : nullptr;
    if (!literal) return {};
    Value scratch;
    const ValueView named = literal->Look({}, scratch);
    return named.Is<AnyProtoRandomTable>() ? named.As<Ref<AnyProtoRandomTable>>() : nullptr;
}
Ref<const AnyProtoRandomTable> NextOf(const AnyProtoRandomTable::Entry& entry) {
    return entry.SubTable ? entry.SubTable : NamedBy(entry.RefTable);
}

TableList OpenedBySomeRoll(const AnyProtoRandomTable& table) {
    TableList next{NamedBy(table.RefTableExp)};
    for (const AnyProtoRandomTable::Entry& entry : table.Entries) next.push_back(NextOf(entry));
    return next;
}
TableList OpenedByEachRoll(const AnyProtoRandomTable& table) {
    TableList next{NamedBy(table.RefTableExp)};
    if (table.RollStrategy != RandomTables::RollStrategies::SelectAll || table.NumRollsExp) return next;
    for (const AnyProtoRandomTable::Entry& entry : table.Entries)
        if (!entry.IncludeIf) next.push_back(NextOf(entry));
    return next;
}

// All tables that can be reached from a table in any number of steps. The table itself is only among them if it leads
// back to itself.
TableList Reach(const AnyProtoRandomTable& from, TableList (*step)(const AnyProtoRandomTable& table)) {
    TableList reached;
    const auto add = [&](const TableList& next) {
        for (const auto& table : next)
            if (table && !std::ranges::count(reached, table)) reached.push_back(table);
    };
    add(step(from));
    for (size_t i = 0; i < reached.size(); ++i) add(step(*reached[i]));
    return reached;
}

// Also returns true for tables that other content shares, such as a ProtoGachaTable: whether they are for powerups
// depends on that content.
bool IsForPowerups(const AnyProtoRandomTable& table) {
    const Type* context = EvaluatedFor::Of(table.GetType());
    return !context || context->IsA(TypeOf<PowerupContext>()) || !table.GetType().FindMarkup<EvaluatedFor>();
}

} // namespace

bool CanGive(const AnyProtoRandomTable& table, LootType type) {
    TableList tables = Reach(table, &OpenedBySomeRoll);
    tables.push_back(RefTo(&table));
    return std::ranges::any_of(tables, [&](const auto& each) {
        return std::ranges::any_of(each->Entries, [&](const AnyProtoRandomTable::Entry& entry) {
            const auto loot = entry.ResultYield.template As<ProtoLootTableEntry>();
            return loot && loot->LootType == type;
        });
    });
}

void ValidateReach(const AnyProtoRandomTable& table, IValidationServices& services) {
    if (std::ranges::count(Reach(table, &OpenedByEachRoll), RefTo(&table)))
        services.RecordError("Each roll of the table leads back to it.");
    if (!IsForPowerups(table) && CanGive(table, LootType::LootContainer))
        services.RecordError("Players get nothing for a 'LootContainer' here: only powerups of a room open one.");
}

} // namespace Brackwen::Sim::Proto
