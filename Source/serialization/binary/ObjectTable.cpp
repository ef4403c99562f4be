#include "serialization/binary/ObjectTable.h"

#include <algorithm>

namespace Qz::Serialization {

void ObjectTable::Grow() {
    _slotCount = std::max(_slotCount * 4, size_t{64});
    _slots = std::make_unique<Slot[]>(_slotCount);
    for (uint32_t i = 0; i < _entries.size(); ++i)
        _slots[SlotOf(_entries[i].object)] = {TagOf(_entries[i].object), i + 1};
}

void ObjectTable::Release() noexcept {
    for (const Entry& entry : _entries) entry.object->Block().Release();
}

void ObjectTable::Clear() noexcept {
    // Frees an oversized table instead of clearing it. Otherwise, one long message would slow down every later Clear().
    if (_slotCount > 8 * _entries.size() + 64) {
        _slots.reset();
        _slotCount = 0;
    } else {
        std::fill_n(_slots.get(), _slotCount, Slot{});
    }
    Release();
    _entries.clear();
}

} // namespace Qz::Serialization
