#pragma once
// Additional operations on dictionaries:
//
//     int32_t level = GetOrDefault(levels, name, 1);
//     Room& room = GetOrCreate(rooms, id, [&] { return Room(id); });
//     RemoveAll(players, [](const std::string& name, const Player& p) { return p.hasLeft; });
//
// TryGetValue and GetOrDefault also accept a list and an index.
#include "core/queries/Cursors.h"
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"
#include "runtime/objects/Ref.h"

#include <vector>

namespace Qz::Core {

// Returns a pointer to the value at a key or index, or null if there is none.
template<class D, class Key> const auto* TryGetValue(const D& source, const Key& key) {
    if constexpr (IsList<D>)
        return key >= 0 && key < CountOf(source) ? &source[key] : nullptr;
    else
        return source.Find(key);
}

template<class D, class Key>
using ValueUnder = std::remove_cvref_t<decltype(*TryGetValue(std::declval<const D&>(), std::declval<const Key&>()))>;

template<class D, class Key>
ValueUnder<D, Key> GetOrDefault(const D& source, const Key& key,
                                std::type_identity_t<ValueUnder<D, Key>> otherwise = {}) {
    const auto* value = TryGetValue(source, key);
    return value ? *value : std::move(otherwise);
}

template<class K, class V, class H, class E, class Factory>
V& GetOrCreate(Dictionary<K, V, H, E>& dictionary, KeyView<K> key, const Factory& factory) {
    if (V* found = dictionary.Find(key)) return *found;
    V made = factory(); // called before the entry is added, because the factory may change the dictionary
    return dictionary[key] = std::move(made);
}
// A missing value is default-constructed. For a Ref, a new object is created.
template<class K, class V, class H, class E> V& GetOrCreate(Dictionary<K, V, H, E>& dictionary, KeyView<K> key) {
    return GetOrCreate(dictionary, key, [] {
        if constexpr (requires { typename V::Target; })
            return New<typename V::Target>();
        else
            return V();
    });
}

// Adds the entries of `others` whose keys aren't in `dictionary`.
template<class D> D& Merge(D& dictionary, const D& others) {
    for (const auto& [key, value] : others) dictionary.TryAdd(key, value);
    return dictionary;
}

// Subtracts `amount` from a counter, and returns the new value, or nothing if there is no such counter. A counter that
// drops to 0 or below is removed, unless `removesUsedUp` is false.
template<class D, class Key>
std::optional<int32_t> Decrement(D& counters, const Key& key, int32_t amount = 1, bool removesUsedUp = true) {
    int32_t* counter = counters.Find(key);
    if (!counter) return std::nullopt;
    const int32_t left = *counter -= amount;
    if (left <= 0 && removesUsedUp) counters.Remove(key);
    return left;
}

// Removes all matching entries, and returns their number. The predicate is called for all entries first. The matches
// are then removed in reverse order.
template<class K, class V, class H, class E, class Predicate>
int32_t RemoveAll(Dictionary<K, V, H, E>& dictionary, const Predicate& predicate) {
    std::vector<K> keys;
    for (const auto& [key, value] : std::as_const(dictionary))
        if (predicate(key, value)) keys.push_back(key);
    for (size_t i = keys.size(); i-- > 0;) dictionary.Remove(keys[i]);
    return static_cast<int32_t>(keys.size());
}

// Removes and returns the oldest element.
template<class T, class H, class E> std::optional<T> TryTake(HashSet<T, H, E>& set) {
    if (set.IsEmpty()) return std::nullopt;
    T taken = *set.begin();
    set.Remove(taken);
    return taken;
}

} // namespace Qz::Core
