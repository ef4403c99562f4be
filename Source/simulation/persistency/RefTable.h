#pragma once
// Assigns numbers to the objects in a document that other documents refer to. The table is stored after the document's
// value.
//
//     int32_t index = table.IndexOf(offer);             // -1 if it isn't in the table: call Add(offer)
//     Ref<Object> target = table.TargetAt(index);       // even after the document is stored and reloaded
//
// The stored table depends only on the references, not on their history, so that client and server store the same
// table. The number of a destroyed object isn't reused while there may still be references to the object.
#include "runtime/types/Array.h"
#include "runtime/types/Value.h"

namespace Qz::Serialization {
class Reader;
class Writer;
} // namespace Qz::Serialization

namespace Qz::DeferredSim {

struct RefEntry {
    static constexpr int32_t cNone = -1, cLost = -2;

    // cLost if the target no longer exists. Other values come from tables that older versions stored. They linked the
    // free entries and are no longer used.
    int32_t NextIndex = cNone;
    WeakRef<Object> Target;
    bool IsUnused = false; // true from MarkAllUnused() until a reference to the target is stored

    bool IsFree() const noexcept { return Target.IsEmpty() && NextIndex != cLost; }
    static void Describe(DescriptionOf<RefEntry>& type);
};

class RefTable {
public:
    int32_t IndexOf(const WeakRef<Object>& target) const; // also finds destroyed objects
    int32_t Add(const WeakRef<Object>& target);
    Ref<Object> TargetAt(size_t index) const; // null if there is none

    void MarkAllUnused();
    void MarkUsed(size_t index);
    // Frees the entries that are still unused, and removes all entries that were added since the table was last stored.
    // When the documents are written again, entries that are still needed are added again in the free places.
    void FreeUnused();
    int32_t NumInUse() const;
    int32_t NumAllocated() const noexcept { return static_cast<int32_t>(_entries.size()); }
    // Returns whether the table has reached a new threshold (64, 128, 256, … entries) since it was last stored.
    bool HasGrown() const noexcept;

    void Read(Serialization::Reader& reader);
    void Write(Serialization::Writer& writer); // `writer` must have written the document's value

private:
    Array<RefEntry> _entries;
    size_t _stored = 0; // number of entries when the table was last read or written
};

} // namespace Qz::DeferredSim
