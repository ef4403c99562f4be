#pragma once
// Selects items whose total size is within a limit:
//
//     std::vector<std::pair<Asset, int64_t>> kept = GetPackingSubset(assets, cacheSize);
//
// If all items fit, they are returned in the given order. Otherwise, items are added from the largest to the smallest,
// and those that no longer fit are skipped. Items of the same size keep their order.
#include "core/algorithms/Sorting.h"
#include "runtime/numbers/Checked.h"

#include <cstdint>
#include <utility>
#include <vector>

namespace Qz::Core {

template<class T>
std::vector<std::pair<T, int64_t>> GetPackingSubset(std::vector<std::pair<T, int64_t>> items, int64_t limit) {
    Int128 total = 0;
    for (const auto& [item, size] : items) total += size;
    if (total <= limit) return items;

    Algorithms::MergeSort(items,
                          [](const auto& a, const auto& b) { return (a.second < b.second) - (a.second > b.second); });
    total = 0;
    std::erase_if(items, [&](const auto& item) {
        if (total + item.second > limit) return true;
        total += item.second;
        return false;
    });
    return items;
}

} // namespace Qz::Core
