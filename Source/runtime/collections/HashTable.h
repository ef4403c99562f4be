#pragma once
// The common base class of dictionaries and sets. It stores the entries contiguously in insertion order, and finds them
// by key with a hash index. Include Dictionary.h or HashSet.h instead.
#include "runtime/collections/HashIndex.h"
#include "runtime/types/Equality.h"

#include <cstddef>
#include <iterator>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Qz {

// The parameter type for key lookups. Strings are looked up as views, without a copy.
template<class K> using KeyView = std::conditional_t<std::is_same_v<K, std::string>, std::string_view, const K&>;

template<class K, class Entry, class H, class E> class HashTable {
    struct Node {
        uint32_t hash = 0; // 0 if the node is unused or its entry was removed
        union {
            Entry entry;
        };
        Node() {}
        ~Node() {}
    };

public:
    // Iterates over the entries in insertion order. Throws InvalidOperationException if entries have been added or
    // removed since the iteration began.
    template<class Element> class Iterator {
    public:
        using iterator_category = std::forward_iterator_tag;
        using value_type = Entry;
        using difference_type = std::ptrdiff_t;
        using pointer = Element*;
        using reference = Element&;

        Iterator() = default;
        Iterator(const HashTable& table, uint32_t at) : _table(&table), _at(at), _version(table._version) {}

        Element& operator*() const {
            CheckVersion();
            return _table->_nodes[_at].entry;
        }
        Element* operator->() const { return &**this; }
        Iterator& operator++() {
            CheckVersion();
            _at = _table->NextFrom(_at + 1);
            return *this;
        }
        Iterator operator++(int) {
            Iterator before = *this;
            ++*this;
            return before;
        }
        bool operator==(const Iterator& other) const { return _at == other._at; }

    private:
        void CheckVersion() const {
            if (_table->_version != _version) [[unlikely]]
                RaiseModifiedDuringIteration();
        }

        const HashTable* _table = nullptr;
        uint32_t _at = 0;
        uint32_t _version = 0;
    };
    using value_type = Entry;
    using iterator = Iterator<std::conditional_t<std::is_same_v<K, Entry>, const Entry, Entry>>;
    using const_iterator = Iterator<const Entry>;

    HashTable() = default;
    HashTable(const HashTable& other) : HashTable() {
        if (other._count == 0) return;
        Reallocate(HashIndex::CapacityFor(other._count));
        for (const Entry& entry : other) Append(HashOfKey(KeyOf(entry)), entry);
    }
    HashTable(HashTable&& other) noexcept { Swap(other); }
    HashTable& operator=(const HashTable& other) { return *this = HashTable(other); }
    HashTable& operator=(HashTable&& given) noexcept {
        HashTable other(std::move(given));
        Swap(other);
        return *this;
    }
    ~HashTable() {
        DestroyEntries();
        if (_nodes) std::allocator<Node>().deallocate(_nodes, _capacity);
    }

    iterator begin() { return {*this, _first}; }
    iterator end() { return {*this, _used}; }
    const_iterator begin() const { return {*this, _first}; }
    const_iterator end() const { return {*this, _used}; }

    int32_t Count() const noexcept { return static_cast<int32_t>(_count); }
    bool IsEmpty() const noexcept { return _count == 0; }
    bool Contains(KeyView<K> key) const { return IndexOf(key, HashOfKey(key)) != HashIndex::cNone; }

    // Returns whether the key existed.
    bool Remove(KeyView<K> key) {
        uint32_t at = IndexOf(key, HashOfKey(key));
        if (at == HashIndex::cNone) return false;
        RemoveAt(at);
        return true;
    }

    // Removes all entries for which `condition` returns true. Returns the number of removed entries.
    template<class Condition> int32_t RemoveWhere(const Condition& condition) {
        uint32_t before = _count;
        for (uint32_t at = 0; at < _used; ++at)
            if (_nodes[at].hash != 0 && condition(std::as_const(_nodes[at].entry))) RemoveAt(at);
        return static_cast<int32_t>(before - _count);
    }

    void Clear() {
        if (_count == 0) return;
        HashTable old(std::move(*this));
        old.DestroyEntries(); // the entries' destructors may use this table; it is already empty
        if (_nodes) return;
        old._index.Clear();
        Swap(old);
    }

protected:
    static uint32_t HashOfKey(KeyView<K> key) { return HashIndex::Spread(static_cast<int32_t>(H{}(key))); }

    uint32_t IndexOf(KeyView<K> key, uint32_t hash) const {
        if (_count == 0) return HashIndex::cNone;
        return _index.Find(hash, [&](uint32_t at) { return E{}(KeyOf(_nodes[at].entry), key); });
    }
    Entry& EntryAt(uint32_t at) const { return _nodes[at].entry; }

    // Adds an entry with a new key. `parts` must not refer to entries of this table.
    template<class... Parts> Entry& Append(uint32_t hash, Parts&&... parts) {
        if (_used == _capacity) CloseGapsOrGrow();
        Node& node = *std::construct_at(&_nodes[_used]);
        std::construct_at(&node.entry, std::forward<Parts>(parts)...);
        node.hash = hash;
        _index.Insert(hash, _used++);
        ++_count;
        ++_version;
        return node.entry;
    }

private:
    static const K& KeyOf(const Entry& entry) {
        if constexpr (std::is_same_v<K, Entry>)
            return entry;
        else
            return entry.first;
    }

    // Moves an entry out of its node, including its key, although keys are const for all other code.
    static Entry TakeOut(Entry& entry) noexcept {
        if constexpr (std::is_same_v<K, Entry>)
            return std::move(entry);
        else
            return Entry(std::move(const_cast<K&>(entry.first)), std::move(entry.second));
    }

    uint32_t NextFrom(uint32_t at) const {
        while (at < _used && _nodes[at].hash == 0) ++at;
        return at;
    }

    void RemoveAt(uint32_t at) {
        Node& node = _nodes[at];
        [[maybe_unused]] Entry removed = TakeOut(node.entry); // destroyed last: its destructor may use this table
        std::destroy_at(&node.entry);
        _index.Remove(node.hash, at);
        node.hash = 0;
        --_count;
        ++_version;
        while (_used > 0 && _nodes[_used - 1].hash == 0) --_used;
        if (at == _first) _first = _count == 0 ? 0 : NextFrom(at);
    }

    void CloseGapsOrGrow() {
        // If at least a quarter of the nodes are gaps, closes the gaps instead of growing. The amortized cost is
        // constant for each removed entry.
        if (_nodes && _count <= _capacity - _capacity / 4)
            Reindex(_nodes);
        else
            Reallocate(HashIndex::CapacityFor(_capacity + 1));
    }

    void Reallocate(uint32_t capacity) {
        HashIndex index(capacity);
        Node* nodes = std::allocator<Node>().allocate(capacity);
        std::swap(_index, index);
        Node* old = _nodes;
        Reindex(nodes);
        if (old) std::allocator<Node>().deallocate(old, _capacity);
        _capacity = capacity;
    }

    // Moves the entries to `target`, closes the gaps of removed entries, and rebuilds the index. `target` may be
    // `_nodes` itself.
    void Reindex(Node* target) noexcept {
        if (target == _nodes) _index.Clear();
        uint32_t filled = 0;
        for (uint32_t at = 0; at < _used; ++at) {
            Node& from = _nodes[at];
            if (from.hash == 0) continue;
            Node& to = target[filled];
            if (&to != &from) {
                std::construct_at(&to);
                std::construct_at(&to.entry, TakeOut(from.entry));
                std::destroy_at(&from.entry);
                to.hash = std::exchange(from.hash, 0);
            }
            _index.Insert(to.hash, filled++);
        }
        _nodes = target;
        _first = 0;
        _used = filled;
    }

    void DestroyEntries() noexcept {
        for (uint32_t at = 0; at < _used; ++at)
            if (_nodes[at].hash != 0) std::destroy_at(&_nodes[at].entry);
        _first = _used = _count = 0;
    }

    void Swap(HashTable& other) noexcept {
        std::swap(_index, other._index);
        std::swap(_nodes, other._nodes);
        std::swap(_capacity, other._capacity);
        std::swap(_first, other._first);
        std::swap(_used, other._used);
        std::swap(_count, other._count);
        // Invalidates the iterators of both tables.
        _version = other._version = (_version > other._version ? _version : other._version) + 1;
    }

    HashIndex _index;
    Node* _nodes = nullptr;
    uint32_t _capacity = 0;
    // The nodes in [_first, _used) hold the entries, with gaps where entries were removed. The first and the last of
    // these nodes are never gaps.
    uint32_t _first = 0;
    uint32_t _used = 0;
    uint32_t _count = 0;
    uint32_t _version = 0;
};

} // namespace Qz
