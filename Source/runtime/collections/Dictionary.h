#pragma once
// A dictionary that iterates in insertion order. New keys always come last, even after others were removed.
//
//     Dictionary<std::string, int> coins{{"Ann", 5}};
//     coins.Add("Bob", 3);                          // throws ArgumentException if "Bob" exists; TryAdd returns false
//     coins["Cat"] += 2;                            // inserts "Cat" with 0 first if it doesn't exist
//     if (int* count = coins.Find("Ann")) --*count;
//     coins.At("Dan");                              // throws KeyNotFoundException
//     for (auto& [name, count] : coins) …
//
// If entries are added or removed during an iteration, the next step throws InvalidOperationException. Use RemoveWhere,
// or leave the loop immediately. References to values are valid until an entry is added or removed: in `coins["Ann"] =
// coins["Cat"]`, adding Ann may invalidate the reference to Cat's value.
#include "runtime/collections/HashTable.h"
#include "runtime/types/Value.h"

#include <concepts>
#include <initializer_list>
#include <tuple>

namespace Qz {

template<class K, class V, class H = Hasher, class E = Equality>
class Dictionary : public HashTable<K, std::pair<const K, V>, H, E> {
public:
    Dictionary() = default;
    Dictionary(std::initializer_list<std::pair<const K, V>> entries) {
        for (const auto& [key, value] : entries) Add(key, value);
    }

    V* Find(KeyView<K> key) { return const_cast<V*>(std::as_const(*this).Find(key)); }
    const V* Find(KeyView<K> key) const {
        uint32_t at = this->IndexOf(key, this->HashOfKey(key));
        return at == HashIndex::cNone ? nullptr : &this->EntryAt(at).second;
    }

    V& At(KeyView<K> key) { return const_cast<V&>(std::as_const(*this).At(key)); }
    const V& At(KeyView<K> key) const {
        const V* value = Find(key);
        if (!value) RaiseKeyNotFound();
        return *value;
    }

    V& Add(K key, V value) {
        uint32_t hash = this->HashOfKey(key);
        if (this->IndexOf(key, hash) != HashIndex::cNone) RaiseDuplicateKey();
        return this->Append(hash, std::move(key), std::move(value)).second;
    }
    // Returns false, and keeps the old value, if the key already exists.
    bool TryAdd(K key, V value) {
        uint32_t hash = this->HashOfKey(key);
        if (this->IndexOf(key, hash) != HashIndex::cNone) return false;
        this->Append(hash, std::move(key), std::move(value));
        return true;
    }
    V& operator[](KeyView<K> key) {
        uint32_t hash = this->HashOfKey(key);
        uint32_t at = this->IndexOf(key, hash);
        if (at != HashIndex::cNone) return this->EntryAt(at).second;
        K added(key); // copied first, because `key` may refer to an entry of this dictionary
        return this->Append(hash, std::piecewise_construct, std::forward_as_tuple(std::move(added)), std::tuple<>())
            .second;
    }

    // Returns whether both dictionaries have the same keys with equal values, in any order.
    bool operator==(const Dictionary& other) const
        requires HasEquality<V>
    {
        if (this->Count() != other.Count()) return false;
        for (const auto& [key, value] : *this) {
            const V* counterpart = other.Find(key);
            if (!counterpart || !AreEqual(value, *counterpart)) return false;
        }
        return true;
    }
};

// Many types have members of this type, so its storage is compiled once, in Dictionary.cpp.
extern template struct StorageOf<Dictionary<std::string, std::string>>;

} // namespace Qz
