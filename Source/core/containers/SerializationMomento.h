#pragma once
// The serialized form of an IdMap. A restored map assigns the same ids as the saved one would have.
#include "runtime/types/Array.h"
#include "runtime/types/Describe.h"

#include <cstdint>
#include <optional>

namespace Qz::Core::Collections {

// A free slot. Its index isn't stored: the free slots are the indexes without an entry, in ascending order.
struct SerializationHoleInfo {
    int32_t nextFree = -1; // the next slot in the free list, or -1
    uint32_t version = 0;

    bool operator==(const SerializationHoleInfo&) const = default;
    static void Describe(DescriptionOf<SerializationHoleInfo>& type) {
        type.Field("NextFree", &SerializationHoleInfo::nextFree);
        type.Field("Version", &SerializationHoleInfo::version);
    }
};

template<class V> struct SerializationEntryInfo {
    uint32_t index = 0;
    uint32_t version = 0;
    V value{};

    static void Describe(DescriptionOf<SerializationEntryInfo>& type) {
        type.Field("Index", &SerializationEntryInfo::index);
        type.Field("Version", &SerializationEntryInfo::version);
        type.Field("Value", &SerializationEntryInfo::value);
    }
};

// If the map never had any slots, both lists are absent.
template<class V> struct SerializationMomento {
    int32_t nextFree = 0; // the first slot in the free list, or -1
    std::optional<Array<SerializationHoleInfo>> freeList;
    std::optional<Array<SerializationEntryInfo<V>>> entries;

    static void Describe(DescriptionOf<SerializationMomento>& type) {
        type.Field("NextFree", &SerializationMomento::nextFree);
        type.Field("FreeList", &SerializationMomento::freeList);
        type.Field("Entries", &SerializationMomento::entries);
    }
};

} // namespace Qz::Core::Collections
