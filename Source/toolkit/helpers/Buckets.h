#pragma once
// Finds the bucket that a value belongs to, given the ascending bounds between buckets, and converts sequences to
// strings.
//
//     Bucket(std::vector{10, 20, 30}, 15) == 1       // the number of bounds that are <= 15
//     ToStrings(players)                             // "<null>" for null elements
#include "runtime/text/Text.h"
#include "runtime/types/Value.h"
#include "toolkit/queries/Queries.h"

namespace Qz::Core {

template<class L, class T, class Compare = Algorithms::NaturalOrder>
int32_t Bucket(const L& bounds, const T& value, const Compare& compare = {}) {
    const int32_t next = FindIndex(bounds, [&](const auto& bound) { return compare(value, bound) < 0; });
    return next < 0 ? CountOf(bounds) : next;
}

template<class S> Array<std::string> ToStrings(S&& source) {
    return Transform(std::forward<S>(source), [](const auto& element) -> std::string {
        if constexpr (std::same_as<decltype(element), const Value&>) {
            if (element.IsEmpty()) return "<null>";
        } else if constexpr (
            requires { element == nullptr && !element; } || requires { element.has_value(); }) {
            if (!element) return "<null>";
        }
        return TextOf(element);
    });
}

} // namespace Qz::Core
