#include "core/stats/IValueAccessorClamped.h"

#include "core/numbers/FixedPointNumber.h"
#include "runtime/types/Describe.h"

namespace Qz::Core::Math {

template<class T> void IValueAccessorClamped<T>::Describe(DescriptionOf<IValueAccessorClamped>& type) {
    type.Property("Min", &IValueAccessorClamped::Min);
    type.Property("Max", &IValueAccessorClamped::Max);
    type.Property("Current", &IValueAccessorClamped::Current);
}

template void IValueAccessorClamped<Param<0>>::Describe(DescriptionOf<IValueAccessorClamped>&);
template void IValueAccessorClamped<FixedPointNumber>::Describe(DescriptionOf<IValueAccessorClamped>&);
template void IValueAccessorClamped<int32_t>::Describe(DescriptionOf<IValueAccessorClamped>&);

} // namespace Qz::Core::Math
