#include "screens/ui/sorting/SortOrders.h"

#include "screens/binding/Models.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace Brackwen::Client {

namespace {

class OptionModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<OptionModel>& type) { type.Base<NamedModelCollection>(); }
    OptionModel(const char* name, bool isOwned, bool hasSeen, int32_t acquired)
        : FriendlyName(name), Owned(isOwned), HasSeen(hasSeen), OrderAcquired(acquired) {}
    Own<StringModel> FriendlyName;
    Own<BoolModel> Owned, HasSeen;
    int32_t OrderAcquired;
};
class AmountModel final : public NamedModelCollection {
public:
    static void Describe(DescriptionOf<AmountModel>& type) { type.Base<NamedModelCollection>(); }
    explicit AmountModel(int32_t amount) : FriendlyName(std::to_string(amount)), Owned(0, 100, amount) {}
    Own<StringModel> FriendlyName;
    Own<BoundedNumberModel> Owned;
};

template<template<class> class Provider, class T> std::vector<std::string> Sorted(const std::vector<Ref<T>>& options) {
    std::vector<FilterSortEventType> stages;
    std::vector<std::string> names;
    SortAndFilterHelper<T> helper(options, [&](FilterSortEventType stage, const auto& output) {
        stages.push_back(stage);
        names.clear();
        for (const Ref<T>& each : output) names.push_back(each->FriendlyName->Value());
    });
    helper.template SetFilterSortProvider<Provider<T>>().RefreshFilterAndSort();
    using enum FilterSortEventType;
    EXPECT_THAT(stages, ElementsAre(Filter, PreSort, Sort, Complete));
    return names;
}

} // namespace

TEST(SortAndFilter, OwnedOptionsComeFirst) {
    const std::vector<Ref<OptionModel>> options{
        New<OptionModel>("Bee", true, true, 3), New<OptionModel>("Zed", true, false, 1),
        New<OptionModel>("Ant", false, false, 9), New<OptionModel>("Cat", true, true, 7)};
    EXPECT_THAT(Sorted<AlphabeticalPortraitOptionSortAndFilterProvider>(options),
                ElementsAre("Zed", "Bee", "Cat", "Ant"));
    EXPECT_THAT(Sorted<OrderAcquiredPortraitItemSortAndFilterProvider>(options),
                ElementsAre("Zed", "Cat", "Bee", "Ant"));
    const std::vector<Ref<AmountModel>> amounts{New<AmountModel>(10), New<AmountModel>(0), New<AmountModel>(25)};
    EXPECT_THAT(Sorted<ResourceSortAndFilterProvider>(amounts), ElementsAre("25", "10", "0"));
}

} // namespace Brackwen::Client
