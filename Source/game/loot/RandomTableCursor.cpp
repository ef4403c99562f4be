#include "game/loot/RandomTableCursor.h"

#include "game/loot/ProtoRandomTable.h"
#include "runtime/text/Format.h"

namespace Brackwen::Sim::Proto {

AnyRandomTableCursor::AnyRandomTableCursor(const AnyProtoRandomTable& table, Object* object,
                                           const Express::Context& context, RandomTableView view, Dice dice)
    : _next(RefTo(&table)), _object(RefTo(object)), _context(context), _view(view), _dice(std::move(dice)) {}

bool AnyRandomTableCursor::Next() {
    for (;;) {
        if (_next && Open(std::exchange(_next, nullptr))) return true;
        if (_open.empty()) return false;
        const int32_t index = NextEntry(_open.back());
        if (index < 0) {
            _open.pop_back();
            continue;
        }
        const AnyProtoRandomTable::Entry& entry = _open.back().table->Entries[static_cast<size_t>(index)];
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

bool AnyRandomTableCursor::Open(Ref<const AnyProtoRandomTable> table) {
    for (size_t depth = _open.size(); table; ++depth) {
        if (depth == cMaxDepth)
            throw InvalidOperationException(
                Format("Random table '{0}' leads back to itself endlessly.", table->ProtoPath()));
        if (FindProxy(table->PreviewProxy)) return true;
        if (!table->RefTableExp) break;
        table = table->RefTableExp->Evaluate(_context);
    }
    const std::optional<int32_t> numRolls = std::exchange(_dice.numRolls, std::nullopt);
    if (!table) return false;
    Level& level = _open.emplace_back(Level{table});
    if (_view == RandomTableView::Roll)
        level.roll = _dice.factory->Create(table->PlanRoll(_context, numRolls), _dice.random);
    return false;
}

int32_t AnyRandomTableCursor::NextEntry(Level& level) const {
    if (level.roll) return level.roll->SelectNext();
    const auto& entries = level.table->Entries;
    while (level.next < entries.size()) {
        const size_t index = level.next++;
        if (_view == RandomTableView::All || entries[index].IsIncluded(_context)) return static_cast<int32_t>(index);
    }
    return -1;
}

} // namespace Brackwen::Sim::Proto
