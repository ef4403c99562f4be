#pragma once
// A RefTable gives numbers to the objects in one document that other documents refer to. It is stored after the
// document's value.
//
//     int32_t index = table.IndexOf(offer);             // -1 if it isn't there yet: Add(offer)
//     Ref<Object> target = table.TargetAt(index);       // also after the document was stored and loaded again
//
// The stored table depends on the references alone, not on how they came about, so that client and server store the
// same. The number of an object that is gone isn't reused while there may still be references to it.
#include "runtime/types/Array.h"
#include "runtime/types/Value.h"

namespace Qz::Serialization {
class Reader;
class Writer;
} // namespace Qz::Serialization

namespace Qz::DeferredSim {

struct RefEntry {
    static constexpr int32_t cNone = -1, cLost = -2;

    // cLost if the target is gone. Other numbers come from tables that older versions stored, where they link the free
    // places. Nothing uses them any more.
    int32_t NextIndex = cNone;
    WeakRef<Object> Target;
    bool IsUnused = false; // true from MarkAllUnused() until a reference to the target is stored

    bool IsFree() const noexcept { return Target.IsEmpty() && NextIndex != cLost; }
    static void Describe(DescriptionOf<RefEntry>& type);
};

class RefTable {
public:
    int32_t IndexOf(const WeakRef<Object>& target) const; // also finds an object that is gone
    int32_t Add(const WeakRef<Object>& target);
    Ref<Object> TargetAt(size_t index) const; // null if there is none

    void MarkAllUnused();
    void MarkUsed(size_t index);
    // Frees the entries that are still unused, and removes all that were added since the table was last stored. Writing
    // the documents again adds those that are still needed, in the free places.
    void FreeUnused();
    int32_t NumInUse() const;
    int32_t NumAllocated() const noexcept { return static_cast<int32_t>(_entries.size()); }
    // Whether the table has grown beyond 64 entries, or 128, 256 and so on, since it was last stored.
    bool HasGrown() const noexcept;

    void Read(Serialization::Reader& reader);
    void Write(Serialization::Writer& writer); // takes the writer that wrote the document's value

private:
    Array<RefEntry> _entries;
    size_t _stored = 0; // the number of entries when the table was last read or written
};

} // namespace Qz::DeferredSim
