#pragma once
// Assigns compact ids to values, with fast lookup in both directions.
//
//     IdMap<int32_t, Ref<Player>> players;
//     int32_t id = players.Add(ann);                       // throws if ann already has an id; GetOrCreateId doesn't
//     players[id]->Greet();                                // throws if ann has been removed
//     if (Ref<Player>* player = players.TryGetById(id)) …
//     if (std::optional<int32_t> known = players.TryGetByValue(bob)) …
//     players.Remove(id);                                  // or RemoveValue(ann)
//     for (auto [each, player] : players) …                // in slot order
//
// An id consists of a slot's index and version. The most recently freed slot is reused first. Its version is
// incremented, which invalidates old ids. The client and the server must assign identical ids for the same sequence of
// calls, and ids are stored, so the way in which slots and versions are chosen must never change.
//
// References to values are valid until the next addition. The map may be modified during iteration. The iteration
// continues in slot order, and visits at most as many values as the map had when it began.
#include "core/containers/IdEncoder.h"
#include "core/containers/Indexing.h"
#include "core/containers/SerializationMomento.h"
#include "runtime/Exception.h"
#include "runtime/collections/HashIndex.h"

#include <algorithm>
#include <utility>

namespace Qz::Core::Collections {

template<class K, class V> class IdMap {
public:
    using Encoder = IdEncoder<K>;

    IdMap()
        requires std::default_initializable<Encoder>
    = default;
    explicit IdMap(int32_t capacity)
        requires std::default_initializable<Encoder>
        : IdMap(Encoder(), capacity) {}
    explicit IdMap(Encoder encoder, int32_t capacity = 0) : _encoder(std::move(encoder)) { AddSlots(capacity); }
    IdMap(const IdMap& other)
        : _encoder(other._encoder), _slots(other._slots), _nextFree(other._nextFree), _count(other._count) {}
    IdMap(IdMap&& other) noexcept { Swap(other); }
    IdMap& operator=(const IdMap& other) { return *this = IdMap(other); }
    IdMap& operator=(IdMap&& given) noexcept {
        IdMap other(std::move(given));
        Swap(other);
        return *this;
    }

    int32_t Count() const { return _count; }

    V& operator[](const K& id) { return const_cast<V&>(std::as_const(*this)[id]); }
    const V& operator[](const K& id) const {
        if (_encoder.GetIndex(id) >= _slots.size()) throw ArgumentException("invalid key");
        const V* value = TryGetById(id);
        if (!value) throw ArgumentException("dead key");
        return *value;
    }
    V* TryGetById(const K& id) { return const_cast<V*>(std::as_const(*this).TryGetById(id)); }
    const V* TryGetById(const K& id) const {
        const int32_t at = FindSlot(id);
        return at == cNone ? nullptr : &_slots[at].value;
    }
    bool IsValidKey(const K& id) const { return FindSlot(id) != cNone; }

    bool Contains(const V& value) const { return FindValue(value) != cNone; }
    std::optional<K> TryGetByValue(const V& value) const {
        const int32_t at = FindValue(value);
        return at == cNone ? std::nullopt : std::optional<K>(IdOf(at));
    }

    K Add(V value) {
        const uint32_t hash = HashOfValue(value);
        if (FindValue(value, hash) != cNone) throw InvalidOperationException("Value already exists in mapping");
        return IdOf(Occupy(std::move(value), hash));
    }
    K GetOrCreateId(V value) {
        const uint32_t hash = HashOfValue(value);
        const int32_t at = FindValue(value, hash);
        return IdOf(at == cNone ? Occupy(std::move(value), hash) : at);
    }

    // Returns the removed value, if any.
    std::optional<V> Remove(const K& id) {
        const int32_t at = FindSlot(id);
        return at == cNone ? std::nullopt : std::optional<V>(Free(at));
    }
    // Returns the id of the removed value, if any.
    std::optional<K> RemoveValue(const V& value) {
        const int32_t at = FindValue(value);
        if (at == cNone) return std::nullopt;
        std::optional<K> id = IdOf(at);
        Free(at);
        return id;
    }
    // Removes all values. The slots keep their versions and are reused in order.
    void Clear() {
        if (_count == 0) return;
        std::vector<Slot> old(_slots.size()); // destroyed last, because the values' destructors may use this map
        for (size_t at = 0; at < old.size(); ++at) old[at].version = _slots[at].version;
        old.swap(_slots);
        _count = 0;
        _nextFree = ChainFrom(_slots, 0, cNone);
        _index.reset();
    }
    // Replaces each value with `modify(value)`. Ids stay the same.
    template<class Modify> void ModifyAllValues(const Modify& modify) {
        for (size_t at = 0; at < _slots.size(); ++at) {
            if (!_slots[at].IsLive()) continue;
            V value = modify(std::as_const(_slots[at].value));
            std::swap(_slots[at].value, value);
            _slots[at].hash = cUnknownHash;
            _index.reset();
        }
    }

    SerializationMomento<V> CreateSerializationMomento() const {
        if (_slots.empty()) return {};
        SerializationMomento<V> momento{_nextFree, Array<SerializationHoleInfo>(), Array<SerializationEntryInfo<V>>()};
        momento.freeList->reserve(_slots.size() - _count);
        momento.entries->reserve(_count);
        for (size_t at = 0; at < _slots.size(); ++at) {
            const Slot& slot = _slots[at];
            if (slot.IsLive())
                momento.entries->push_back({static_cast<uint32_t>(at), slot.version, slot.value});
            else
                momento.freeList->push_back({slot.nextFree, slot.version});
        }
        return momento;
    }
    // Restores the saved values with their ids. If this throws, the map is unchanged.
    void LoadFromSerializationMomento(const SerializationMomento<V>& momento);

    static void Describe(DescriptionOf<IdMap>& type) {
        if constexpr (std::same_as<Encoder, Detail::NoIdEncoder>)
            type.Property("SerializationMomento", &IdMap::CreateSerializationMomento);
        else
            type.Property("SerializationMomento", &IdMap::CreateSerializationMomento,
                          &IdMap::LoadFromSerializationMomento);
    }

    template<class Map> class Iterator {
    public:
        explicit Iterator(Map& map) : _map(&map), _left(map._count) { SkipFree(); }
        auto operator*() const {
            auto& value = _map->_slots[_at].value;
            return std::pair<K, decltype(value)>(_map->IdOf(_at), value);
        }
        Iterator& operator++() {
            ++_at;
            --_left;
            SkipFree();
            return *this;
        }
        bool operator==(std::default_sentinel_t) const { return _left <= 0 || _at >= _map->SlotCount(); }

    private:
        void SkipFree() {
            while (*this != std::default_sentinel && !_map->_slots[_at].IsLive()) ++_at;
        }

        Map* _map;
        int32_t _at = 0;
        int32_t _left;
    };
    auto begin() { return Iterator<IdMap>(*this); }
    auto begin() const { return Iterator<const IdMap>(*this); }
    std::default_sentinel_t end() const { return {}; }

private:
    static constexpr int32_t cNone = -1;
    static constexpr int32_t cLive = -2;
    static constexpr uint32_t cUnknownHash = 0; // no value has this hash
    static constexpr int64_t cDefaultCapacity = 4;

    struct Slot {
        V value{};
        mutable uint32_t hash = cUnknownHash;
        uint32_t version = 0;     // kept while the slot is free
        int32_t nextFree = cNone; // cLive while the slot is in use
        bool IsLive() const { return nextFree == cLive; }
    };

    int32_t SlotCount() const { return static_cast<int32_t>(_slots.size()); }
    K IdOf(int32_t at) const { return _encoder.Create(at, _slots[at].version); }

    int32_t FindSlot(const K& id) const {
        const uint32_t at = _encoder.GetIndex(id);
        if (at >= _slots.size() || !_slots[at].IsLive() || _slots[at].version != _encoder.GetVersion(id)) return cNone;
        return static_cast<int32_t>(at);
    }
    static uint32_t HashOfValue(const V& value) { return HashIndex::Spread(HashOf(value)); }
    int32_t FindValue(const V& value) const { return _count == 0 ? cNone : FindValue(value, HashOfValue(value)); }
    int32_t FindValue(const V& value, uint32_t hash) const {
        if (_count == 0) return cNone;
        if (!_index) BuildIndex();
        const uint32_t at = _index->Find(hash, [&](uint32_t at) { return AreEqual(value, _slots[at].value); });
        return static_cast<int32_t>(at); // HashIndex::cNone becomes cNone
    }
    // Builds the index from values to slots on first use. A loaded map that is only searched by id never hashes its
    // values.
    void BuildIndex() const {
        HashIndex index(HashIndex::CapacityFor(static_cast<uint32_t>(_slots.size())));
        for (int32_t at = 0; at < SlotCount(); ++at) {
            const Slot& slot = _slots[at];
            if (!slot.IsLive()) continue;
            if (slot.hash == cUnknownHash) slot.hash = HashOfValue(slot.value);
            index.Insert(slot.hash, at);
        }
        _index = std::move(index);
    }

    int32_t Occupy(V value, uint32_t hash) {
        if (_nextFree == cNone) {
            const int64_t max = _encoder.MaxIndex(), count = SlotCount();
            if (count >= max) throw InvalidOperationException("Id allocation exhausted");
            AddSlots(static_cast<int32_t>(std::min(count == 0 ? cDefaultCapacity : 2 * count, max) - count));
        }
        if (!_index) BuildIndex();
        const int32_t at = _nextFree;
        Slot& slot = _slots[at];
        _nextFree = std::exchange(slot.nextFree, cLive);
        slot.version = slot.version >= _encoder.MaxVersion() ? 0 : slot.version + 1;
        slot.hash = hash;
        slot.value = std::move(value);
        _index->Insert(hash, at);
        ++_count;
        return at;
    }
    V Free(int32_t at) {
        Slot& slot = _slots[at];
        if (_index) _index->Remove(slot.hash, at);
        V removed = std::exchange(slot.value, V());
        slot.nextFree = std::exchange(_nextFree, at);
        --_count;
        return removed;
    }

    // Adds free slots. Must only be called if there are none.
    void AddSlots(int32_t count) {
        if (count < 0) throw ArgumentOutOfRangeException("capacity");
        const int32_t first = SlotCount();
        _slots.resize(_slots.size() + count);
        _nextFree = ChainFrom(_slots, first, cNone);
        _index.reset();
    }
    // Links the slots starting at `first` into a free list that continues with `next`. Returns the head of the free
    // list.
    static int32_t ChainFrom(std::vector<Slot>& slots, int32_t first, int32_t next) {
        for (auto at = static_cast<int32_t>(slots.size()); at-- > first;) slots[at].nextFree = std::exchange(next, at);
        return next;
    }

    void Swap(IdMap& other) noexcept {
        std::swap(_encoder, other._encoder);
        std::swap(_slots, other._slots);
        std::swap(_index, other._index);
        std::swap(_nextFree, other._nextFree);
        std::swap(_count, other._count);
    }

    [[no_unique_address]] Encoder _encoder;
    std::vector<Slot> _slots;
    mutable std::optional<HashIndex> _index; // maps values to their slots; built on first use
    int32_t _nextFree = cNone;
    int32_t _count = 0;
};

template<class K, class V> void IdMap<K, V>::LoadFromSerializationMomento(const SerializationMomento<V>& momento) {
    if (!momento.entries) return Clear();
    if (!momento.freeList) throw NullReferenceException();
    const auto& entries = *momento.entries;
    const auto& holes = *momento.freeList;
    const size_t saved = entries.size() + holes.size();
    if (saved > _slots.size() && saved > _encoder.MaxIndex())
        throw InvalidOperationException("Id allocation exhausted");

    // Existing slots beyond the saved ones keep their versions, and are appended to the free list.
    std::vector<Slot> slots(std::max(saved, _slots.size()));
    for (size_t at = saved; at < _slots.size(); ++at) slots[at].version = _slots[at].version;
    const int32_t spare = ChainFrom(slots, static_cast<int32_t>(saved), cNone);

    for (const auto& entry : entries) {
        if (entry.index >= saved) RaiseIndexOutOfRange();
        Slot& slot = slots[entry.index];
        if (slot.IsLive()) throw InvalidOperationException("A saved id map names a slot twice.");
        slot.nextFree = cLive;
        slot.version = entry.version;
        slot.value = entry.value;
    }
    size_t at = 0;
    for (const SerializationHoleInfo& hole : holes) {
        while (slots[at].IsLive()) ++at;
        slots[at].version = hole.version;
        slots[at++].nextFree = hole.nextFree == cNone ? spare : hole.nextFree;
    }

    const int32_t nextFree = holes.empty() ? spare : momento.nextFree;
    size_t unseen = slots.size() - entries.size();
    int32_t free = nextFree;
    for (; free != cNone && unseen > 0; --unseen) free = slots[CheckIndex(free, CountOf(slots))].nextFree;
    if (free != cNone || unseen > 0)
        throw InvalidOperationException("The free slots of a saved id map don't form one chain.");

    _slots.swap(slots);
    _index.reset();
    _nextFree = nextFree;
    _count = static_cast<int32_t>(entries.size());
}

} // namespace Qz::Core::Collections
