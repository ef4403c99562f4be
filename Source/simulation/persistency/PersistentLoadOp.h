#pragma once
// How a stored document is opened, and what it is to whoever passes the player's state on.
#include <cstdint>

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::DeferredSim {

enum class PersistentLoadOp : int32_t {
    Writable = 0,             // it is written again with the next state, whether it was changed or not
    ReadOnly = 1,             // its stored bytes go on as they are
    SupressLoadException = 2, // TryLoad() gives false for a document that can't be read
    DiscardSaveData = 4,      // saves memory: a writable document doesn't need the bytes it was read from
    DirectLoad = 8,           // its data is this build's own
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
    Unsynchronized = 2, // like session data, no part of the state that client and server share
};
void Describe(DescriptionOf<PersistenceFlags>& type);
constexpr PersistenceFlags operator|(PersistenceFlags a, PersistenceFlags b) {
    return static_cast<PersistenceFlags>(static_cast<int32_t>(a) | static_cast<int32_t>(b));
}
// All of the one and none of the other.
constexpr bool MatchesFlags(PersistenceFlags flags, PersistenceFlags including, PersistenceFlags excluding) {
    const auto bits = static_cast<int32_t>(flags), wanted = static_cast<int32_t>(including);
    return (bits & wanted) == wanted && (bits & static_cast<int32_t>(excluding)) == 0;
}

enum class PersistenceRemovalType : int32_t { Dropped, Ejected }; // by itself, or with the whole state

} // namespace Qz::DeferredSim
