#pragma once
// Lists that can be used as dictionary keys:
//
//     Dictionary<KeyCollection<int32_t>, Recipe> byTurns;               // {1, 2} and {2, 1} are different keys
//     Dictionary<UnorderedKeyCollection<int32_t>, Recipe> bySet;        // {1, 2} and {2, 1} are the same key
#include "core/hashing/FNVHasher.h"
#include "toolkit/helpers/SetComparison.h"

#include <algorithm>
#include <vector>

namespace Qz::Core {

template<class T, class TList = std::vector<T>> class KeyCollection {
public:
    explicit KeyCollection(TList collection) : _collection(std::move(collection)) {}

    bool operator==(const KeyCollection&) const = default;
    int32_t GetHashCode() const { return Hashing::FNVHasher::Create().Combine(_collection).Hash(); }

private:
    TList _collection;
};
template<class TList> KeyCollection(TList) -> KeyCollection<typename TList::value_type, TList>;

template<class T, class TList = std::vector<T>> class UnorderedKeyCollection {
public:
    explicit UnorderedKeyCollection(TList collection) : _collection(std::move(collection)) {}

    bool operator==(const UnorderedKeyCollection& other) const {
        return HasSameElements(_collection, other._collection);
    }
    int32_t GetHashCode() const {
        std::vector<int32_t> hashes;
        for (const T& element : _collection) hashes.push_back(Hashing::FNVHasher::HashOfPart(element));
        std::ranges::sort(hashes);
        return Hashing::FNVHasher::Create().Combine(hashes).Hash();
    }

private:
    TList _collection;
};
template<class TList> UnorderedKeyCollection(TList) -> UnorderedKeyCollection<typename TList::value_type, TList>;

} // namespace Qz::Core
