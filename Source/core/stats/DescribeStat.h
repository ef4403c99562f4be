#pragma once
// Describes the common features of stat values: a default constructor for loading, change notifications, and the
// conversion to the current number. Include this header only in the .cpp files of stat values.
#include "core/conversion/TypeUtil.h"
#include "core/utilities/IQzBindable.h"
#include "runtime/types/Describe.h"

namespace Qz::Core::Math {

template<class Self> void DescribeStat(DescriptionOf<Self>& type) {
    type.template Implements<IQzBindableOf<Ref<Self>>>();
    type.template Constructor<>();
    if constexpr (requires { &Self::SetCurrent; })
        type.Property("Current", &Self::Current, &Self::SetCurrent);
    else
        type.Property("Current", &Self::Current);
    type.Implicit([](const Ref<Self>& stat) { return stat->Current(); }).Mark(TypeExtensions::StandsForNumber{});
}

} // namespace Qz::Core::Math
