#include "toolkit/weak/WeakIDMap.h"

#include <algorithm>

namespace Qz::Core {

namespace {
constexpr int32_t cMaxSlots = IDSlots::cIndexMask;
}

IDSlots::IDSlots(int32_t capacity) : _slots(std::clamp(capacity, 1, cMaxSlots)) {}

int32_t IDSlots::PositionOf(uint32_t id) const {
    const uint32_t slot = (id & cIndexMask) - 1;
    if (slot >= _slots.size()) return cNone;
    const uint32_t word = _slots[slot];
    return (word ^ id) >> cVersionShift ? cNone : static_cast<int32_t>(word & cIndexMask) - 1;
}

uint32_t IDSlots::CreateID() {
    if (IsFull()) {
        if (_slots.size() == cMaxSlots)
            throw InvalidOperationException("No id is left: 65535 objects have one already.");
        _slots.resize(std::min<size_t>(_slots.size() * 2, cMaxSlots));
    }
    while (_slots[_lowestFree] & cIndexMask) ++_lowestFree;
    return CreateIDIn(_lowestFree);
}

uint32_t IDSlots::CreateIDIn(uint32_t slot) {
    const uint32_t version = _slots[slot] & ~cIndexMask;
    const uint32_t id = version | (slot + 1);
    _ids.push_back(id);
    _slots[slot] = version | static_cast<uint32_t>(_ids.size());
    return id;
}

uint32_t IDSlots::Free(int32_t position) {
    const uint32_t slot = (_ids[position] & cIndexMask) - 1;
    const uint32_t moved = (_ids.back() & cIndexMask) - 1;
    _slots[moved] = (_slots[moved] & ~cIndexMask) | static_cast<uint32_t>(position + 1);
    _slots[slot] = (_slots[slot] & ~cIndexMask) + (1u << cVersionShift);
    _ids[position] = _ids.back();
    _ids.pop_back();
    _lowestFree = std::min(_lowestFree, slot);
    return slot;
}

} // namespace Qz::Core
