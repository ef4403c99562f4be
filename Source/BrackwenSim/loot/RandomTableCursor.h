#pragma once
// How random tables are gone through, the tables in them included. Whoever has a ProtoRandomTable uses its operations.
//
// Nothing is drawn or evaluated before the cursor gets there, so the draws of whoever takes the results come in
// between.
#include "BrackwenSim/content/ProtoPreviewProxy.h"
#include "BrackwenSim/loot/RollStrategy.h"
#include "core/helpers/Either.h"
#include "core/queries/Cursors.h"

namespace Brackwen::Sim::Proto {

template<class TContext, class TResult> class ProtoRandomTable;
template<class TContext, class TResult> struct ProtoRandomTableEntry;

enum class RandomTableView : uint8_t { All, Preview, PreviewWithProxies, Roll };

[[noreturn]] void RaiseEndlessTable(const ProtoObject& table);

template<class TContext, class TResult> class RandomTableCursor {
public:
    using Table = ProtoRandomTable<TContext, TResult>;
    using Entry = ProtoRandomTableEntry<TContext, TResult>;
    using RollFactory = Ref<RandomTables::IRollStrategyFactory>;

    RandomTableCursor(const Table* table, Ref<TContext> context, RandomTableView view, RollFactory factory = {},
                      std::optional<int32_t> numRolls = {})
        : _next(RefTo(table)), _context(std::move(context)), _view(view), _factory(std::move(factory)),
          _numRolls(numRolls) {}

    bool Next() {
        for (;;) {
            if (_next && Open(std::exchange(_next, nullptr))) return true;
            if (_open.empty()) return false;
            const Entry* entry = NextEntry(_open.back());
            if (!entry) {
                _open.pop_back();
                continue;
            }
            if (FindProxy(entry->PreviewProxy)) return true;
            _result = entry->ResultYield;
            if (_result) return true;
            _next = entry->ResolveTable(_context);
        }
    }
    const Ref<TResult>& Current() const noexcept { return _result; }

protected:
    Ref<ProtoPreviewProxy> _proxy; // stands for what was found, if there is one

private:
    // Deeper than content ever goes, so a table must lead back to itself.
    static constexpr size_t cMaxDepth = 1000;

    struct Level {
        Ref<const Table> table;
        Ref<RandomTables::IRollStrategy> roll;
        size_t next = 0;
    };

    bool FindProxy(const ProtoRef<ProtoPreviewProxy>& proxy) {
        if (_view == RandomTableView::PreviewWithProxies) _proxy = proxy.Proto();
        return static_cast<bool>(_proxy);
    }

    // Gives true if a proxy stands for the table.
    bool Open(Ref<const Table> table) {
        for (size_t depth = _open.size(); table; ++depth) {
            if (depth == cMaxDepth) RaiseEndlessTable(*table);
            if (FindProxy(table->PreviewProxy)) return true;
            if (!table->RefTableExp) break;
            table = table->RefTableExp->Evaluate(_context);
        }
        const std::optional<int32_t> numRolls = std::exchange(_numRolls, std::nullopt);
        if (!table) return false;
        Level& level = _open.emplace_back(Level{table});
        if (_view == RandomTableView::Roll)
            level.roll = _factory->Create(table->PlanRoll(_context, numRolls), _context->Random());
        return false;
    }

    const Entry* NextEntry(Level& level) {
        const auto& entries = level.table->Entries;
        if (level.roll) {
            const int32_t index = level.roll->SelectNext();
            return index < 0 ? nullptr : &entries[static_cast<size_t>(index)];
        }
        while (level.next < entries.size()) {
            const Entry& entry = entries[level.next++];
            if (_view == RandomTableView::All || entry.IsIncluded(_context)) return &entry;
        }
        return nullptr;
    }

    Ref<const Table> _next;
    Ref<TContext> _context;
    RandomTableView _view;
    RollFactory _factory;
    std::optional<int32_t> _numRolls; // of the first table alone
    std::vector<Level> _open;         // from the first table to the one that the cursor is in
    Ref<TResult> _result;
};

template<class TContext, class TResult> class RandomTablePreviewCursor : public RandomTableCursor<TContext, TResult> {
public:
    using RandomTableCursor<TContext, TResult>::RandomTableCursor;

    Either<Ref<TResult>, Ref<ProtoPreviewProxy>> Current() const {
        if (this->_proxy) return this->_proxy;
        return RandomTableCursor<TContext, TResult>::Current();
    }
};

} // namespace Brackwen::Sim::Proto
