#pragma once
// Describes what all stat values have in common: a default constructor for loading, reports of changes, and the
// conversion to their current number. Included by their .cpp files.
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
