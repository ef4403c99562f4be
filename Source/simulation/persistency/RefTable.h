#pragma once
// The objects in one document that others refer to, by number. The table is stored behind the document's value.
//
//     int32_t index = table.IndexOf(offer);             // -1 if it isn't there yet: Add(offer)
//     Ref<Object> target = table.TargetAt(index);       // also once both were stored and loaded
//
// What is stored depends on the references alone, not on how they came about, so that client and server store the same.
// The number of an object that went away isn't given to another one as long as somebody may still refer to it.
#include "runtime/types/Array.h"
#include "runtime/types/Value.h"

namespace Qz::Serialization {
class Reader;
class Writer;
} // namespace Qz::Serialization

namespace Qz::DeferredSim {

struct RefEntry {
    static constexpr int32_t cNone = -1, cLost = -2;

    // How stored tables link their free places, which nobody needs; or that the target is gone.
    int32_t NextIndex = cNone;
    WeakRef<Object> Target;
    bool IsUnused = false; // nobody who was stored since the state was loaded refers to it

    bool IsFree() const noexcept { return Target.IsEmpty() && NextIndex != cLost; }
    static void Describe(DescriptionOf<RefEntry>& type);
};

class RefTable {
public:
    int32_t IndexOf(const WeakRef<Object>& target) const; // also of one that is gone
    int32_t Add(const WeakRef<Object>& target);
    Ref<Object> TargetAt(size_t index) const; // empty if there is none

    void MarkAllUnused();
    void MarkUsed(size_t index);
    int32_t NumInUse() const;
    int32_t NumAllocated() const noexcept { return static_cast<int32_t>(_entries.size()); }

    void Read(Serialization::Reader& reader);
    void Write(Serialization::Writer& writer); // which wrote the document's value

private:
    Array<RefEntry> _entries;
};

} // namespace Qz::DeferredSim
