#pragma once
// Iterates over random tables, including the tables in them. Other code uses the functions of ProtoRandomTable.
//
// The expressions of a table are evaluated when the cursor reaches the table, and each result is drawn when it is
// requested. If the loop over the results draws random numbers as well, its draws come between those of the table.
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
    struct Dice { // what a roll needs
        RollFactory factory;
        Ref<IRandomNumberGenerator> random;
        std::optional<int32_t> numRolls; // only for the first table
    };

    // Keeps `object` alive, because the context refers to it.
    AnyRandomTableCursor(const AnyProtoRandomTable& table, Object* object, const Express::Context& context,
                         RandomTableView view, Dice dice);
    bool Next();

protected:
    Ref<Object> _result;
    Ref<ProtoPreviewProxy> _proxy; // shown in place of the table or entry that was found; may be null

private:
    // No content is nested this deeply, so a deeper table must lead back to itself.
    static constexpr size_t cMaxDepth = 1000;

    struct Level {
        Ref<const AnyProtoRandomTable> table;
        Ref<RandomTables::IRollStrategy> roll;
        size_t next = 0;
    };

    bool FindProxy(const ProtoRef<ProtoPreviewProxy>& proxy);
    bool Open(Ref<const AnyProtoRandomTable> table); // returns true if a proxy stands for the table
    int32_t NextEntry(Level& level) const;           // -1 at the end

    Ref<const AnyProtoRandomTable> _next;
    Ref<Object> _object;
    Express::Context _context;
    RandomTableView _view;
    Dice _dice;
    std::vector<Level> _open; // from the first table to the one that the cursor is in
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
