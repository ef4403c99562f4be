#pragma once
// Filters and sorts the options of a selection screen, and reports each stage.
//
//     SortAndFilterHelper<PortraitOptionModel> helper(options, [&](FilterSortEventType stage, const auto& output) {
//         if (stage == FilterSortEventType::Complete) Show(output);
//     });
//     helper.SetFilterSortProvider<AlphabeticalPortraitOptionSortAndFilterProvider<PortraitOptionModel>>()
//         .RefreshFilterAndSort();
//
// A provider lists the available filters and sort orders for one kind of option. Only the first of each is used.
// SortOrders.h contains the game's providers.
#include "content/Names.h"
#include "runtime/objects/Ref.h"

#include <algorithm>
#include <compare>
#include <functional>
#include <vector>

namespace Brackwen::Client {

enum class FilterSortEventType : int32_t { PreSort, Filter, Sort, Complete };
enum class SortDirectionEnum : int32_t { Ascending, Descending };

template<class T> struct FilterSortProvider {
    using Items = std::vector<Ref<T>>;
    struct SortStrategy {
        std::function<std::weak_ordering(const T&, const T&)> Compare; // options that compare `less` come first
        std::function<std::string(const T&)> Label;                    // the option's name
    };
    std::vector<std::function<Items(const Items&)>> Filters{[](const Items& all) { return all; }};
    std::vector<SortStrategy> SortStrategies;
};

template<class T> class SortAndFilterHelper {
public:
    using Items = std::vector<Ref<T>>;
    using Handler = std::function<void(FilterSortEventType, const Items& output)>;

    SortAndFilterHelper(Items input, Handler onFilterAndSort)
        : _input(std::move(input)), _handler(std::move(onFilterAndSort)) {}

    SortDirectionEnum SortDirection = SortDirectionEnum::Ascending;

    template<class Provider> SortAndFilterHelper& SetFilterSortProvider() {
        _provider = Provider();
        return *this;
    }
    void SetFilterList(Items input, bool shouldRefresh) {
        _input = std::move(input);
        if (shouldRefresh) RefreshFilterAndSort();
    }

    void RefreshFilter() {
        _output = _provider.Filters.at(0)(_input);
        CallHandler(FilterSortEventType::Filter);
    }
    void RefreshSort() {
        CallHandler(FilterSortEventType::PreSort);
        const auto& compare = _provider.SortStrategies.at(0).Compare;
        std::ranges::stable_sort(_output, [&](const Ref<T>& a, const Ref<T>& b) {
            return SortDirection == SortDirectionEnum::Ascending ? compare(*a, *b) < 0 : compare(*b, *a) < 0;
        });
        CallHandler(FilterSortEventType::Sort);
    }
    void RefreshFilterAndSort() {
        RefreshFilter();
        RefreshSort();
        CallHandler(FilterSortEventType::Complete);
    }

private:
    void CallHandler(FilterSortEventType stage) const {
        if (_handler) _handler(stage, _output);
    }

    FilterSortProvider<T> _provider;
    Items _input, _output;
    Handler _handler;
};

} // namespace Brackwen::Client
