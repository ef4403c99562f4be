#pragma once
// Holds a value of one of two types:
//
//     Either<Command, TimerId> next = command;
//     next.Match([](Command& c) { c.Run(); }, [&](TimerId id) { Fire(id); });     // returns the function's result
//
// A default-constructed Either holds a default value of the second type.
#include "runtime/types/Describe.h"

namespace Qz::Core {

template<class T, class U> class Either {
public:
    Either() = default;
    Either(T left) : _left(std::move(left)), _isLeft(true) {}
    Either(U right) : _right(std::move(right)) {}

    // Return a default value if the Either holds the other type.
    const T& LeftOrDefault() const noexcept { return _left; }
    const U& RightOrDefault() const noexcept { return _right; }

    // Calls the function for the type that is held. The result of `onRight` must be convertible to that of `onLeft`.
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
