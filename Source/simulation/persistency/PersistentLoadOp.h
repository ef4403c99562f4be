#pragma once
// PersistentLoadOp says how a stored document is opened. PersistenceFlags say how long it stays part of the player's
// state, and for whom.
#include <cstdint>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::DeferredSim {

enum class PersistentLoadOp : int32_t {
    Writable = 0,             // it is written again with the next state, whether it was changed or not
    ReadOnly = 1,             // changes to it aren't stored
    SupressLoadException = 2, // TryLoad() returns false for a document that can't be read
    DiscardSaveData = 4,      // saves memory: a writable document doesn't need the bytes it was read from
    DirectLoad = 8,           // faster, but only for documents that this build of the program has written
};
constexpr PersistentLoadOp operator|(PersistentLoadOp a, PersistentLoadOp b) {
    return static_cast<PersistentLoadOp>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
constexpr bool Has(PersistentLoadOp loadOp, PersistentLoadOp part) {
    return (static_cast<int32_t>(loadOp) & static_cast<int32_t>(part)) != 0;
}
constexpr bool IsReadOnlyOp(PersistentLoadOp loadOp) { return Has(loadOp, PersistentLoadOp::ReadOnly); }

enum class PersistenceFlags : int32_t {
    None = 0,
    SessionData = 1,    // dropped when the next session starts
    Unsynchronized = 2, // not part of the state that client and server share. Session data isn't either
};
void Describe(DescriptionOf<PersistenceFlags>& type);
constexpr PersistenceFlags operator|(PersistenceFlags a, PersistenceFlags b) {
    return static_cast<PersistenceFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
// Says whether the flags have all of `including` and none of `excluding`.
constexpr bool MatchesFlags(PersistenceFlags flags, PersistenceFlags including, PersistenceFlags excluding) {
    const auto bits = static_cast<int32_t>(flags), wanted = static_cast<int32_t>(including);
    return (bits & wanted) == wanted && (bits & static_cast<int32_t>(excluding)) == 0;
}

enum class PersistenceRemovalType : int32_t { Dropped, Ejected }; // whether one document or the whole state was removed

} // namespace Qz::DeferredSim
