#pragma once
// PersistentLoadOp specifies how a stored document is opened. PersistenceFlags specify how long a document is part of
// the player's state, and whether client and server share it.
#include <cstdint>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::DeferredSim {

enum class PersistentLoadOp : int32_t {
    Writable = 0,             // the document is written again with the next state, even if it is unchanged
    ReadOnly = 1,             // changes to the document aren't stored
    SupressLoadException = 2, // TryLoad() returns false for a document that can't be read
    DiscardSaveData = 4,      // saves memory by releasing the stored data of a writable document
    DirectLoad = 8,           // faster, but works only for documents that this build has written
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
    Unsynchronized = 2, // not part of the state that client and server share; neither is session data
};
void Describe(DescriptionOf<PersistenceFlags>& type);
constexpr PersistenceFlags operator|(PersistenceFlags a, PersistenceFlags b) {
    return static_cast<PersistenceFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
// Returns whether the flags contain all of `including` and none of `excluding`.
constexpr bool MatchesFlags(PersistenceFlags flags, PersistenceFlags including, PersistenceFlags excluding) {
    const auto bits = static_cast<int32_t>(flags), wanted = static_cast<int32_t>(including);
    return (bits & wanted) == wanted && (bits & static_cast<int32_t>(excluding)) == 0;
}

enum class PersistenceRemovalType : int32_t { Dropped, Ejected }; // whether one document or the whole state was removed

} // namespace Qz::DeferredSim
