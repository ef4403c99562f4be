#pragma once
// Helpers for sequences that may be null, contain null references, or hold objects of several types.
//
//     for (const Card& card : OrEmpty(hands.Find(player))) …
//     for (const Ref<Quest>& quest : NotNull(quests)) quest->Update();
//     Visit(rewards, [&](const Ref<Coins>& coins) { … }, [&](const Ref<CardPack>& pack) { … });
//     Each(rows, [](const Row& row, int32_t index) { … });
#include "runtime/objects/Ref.h"
#include "toolkit/queries/Queries.h"

namespace Qz::Core {

template<class S> const S& OrEmpty(const S* sequence) {
    static const S sEmpty;
    return sequence ? *sequence : sEmpty;
}

// Accepts a string or another sequence, or a pointer, Ref or optional that may contain one.
template<class S> bool IsNullOrEmpty(const S& sequence) {
    if constexpr (requires { *sequence; })
        return !sequence || !Any(*sequence);
    else
        return !Any(sequence);
}

template<class S> auto NotNull(S&& source) {
    return Where(std::forward<S>(source), [](const auto& element) {
        if constexpr (requires { *element; })
            return static_cast<bool>(element);
        else
            return true; // numbers and other plain values are never null
    });
}

template<class S, class Action> void Each(S&& source, const Action& action) {
    int32_t index = 0;
    for (auto cursor = CursorOver(std::forward<S>(source)); cursor.Next();) action(cursor.Current(), index++);
}

// Folds the elements into one result, starting with `seed`. Returns an empty optional if there are no elements.
template<class S, class Result, class Aggregator>
std::optional<Result> AggregateOrNullable(S&& source, Result seed, const Aggregator& aggregator) {
    auto cursor = CursorOver(std::forward<S>(source));
    if (!cursor.Next()) return std::nullopt;
    do seed = aggregator(std::move(seed), cursor.Current());
    while (cursor.Next());
    return seed;
}
template<class S, class Aggregator> auto AggregateOrNullable(S&& source, const Aggregator& aggregator) {
    using Result = std::remove_cvref_t<decltype(aggregator(ElementOf<S>(), ElementOf<S>()))>;
    return AggregateOrNullable(std::forward<S>(source), Result(), aggregator);
}

// MaxElement and MinElement return the element with the greatest or smallest key: the first one if there are several,
// and a default value if the sequence is empty.
template<class S, class Selector, class Compare = Algorithms::NaturalOrder>
ElementOf<S> MaxElement(S&& source, const Selector& selector, const Compare& compare = {}) {
    return MaxOrDefaultSelected(NotNull(std::forward<S>(source)), selector, compare).first;
}
template<class S, class Selector, class Compare = Algorithms::NaturalOrder>
ElementOf<S> MinElement(S&& source, const Selector& selector, const Compare& compare = {}) {
    return MaxElement(std::forward<S>(source), selector, [&](const auto& a, const auto& b) { return compare(b, a); });
}

namespace Detail {
template<class F> struct HandledBy : HandledBy<decltype(&F::operator())> {};
template<class F, class R, class T> struct HandledBy<R (F::*)(const Ref<T>&) const> {
    using Type = T;
};
template<class F, class R, class T> struct HandledBy<R (F::*)(Ref<T>) const> {
    using Type = T;
};
template<class F, class R, class T> struct HandledBy<R (F::*)(T&) const> {
    using Type = T;
};
} // namespace Detail

// Calls the handler if the element is of the type that the handler accepts, either as a Ref or as a reference. Returns
// whether it was called.
template<class T, class Handler> bool CheckAndVisit(const Ref<T>& element, const Handler& onVisit) {
    const auto wanted = element.template As<typename Detail::HandledBy<Handler>::Type>();
    if (!wanted) return false;
    if constexpr (std::is_invocable_v<const Handler&, decltype(wanted)>)
        onVisit(wanted);
    else
        onVisit(*wanted);
    return true;
}

// Passes each element to the first handler that accepts its type. Returns the number of handled elements.
template<class S, class... Handlers> int32_t Visit(S&& source, const Handlers&... handlers) {
    return Count(std::forward<S>(source),
                 [&](const auto& element) { return (CheckAndVisit(element, handlers) || ...); });
}

} // namespace Qz::Core
