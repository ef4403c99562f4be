#include "core/stats/ClampedValue.h"

#include "core/algorithms/Sorting.h"
#include "core/stats/DescribeStat.h"

#include <algorithm>

namespace Qz::Core::Math {

template<class T> static T Clamp(T number, T min, T max) { return std::min(std::max(number, min), max); }

template<class T>
ClampedValue<T>::ClampedValue(T min, T max, T current) : _min(min), _max(max), _current(Clamp(current, min, max)) {}

template<class T> void ClampedValue<T>::SetMin(T min) {
    if (min == _min) return;
    _min = min;
    _current = std::max(_current, min);
    DoChanged();
}

template<class T> void ClampedValue<T>::SetMax(T max) {
    if (max == _max) return;
    _max = max;
    _current = std::min(_current, max);
    DoChanged();
}

template<class T> void ClampedValue<T>::Set(T min, T max, T current) {
    current = Clamp(current, min, max);
    if (min == _min && max == _max && current == _current) return;
    _min = min;
    _max = max;
    _current = current;
    DoChanged();
}

template<class T> int32_t ClampedValue<T>::CompareTo(const ValueView& other) const {
    return Algorithms::NaturalOrder()(_current, other.As<T>());
}

template<class T> template<class Self> void ClampedValue<T>::DescribeTo(DescriptionOf<Self>& type) {
    DescribeStat(type);
    type.template Implements<IValueAccessorClamped<T>>();
    type.Field("_min", &ClampedValue::_min);
    type.Field("_max", &ClampedValue::_max);
    type.Field("_current", &ClampedValue::_current);
    type.Property("Min", &ClampedValue::Min, &ClampedValue::SetMin);
    type.Property("Max", &ClampedValue::Max, &ClampedValue::SetMax);
    type.Method("Set", &ClampedValue::Set, {"min", "max", "current"});
}

void FClamped::Describe(DescriptionOf<FClamped>& type) { DescribeTo(type); }
void IClamped::Describe(DescriptionOf<IClamped>& type) { DescribeTo(type); }

template class ClampedValue<FixedPointNumber>;
template class ClampedValue<int32_t>;

} // namespace Qz::Core::Math
