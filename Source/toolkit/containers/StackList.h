#pragma once
// Lists for a few temporary elements.
//
//     StackList_10<Ref<Player>> players;     // no heap allocation for up to ten elements
//     StackList<Ref<Player>> none;           // no heap allocation while empty
#include "core/containers/DynamicArray.h"

#include <boost/container/small_vector.hpp>

namespace Qz::Core::Collections {

template<class T> class StackList_10 : public ArrayOver<T, boost::container::small_vector<T, 10>> {
public:
    using ArrayOver<T, boost::container::small_vector<T, 10>>::ArrayOver;
};

template<class T> using StackList = DynamicArray<T>;

} // namespace Qz::Core::Collections
