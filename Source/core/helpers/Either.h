#pragma once
// One of two things:
//
//     Either<Command, TimerId> next = command;
//     next.Match([](Command& c) { c.Run(); }, [&](TimerId id) { Fire(id); });     // gives what the one it calls gives
//
// Without a value it is the right one, as zero.
#include "runtime/types/Describe.h"

namespace Qz::Core {

template<class T, class U> class Either {
public:
    Either() = default;
    Either(T left) : _left(std::move(left)), _isLeft(true) {}
    Either(U right) : _right(std::move(right)) {}

    // Of the two values, the one that isn't there reads as zero.
    const T& LeftOrDefault() const noexcept { return _left; }
    const U& RightOrDefault() const noexcept { return _right; }

    // Both functions must give the same, or the second something that the first's result can be made of.
    template<class OnLeft, class OnRight> auto Match(const OnLeft& onLeft, const OnRight& onRight) {
        return Match(*this, onLeft, onRight);
    }
    template<class OnLeft, class OnRight> auto Match(const OnLeft& onLeft, const OnRight& onRight) const {
        return Match(*this, onLeft, onRight);
    }

    bool operator==(const Either&) const = default;

    static void Describe(DescriptionOf<Either>& type) {
        type.template Constructor<T>({"left"});
        type.template Constructor<U>({"right"});
        type.Field("_left", &Either::_left);
        type.Field("_right", &Either::_right);
        type.Field("_isLeft", &Either::_isLeft);
    }

private:
    template<class Self, class OnLeft, class OnRight>
    static auto Match(Self& self, const OnLeft& onLeft, const OnRight& onRight) -> decltype(onLeft(self._left)) {
        if (self._isLeft) return onLeft(self._left);
        return onRight(self._right);
    }

    T _left{};
    U _right{};
    bool _isLeft = false;
};

} // namespace Qz::Core
