#pragma once
// A set that iterates in the order in which its elements were added: new ones always come last.
//
//     HashSet<std::string> seen;
//     if (!seen.Add(name)) return;          // it was there already
//     seen.Contains("Ann");
//     for (const std::string& each : seen) …
//
// If elements are added or removed during iteration, its next step throws InvalidOperationException; use RemoveWhere,
// or leave the loop immediately.
#include "runtime/collections/HashTable.h"

#include <initializer_list>

namespace Qz {

template<class T, class H = Hasher, class E = Equality> class HashSet : public HashTable<T, T, H, E> {
public:
    HashSet() = default;
    HashSet(std::initializer_list<T> elements) {
        for (const T& element : elements) Add(element);
    }

    bool Add(T element) {
        uint32_t hash = this->HashOfKey(element);
        if (this->IndexOf(element, hash) != HashIndex::cNone) return false;
        this->Append(hash, std::move(element));
        return true;
    }

    // Two sets are equal when they have the same elements, in whatever order.
    bool operator==(const HashSet& other) const {
        if (this->Count() != other.Count()) return false;
        for (const T& element : *this)
            if (!other.Contains(element)) return false;
        return true;
    }
};

} // namespace Qz
