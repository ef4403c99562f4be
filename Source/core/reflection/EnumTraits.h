#pragma once
// The values of an enumeration, and the range that they span.
//
//     for (const Enumerator& each : EnumTraits<Suit>::Values()) …
//     EnumTraits<Suit>::MaxValue()
#include "runtime/types/Members.h"

#include <algorithm>

namespace Qz::Core {

template<class E> struct EnumTraits {
    static_assert(std::is_enum_v<E>);

    static std::span<const Enumerator> Values() { return TypeOf<E>().Enumerators(); } // in the order of declaration
    static bool IsEmpty() { return Values().empty(); }
    // Return 0 for an enumeration without values. Throw OverflowException if a value doesn't fit in an int64_t.
    static int64_t MinValue() { return Range().first; }
    static int64_t MaxValue() { return Range().second; }

private:
    static std::pair<int64_t, int64_t> Range() {
        if (IsEmpty()) return {};
        const auto [min, max] =
            std::minmax_element(Values().begin(), Values().end(),
                                [](const Enumerator& a, const Enumerator& b) { return a.value < b.value; });
        if (std::same_as<std::underlying_type_t<E>, uint64_t> && min->value < 0) throw OverflowException();
        return {min->value, max->value};
    }
};

} // namespace Qz::Core
