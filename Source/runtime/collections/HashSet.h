#pragma once
// A set that iterates in insertion order. New elements always come last, even after others were removed.
//
//     HashSet<std::string> seen;
//     if (!seen.Add(name)) return;          // already in the set
//     seen.Contains("Ann");
//     for (const std::string& each : seen) …
//
// If elements are added or removed during an iteration, the next step throws InvalidOperationException. Use
// RemoveWhere, or leave the loop immediately.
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

    // Returns whether both sets have the same elements, in any order.
    bool operator==(const HashSet& other) const {
        if (this->Count() != other.Count()) return false;
        for (const T& element : *this)
            if (!other.Contains(element)) return false;
        return true;
    }
};

} // namespace Qz
