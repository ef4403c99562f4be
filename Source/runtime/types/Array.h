#pragma once
// Array<T>: a std::vector<T> that is called "T[]" in stored data and content. A plain std::vector<T> is called a list
// there.
#include "runtime/types/Equality.h"

namespace Qz {

template<class T> struct Array : std::vector<T> {
    using std::vector<T>::vector;
};

namespace Detail {
template<class T> struct EqualityRule<Array<T>> {
    using List = EqualityRule<std::vector<T>>;
    static constexpr bool cHasEquality = List::cHasEquality;
    static constexpr bool cHasHash = List::cHasHash;
    static bool AreEqual(const Array<T>& left, const Array<T>& right) { return List::AreEqual(left, right); }
    static int32_t Hash(const Array<T>& value) { return List::Hash(value); }
};
} // namespace Detail

} // namespace Qz
