#include "game/loot/RandomTableCursor.h"

#include "game/loot/ProtoRandomTable.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

AnyRandomTableCursor::AnyRandomTableCursor(const AnyProtoRandomTable& table, Object* object,
                                           const Express::Context& context, RandomTableView view, RollParams rollParams)
    : _next(RefTo(&table)), _object(RefTo(object)), _context(context), _view(view), _rollParams(std::move(rollParams)) {
}

bool AnyRandomTableCursor::Next() {
    for (;;) {
        if (_next && OpenTable(std::exchange(_next, nullptr))) return true;
        if (_openedTables.empty()) return false;
        const int32_t index = NextEntry(_openedTables.back());
        if (index < 0) {
            _openedTables.pop_back();
            continue;
        }
        const AnyProtoRandomTable::Entry& entry = _openedTables.back().table->Entries[static_cast<size_t>(index)];
        if (FindProxy(entry.PreviewProxy)) return true;
        _result = entry.ResultYield;
        if (_result) return true;
        _next = entry.ResolveTable(_context);
    }
}

bool AnyRandomTableCursor::FindProxy(const ProtoRef<ProtoPreviewProxy>& proxy) {
    if (_view == RandomTableView::PreviewWithProxies) _proxy = proxy.Proto();
    return static_cast<bool>(_proxy);
}

bool AnyRandomTableCursor::OpenTable(Ref<const AnyProtoRandomTable> table) {
    for (size_t depth = _openedTables.size(); table; ++depth) {
        if (depth == cMaxDepth)
            throw InvalidOperationException(
                Format("Random table '{0}' leads back to itself endlessly.", table->ProtoPath()));
        if (FindProxy(table->PreviewProxy)) return true;
        if (!table->RefTableExp) break;
        table = table->RefTableExp->Evaluate(_context);
    }
    const std::optional<int32_t> numRolls = std::exchange(_rollParams.numRolls, std::nullopt);
    if (!table) return false;
    OpenedTable& opened = _openedTables.emplace_back(OpenedTable{table});
    if (_view == RandomTableView::Roll)
        opened.roll = _rollParams.factory->Create(table->PlanRoll(_context, numRolls), _rollParams.random);
    return false;
}

int32_t AnyRandomTableCursor::NextEntry(OpenedTable& opened) const {
    if (opened.roll) return opened.roll->SelectNext();
    const auto& entries = opened.table->Entries;
    while (opened.next < entries.size()) {
        const size_t index = opened.next++;
        if (_view == RandomTableView::All || entries[index].IsIncluded(_context)) return static_cast<int32_t>(index);
    }
    return -1;
}

} // namespace Brackwen::Sim::Proto
