#pragma once
// Shuffles lists and picks random elements, with the same results on client and server.
//
//     Shuffle(*sim->Random(), cards);
//     const Prize* prize = QzUtils::PickRandom(prizes, *random, [](const Prize& prize) { return prize.weight; });
//
// Picking an element generates one random number, or none if the list is empty. Shuffling n elements generates n - 1.
#include "runtime/numbers/Checked.h"
#include "simulation/random/IRandomNumberGenerator.h"

#include <utility>

namespace Qz::DeferredSim {

template<class List> void Shuffle(IRandomNumberGenerator& generator, List& list) {
    using std::swap;
    const auto last = static_cast<int32_t>(list.size()) - 1;
    for (int32_t at = 0; at < last; ++at) {
        const int32_t other = generator.Range(at, last);
        if (other != at) swap(list[at], list[other]);
    }
}

namespace QzUtils {

// Returns the index of a random element, or -1 if no element has a weight. Elements with a higher weight are more
// likely. Throws OverflowException if the sum of the weights doesn't fit into an int32_t.
template<class List, class WeightOf>
int32_t RandomIndexByWeight(const List& items, IRandomNumberGenerator& generator, const WeightOf& weightOf) {
    if (items.begin() == items.end()) return -1;
    int32_t total = 0;
    for (const auto& item : items) total = CheckedAdd<int32_t>(total, weightOf(item));
    const int32_t drawn = generator.Range(1, total);
    int32_t index = 0, sum = 0;
    for (const auto& item : items) {
        sum += weightOf(item);
        if (sum >= drawn) return index;
        ++index;
    }
    return -1;
}

// Returns a random element, or null if no element has a weight. Elements with a higher weight are more likely.
template<class List, class WeightOf>
auto PickRandom(const List& items, IRandomNumberGenerator& generator, const WeightOf& weightOf)
    -> const std::remove_reference_t<decltype(*items.begin())>* {
    int32_t index = RandomIndexByWeight(items, generator, weightOf);
    if (index < 0) return nullptr;
    auto item = items.begin();
    for (; index > 0; --index) ++item;
    return &*item;
}

} // namespace QzUtils

} // namespace Qz::DeferredSim
