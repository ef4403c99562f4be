#pragma once
// Compares references by the content that they refer to, for sorting. The content class needs a member function
// `int32_t CompareTo(const T* other) const`.
//
//     Algorithms::MergeSort(tables, ProtoRefOrder());
//
// A reference to missing content is treated as null. No program uses this header yet.
#include "content/ProtoRef.h"

namespace Qz::DeferredSim {

struct ProtoRefOrder {
    template<class T> int32_t operator()(const ProtoRef<T>& lhs, const ProtoRef<T>& rhs) const {
        const T *left = lhs.Get(), *right = rhs.Get();
        if (left) return left->CompareTo(right);
        return right ? -right->CompareTo(nullptr) : 0;
    }
};

} // namespace Qz::DeferredSim
