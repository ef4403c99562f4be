#pragma once
// Remembers where a writer has written each string. The table only stores the hashes of the strings: the writer
// compares a string with the bytes at the position that the table returns.
//
//     int32_t& position = table.Find(hash, [&](int32_t position) { return IsWrittenAt(position, text); });
//     if (position < 0) position = here;                     // it is new
#include "runtime/collections/HashIndex.h"

#include <memory>

namespace Qz::Serialization {

class TextTable {
public:
    // `hash` is a result of HashIndex::Spread.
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
        uint32_t hash; // 0: free
        int32_t position;
    };
    void Grow();

    std::unique_ptr<Slot[]> _slots; // their number is a power of two
    size_t _slotCount = 0;
    size_t _count = 0;
};

} // namespace Qz::Serialization
