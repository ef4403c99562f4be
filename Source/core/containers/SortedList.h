#pragma once
// A dictionary whose entries are sorted by key, in ascending order.
//
//     SortedList<int32_t, Ref<Offer>> byPriority;
//     byPriority.Add(3, offer);                          // throws ArgumentException if the key exists
//     if (const Ref<Offer>* offer = byPriority.Find(3)) …
//     for (const auto& [priority, offer] : byPriority) …
#include "runtime/collections/HashIndex.h"
#include "runtime/types/Describe.h"

#include <map>

namespace Qz::Core::Collections {

template<class K, class V> class SortedList {
public:
    using value_type = std::pair<const K, V>;

    static void Describe(DescriptionOf<SortedList>& type) { type.Namespace("System.Collections.Generic"); }

    int32_t Count() const { return static_cast<int32_t>(_entries.size()); }
    auto begin() const { return _entries.begin(); }
    auto end() const { return _entries.end(); }

    const V* Find(const K& key) const {
        const auto found = _entries.find(key);
        return found == _entries.end() ? nullptr : &found->second;
    }
    V& Add(K key, V value) {
        const auto [entry, isNew] = _entries.emplace(std::move(key), std::move(value));
        if (!isNew) RaiseDuplicateKey();
        return entry->second;
    }
    // Removes the entries for which `condition` is true, and returns their number.
    template<class Condition> int32_t RemoveWhere(const Condition& condition) {
        return static_cast<int32_t>(std::erase_if(_entries, condition));
    }
    void Clear() { _entries.clear(); }

private:
    struct IsBefore {
        bool operator()(const K& a, const K& b) const {
            if constexpr (std::totally_ordered<K>)
                return a < b;
            else
                throw NotSupportedException(TypeOf<K>().FullName() + " has no order.");
        }
    };

    std::map<K, V, IsBefore> _entries;
};

} // namespace Qz::Core::Collections

namespace Qz::Detail {
template<class K, class V> inline constexpr TypeKind cKind<Core::Collections::SortedList<K, V>> = TypeKind::Collection;
} // namespace Qz::Detail
