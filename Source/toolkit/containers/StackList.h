#pragma once
// Lists for the few elements that an operation needs at a time.
//
//     StackList_10<Ref<Player>> players;     // allocates nothing for up to ten elements
//     StackList<Ref<Player>> none;           // allocates nothing while it is empty
#include "core/containers/DynamicArray.h"

#include <boost/container/small_vector.hpp>

namespace Qz::Core::Collections {

template<class T> class StackList_10 : public ArrayOver<T, boost::container::small_vector<T, 10>> {
public:
    using ArrayOver<T, boost::container::small_vector<T, 10>>::ArrayOver;
};

template<class T> using StackList = DynamicArray<T>;

} // namespace Qz::Core::Collections
