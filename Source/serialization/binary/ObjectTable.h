#pragma once
// Maps each object that a writer has written to its position. The table keeps the objects alive. Otherwise, a new
// object could get the address of a destroyed one and be mistaken for it.
//
//     int32_t position = table.FindOrAdd(*object, here);     // negative for a new object; its position is now `here`
//
// Objects are usually written in the order in which they were allocated. The hash preserves this order: neighbouring
// objects have neighbouring slots, so most cache misses are avoided.
#include "runtime/objects/Object.h"

#include <memory>
#include <vector>

namespace Qz::Serialization {

class ObjectTable {
public:
    static constexpr int32_t cNone = -1;
    struct Entry {
        Object* object;
        int32_t position;
    };

    ObjectTable() = default;
    ObjectTable(const ObjectTable&) = delete;
    ~ObjectTable() { Release(); }

    std::vector<Entry>& Entries() noexcept { return _entries; } // in insertion order

    int32_t Find(const Object* object) const noexcept {
        if (_entries.empty()) return cNone;
        const Slot& slot = _slots[SlotOf(object)];
        return slot.number ? _entries[slot.number - 1].position : cNone;
    }
    int32_t FindOrAdd(Object& object, int32_t position) {
        if (_entries.size() * 2 >= _slotCount) Grow();
        Slot& slot = _slots[SlotOf(&object)];
        if (slot.number) return _entries[slot.number - 1].position;
        _entries.push_back({&object, position});
        object.Block().Retain();
        slot = {TagOf(&object), static_cast<uint32_t>(_entries.size())};
        return cNone;
    }
    void Clear() noexcept;

private:
    struct Slot {
        uint32_t tag;    // part of the object's address; detects most mismatches without reading the entry
        uint32_t number; // index of the entry, plus 1; 0 for a free slot
    };
    static uint32_t TagOf(const Object* object) noexcept {
        return static_cast<uint32_t>(reinterpret_cast<uintptr_t>(object) >> 4);
    }
    // Returns the object's slot, or the free slot in which it belongs.
    size_t SlotOf(const Object* object) const noexcept {
        const size_t last = _slotCount - 1;
        size_t at = (reinterpret_cast<uintptr_t>(object) >> 5) & last; // no object is smaller than 32 bytes
        for (const uint32_t tag = TagOf(object);; at = (at + 1) & last) {
            const Slot& slot = _slots[at];
            if (!slot.number || (slot.tag == tag && _entries[slot.number - 1].object == object)) return at;
        }
    }
    void Grow();
    void Release() noexcept;

    std::unique_ptr<Slot[]> _slots; // the number of slots is a power of two
    size_t _slotCount = 0;
    std::vector<Entry> _entries;
};

} // namespace Qz::Serialization
