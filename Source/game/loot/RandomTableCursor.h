#pragma once
// Iterates over a random table and the tables in it. Other code should use the functions of ProtoRandomTable.
//
// The expressions of a table are evaluated when the cursor reaches the table, and each result is picked when it is
// requested. If the caller's loop uses the same random number generator, its calls alternate with the table's.
#include "core/helpers/Either.h"
#include "core/queries/Cursors.h"
#include "expressions/nodes/Expression.h"
#include "game/loot/ProtoPreviewProxy.h"
#include "game/loot/RollStrategy.h"

namespace Brackwen::Sim::Proto {

class AnyProtoRandomTable;

enum class RandomTableView : uint8_t { All, Preview, PreviewWithProxies, Roll };

class AnyRandomTableCursor {
public:
    using RollFactory = Ref<RandomTables::IRollStrategyFactory>;
    struct RollParams { // only set for RandomTableView::Roll
        RollFactory factory;
        Ref<IRandomNumberGenerator> random;
        std::optional<int32_t> numRolls; // only applies to the first table
    };

    // Keeps `object` alive, because the context refers to it.
    AnyRandomTableCursor(const AnyProtoRandomTable& table, Object* object, const Express::Context& context,
                         RandomTableView view, RollParams rollParams);
    bool Next();

protected:
    Ref<Object> _result;
    Ref<ProtoPreviewProxy> _proxy; // shown in place of the table or entry that was found; may be null

private:
    // No content is nested this deeply, so a deeper table must be part of a cycle.
    static constexpr size_t cMaxDepth = 1000;

    struct OpenedTable {
        Ref<const AnyProtoRandomTable> table;
        Ref<RandomTables::IRollStrategy> roll;
        size_t next = 0;
    };

    bool FindProxy(const ProtoRef<ProtoPreviewProxy>& proxy);
    bool OpenTable(Ref<const AnyProtoRandomTable> table); // returns true if a proxy replaces the table
    int32_t NextEntry(OpenedTable& opened) const;         // returns -1 at the end

    Ref<const AnyProtoRandomTable> _next;
    Ref<Object> _object;
    Express::Context _context;
    RandomTableView _view;
    RollParams _rollParams;
    std::vector<OpenedTable> _openedTables; // a stack, from the first table to the current one
};

template<class TResult> class RandomTableCursor : public AnyRandomTableCursor {
public:
    using AnyRandomTableCursor::AnyRandomTableCursor;
    Ref<TResult> Current() const { return _result.template Cast<TResult>(); }
};

template<class TResult> class RandomTablePreviewCursor : public AnyRandomTableCursor {
public:
    using AnyRandomTableCursor::AnyRandomTableCursor;
    Either<Ref<TResult>, Ref<ProtoPreviewProxy>> Current() const {
        if (_proxy) return _proxy;
        return _result.template Cast<TResult>();
    }
};

} // namespace Brackwen::Sim::Proto
