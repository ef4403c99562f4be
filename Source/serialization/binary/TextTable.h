#pragma once
// Maps each string that a writer has written to its position. The table only stores hashes of the strings, so the
// writer compares each candidate with the bytes at its position.
//
//     int32_t& position = table.Find(hash, [&](int32_t position) { return IsWrittenAt(position, text); });
//     if (position < 0) position = here;                     // a new string
#include "runtime/collections/HashIndex.h"

#include <memory>

namespace Qz::Serialization {

class TextTable {
public:
    // Returns the position of the string with this hash that `isMatch` accepts. If there is none, adds an entry with
    // the position -1. `hash` must come from HashIndex::Spread().
    template<class IsMatch> int32_t& Find(uint32_t hash, const IsMatch& isMatch) {
        if (_count * 4 >= _slotCount * 3) Grow();
        for (size_t at = hash & (_slotCount - 1);; at = (at + 1) & (_slotCount - 1)) {
            Slot& slot = _slots[at];
            if (slot.hash == hash && isMatch(slot.position)) return slot.position;
            if (slot.hash) continue;
            ++_count;
            slot.hash = hash;
            return slot.position = -1;
        }
    }
    void Clear() noexcept;

private:
    struct Slot {
        uint32_t hash; // 0 for a free slot
        int32_t position;
    };
    void Grow();

    std::unique_ptr<Slot[]> _slots; // the number of slots is a power of two
    size_t _slotCount = 0;
    size_t _count = 0;
};

} // namespace Qz::Serialization
