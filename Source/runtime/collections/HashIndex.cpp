#include "runtime/collections/HashIndex.h"

#include "runtime/Exception.h"

#include <algorithm>
#include <bit>

namespace Qz {

uint32_t HashIndex::CapacityFor(uint32_t wanted) noexcept {
    uint32_t capacity = 6;
    while (capacity < wanted) capacity *= 2;
    return capacity;
}

HashIndex::HashIndex(uint32_t capacity) {
    size_t slots = size_t{capacity} / 3 * 4; // a power of two, because capacities are 6, 12, 24, …
    _slots = std::make_unique<Slot[]>(slots);
    _shift = 32 - std::countr_zero(slots);
}

void HashIndex::Clear() noexcept { std::fill_n(_slots.get(), size_t{1} << (32 - _shift), Slot{}); }

void HashIndex::Insert(uint32_t hash, uint32_t entry) noexcept {
    uint32_t at = hash >> _shift;
    while (_slots[at].hash != 0) at = Next(at);
    _slots[at] = {hash, entry};
}

void HashIndex::Remove(uint32_t hash, uint32_t entry) noexcept {
    uint32_t gap = hash >> _shift;
    while (_slots[gap].hash != hash || _slots[gap].entry != entry) gap = Next(gap);

    // Moves a later entry into the gap if the search for that entry begins at the gap or before it.
    uint32_t mask = 0xFFFFFFFFu >> _shift;
    for (uint32_t at = Next(gap); _slots[at].hash != 0; at = Next(at)) {
        uint32_t home = _slots[at].hash >> _shift;
        if (((at - home) & mask) < ((at - gap) & mask)) continue;
        _slots[gap] = _slots[at];
        gap = at;
    }
    _slots[gap].hash = 0;
}

void RaiseDuplicateKey() { throw ArgumentException("An item with the same key has already been added."); }
void RaiseKeyNotFound() { throw KeyNotFoundException(); }
void RaiseModifiedDuringIteration() {
    throw InvalidOperationException("Collection was modified; enumeration operation may not execute.");
}

} // namespace Qz
