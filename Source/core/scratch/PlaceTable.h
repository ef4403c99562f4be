#pragma once
// A set and a dictionary in which new entries reuse the places of removed ones, starting with the place freed last:
//
//     PlaceSet<char> letters;                // a, b and c added, a removed, d added
//     for (char letter : letters) …          // d, b, c: in order of places. In a HashSet, d is last.
//
// ScratchSet and ScratchDictionary (Scratch.h) are based on these classes, and also reuse memory. As in a HashSet, H
// and E define how the elements of a set are hashed and compared.
#include "runtime/collections/Dictionary.h"

#include <optional>
#include <vector>

namespace Qz::Core::Collections {

template<class K, class Entry, class H = Hasher, class E = Equality> class PlaceTable {
    using Place = std::optional<Entry>; // empty if the place is free

public:
    // Iterates over the entries. Any change to the table invalidates the iterator.
    class Iterator {
    public:
        using At = typename std::vector<Place>::const_iterator;
        Iterator(At at, At end) : _at(at), _end(end) { SkipFree(); }
        const Entry& operator*() const { return **_at; }
        Iterator& operator++() {
            ++_at;
            SkipFree();
            return *this;
        }
        bool operator==(const Iterator& other) const { return _at == other._at; }

    private:
        void SkipFree() {
            while (_at != _end && !*_at) ++_at;
        }
        At _at, _end;
    };

    int32_t Count() const noexcept { return static_cast<int32_t>(_places.size() - _free.size()); }
    bool IsEmpty() const noexcept { return Count() == 0; }
    bool Contains(KeyView<K> key) const { return PlaceOf(key) != HashIndex::cNone; }

    Iterator begin() const { return {_places.begin(), _places.end()}; }
    Iterator end() const { return {_places.end(), _places.end()}; }

    // Returns false if the table doesn't contain the key.
    bool Remove(KeyView<K> key) {
        const uint32_t at = PlaceOf(key);
        if (at == HashIndex::cNone) return false;
        _index.Remove(Spread(key), at);
        [[maybe_unused]] const Place removed = std::exchange(_places[at], {}); // destroyed last: it may use this table
        _free.push_back(at);
        if (IsEmpty()) Clear(); // so that the next entry gets the first place
        return true;
    }
    void Clear() {
        std::vector<Place> cleared; // destroyed last, too
        _places.swap(cleared);
        _free.clear();
        if (_capacity) _index.Clear();
        cleared.clear();
        if (_places.capacity() == 0) _places.swap(cleared); // keeps the memory, unless the table is in use again
    }

protected:
    uint32_t PlaceOf(KeyView<K> key) const {
        if (IsEmpty()) return HashIndex::cNone;
        return _index.Find(Spread(key), [&](uint32_t at) { return E()(KeyOf(*_places[at]), key); });
    }
    Entry& EntryAt(uint32_t place) { return *_places[place]; }

    // Adds an entry. The table mustn't contain its key yet.
    Entry& Put(Entry entry) {
        const uint32_t hash = Spread(KeyOf(entry));
        if (_free.empty()) {
            if (_places.size() == _capacity) Grow();
            _free.push_back(static_cast<uint32_t>(_places.size()));
            _places.emplace_back();
        }
        const uint32_t at = _free.back();
        _free.pop_back();
        _index.Insert(hash, at);
        return _places[at].emplace(std::move(entry));
    }

private:
    static uint32_t Spread(KeyView<K> key) { return HashIndex::Spread(static_cast<int32_t>(H()(key))); }
    static const K& KeyOf(const Entry& entry) {
        if constexpr (std::is_same_v<K, Entry>)
            return entry;
        else
            return entry.first;
    }
    void Grow() {
        _capacity = HashIndex::CapacityFor(_capacity + 1);
        _index = HashIndex(_capacity);
        for (uint32_t at = 0; at < _places.size(); ++at) _index.Insert(Spread(KeyOf(*_places[at])), at);
    }

    std::vector<Place> _places;
    std::vector<uint32_t> _free; // indexes of the free places; the one freed last is at the end
    HashIndex _index;
    uint32_t _capacity = 0; // the number of entries that fit in the index
};

template<class T, class H = Hasher, class E = Equality> class PlaceSet : public PlaceTable<T, T, H, E> {
public:
    // Returns false if the set already contains the element.
    bool Add(T element) {
        if (this->Contains(element)) return false;
        this->Put(std::move(element));
        return true;
    }

    // Returns the set's element that is equal to `element`, or null.
    const T* TryGetValue(KeyView<T> element) {
        const uint32_t at = this->PlaceOf(element);
        return at == HashIndex::cNone ? nullptr : &this->EntryAt(at);
    }
    // Replaces the set's element that is equal to `element`. Returns false if there is none.
    bool TrySetValue(const T& element) {
        const uint32_t at = this->PlaceOf(element);
        if (at == HashIndex::cNone) return false;
        [[maybe_unused]] const T replaced = std::exchange(this->EntryAt(at), element); // destroyed last, as in Remove
        return true;
    }
    void SetValue(const T& element) {
        if (!TrySetValue(element)) this->Put(element);
    }
};

template<class K, class V> class PlaceDictionary : public PlaceTable<K, std::pair<K, V>> {
public:
    // Throws ArgumentException if the key already exists.
    V& Add(const K& key, V value) {
        if (this->Contains(key)) RaiseDuplicateKey();
        return this->Put({key, std::move(value)}).second;
    }

    // Return the value for a key. If there is none, Find returns null, At throws KeyNotFoundException, and operator[]
    // adds a default value.
    V* Find(KeyView<K> key) {
        const uint32_t at = this->PlaceOf(key);
        return at == HashIndex::cNone ? nullptr : &this->EntryAt(at).second;
    }
    V& At(KeyView<K> key) {
        V* value = Find(key);
        if (!value) RaiseKeyNotFound();
        return *value;
    }
    V& operator[](KeyView<K> key) {
        V* value = Find(key);
        return value ? *value : this->Put({K(key), V()}).second;
    }
};

} // namespace Qz::Core::Collections
