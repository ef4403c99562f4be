#pragma once
// The type-independent part of dictionaries and sets: a hash index that finds the position of an entry by its hash.
// Include Dictionary.h or HashSet.h instead.
#include <cstdint>
#include <memory>

namespace Qz {

class HashIndex {
public:
    static constexpr uint32_t cNone = 0xFFFFFFFFu;

    HashIndex() = default;
    explicit HashIndex(uint32_t capacity); // `capacity` must come from CapacityFor
    void Clear() noexcept;

    // Returns the capacity for an index that has to hold `wanted` entries.
    static uint32_t CapacityFor(uint32_t wanted) noexcept;

    // Converts a hash to the form that the index expects: spread over all bits, and never 0.
    static uint32_t Spread(int32_t hash) noexcept {
        uint32_t spread = static_cast<uint32_t>(hash) * 0x9E3779B1u;
        return spread ? spread : 1;
    }

    // Returns the position of the entry with this hash for which `isMatch(position)` is true, or cNone. Must not be
    // called on an index without capacity.
    template<class IsMatch> uint32_t Find(uint32_t hash, const IsMatch& isMatch) const {
        for (uint32_t at = hash >> _shift;; at = Next(at)) {
            const Slot& slot = _slots[at];
            if (slot.hash == hash && isMatch(slot.entry)) return slot.entry;
            if (slot.hash == 0) return cNone;
        }
    }

    void Insert(uint32_t hash, uint32_t entry) noexcept; // the index must not be full
    void Remove(uint32_t hash, uint32_t entry) noexcept; // the entry must be in the index

private:
    struct Slot {
        uint32_t hash; // 0 in a free slot
        uint32_t entry;
    };

    uint32_t Next(uint32_t at) const noexcept { return (at + 1) & (0xFFFFFFFFu >> _shift); }

    // The number of slots is a power of two, and at least a quarter of them are always free. The upper bits of an
    // entry's hash select its slot. If that slot is taken, the entry is stored in the next free slot.
    std::unique_ptr<Slot[]> _slots;
    uint32_t _shift = 32;
};

[[noreturn]] void RaiseDuplicateKey();
[[noreturn]] void RaiseKeyNotFound();
[[noreturn]] void RaiseModifiedDuringIteration();

} // namespace Qz
