#pragma once
// The sort orders of selection screens. Options that the player owns come first. The orders accept any model that has
// the members they use.
#include "runtime/text/Collation.h"
#include "screens/ui/sorting/SortAndFilterHelper.h"

namespace Brackwen::Client {

// Sorts true before false.
inline std::weak_ordering CompareFlags(bool a, bool b) { return b <=> a; }
inline std::weak_ordering FirstDifference(std::initializer_list<std::weak_ordering> differences) {
    for (const std::weak_ordering difference : differences)
        if (difference != 0) return difference;
    return std::weak_ordering::equivalent;
}

template<class Option> struct AlphabeticalPortraitOptionSortAndFilterProvider : FilterSortProvider<Option> {
    AlphabeticalPortraitOptionSortAndFilterProvider() {
        this->SortStrategies = {{[](const Option& a, const Option& b) {
                                     return FirstDifference(
                                         {CompareFlags(a.Owned->Value(), b.Owned->Value()),
                                          CompareFlags(!a.HasSeen->Value(), !b.HasSeen->Value()),
                                          CompareNames(a.FriendlyName->Value(), b.FriendlyName->Value())});
                                 },
                                 [](const Option& option) { return option.FriendlyName->Value(); }}};
    }
};

// Owned options come first, then those that the player hasn't seen yet, then the newest.
template<class Option> struct OrderAcquiredPortraitItemSortAndFilterProvider : FilterSortProvider<Option> {
    OrderAcquiredPortraitItemSortAndFilterProvider() {
        this->SortStrategies = {{[](const Option& a, const Option& b) {
                                     return FirstDifference({CompareFlags(a.Owned->Value(), b.Owned->Value()),
                                                             CompareFlags(!a.HasSeen->Value(), !b.HasSeen->Value()),
                                                             b.OrderAcquired <=> a.OrderAcquired});
                                 },
                                 [](const Option& option) { return option.FriendlyName->Value(); }}};
    }
};

// Sorts the largest amount first.
template<class Resource> struct ResourceSortAndFilterProvider : FilterSortProvider<Resource> {
    ResourceSortAndFilterProvider() {
        this->SortStrategies = {{[](const Resource& a, const Resource& b) -> std::weak_ordering {
                                     return b.Owned->Current->AsInt() <=> a.Owned->Current->AsInt();
                                 },
                                 [](const Resource& resource) { return resource.FriendlyName->Value(); }}};
    }
};

template<class Title> struct TitleSortAndFilterProvider : FilterSortProvider<Title> {
    TitleSortAndFilterProvider() {
        this->SortStrategies = {{[](const Title& a, const Title& b) {
                                     return FirstDifference({CompareFlags(a.IsUnlocked->Value(), b.IsUnlocked->Value()),
                                                             CompareNames(a.Title->Value(), b.Title->Value())});
                                 },
                                 [](const Title& title) { return title.Title->Value(); }}};
    }
};

} // namespace Brackwen::Client
