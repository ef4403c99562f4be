#include "serialization/binary/TextTable.h"

#include <algorithm>
#include <utility>

namespace Qz::Serialization {

void TextTable::Grow() {
    const std::unique_ptr<Slot[]> old = std::move(_slots);
    const size_t oldCount = std::exchange(_slotCount, std::max(_slotCount * 4, size_t{64}));
    _slots = std::make_unique<Slot[]>(_slotCount);
    for (size_t i = 0; i < oldCount; ++i) {
        if (!old[i].hash) continue;
        size_t at = old[i].hash & (_slotCount - 1);
        while (_slots[at].hash) at = (at + 1) & (_slotCount - 1);
        _slots[at] = old[i];
    }
}

void TextTable::Clear() noexcept {
    // Frees an oversized table instead of clearing it. Otherwise, one long message would slow down every later Clear().
    if (_slotCount > 8 * _count + 64) {
        _slots.reset();
        _slotCount = 0;
    } else {
        std::fill_n(_slots.get(), _slotCount, Slot{});
    }
    _count = 0;
}

} // namespace Qz::Serialization
