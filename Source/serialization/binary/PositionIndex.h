#pragma once
// Finds what was written before by its hash. The owner knows what each entry stands for.
#include "runtime/collections/HashIndex.h"

#include <algorithm>
#include <vector>

namespace Qz::Serialization {

class PositionIndex {
public:
    static constexpr uint32_t cNone = HashIndex::cNone;

    size_t Count() const noexcept { return _entries.size(); }
    int32_t PositionOf(size_t entry) const { return _entries[entry].position; }
    void Move(size_t entry, int32_t position) { _entries[entry].position = position; }

    template<class IsMatch> uint32_t Find(uint32_t hash, const IsMatch& isMatch) const {
        return _entries.empty() ? cNone : _index.Find(hash, isMatch);
    }
    void Add(uint32_t hash, int32_t position) {
        if (_entries.size() == _capacity) Grow();
        _index.Insert(hash, static_cast<uint32_t>(_entries.size()));
        _entries.push_back({hash, position});
    }
    void RemoveLast() {
        _index.Remove(_entries.back().hash, static_cast<uint32_t>(_entries.size() - 1));
        _entries.pop_back();
    }
    void Clear() {
        _entries.clear();
        if (_capacity) _index.Clear();
    }

private:
    struct Entry {
        uint32_t hash;
        int32_t position;
    };

    void Grow() {
        _capacity = HashIndex::CapacityFor(std::max(_capacity + 1, 48u));
        _index = HashIndex(_capacity);
        for (uint32_t i = 0; i < _entries.size(); ++i) _index.Insert(_entries[i].hash, i);
    }

    std::vector<Entry> _entries;
    HashIndex _index;
    uint32_t _capacity = 0;
};

} // namespace Qz::Serialization
