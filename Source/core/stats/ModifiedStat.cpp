#include "core/stats/ModifiedStat.h"

#include "core/stats/DescribeStat.h"

namespace Qz::Core::Math {

template<class Modified>
ModifiedStat<Modified>::ModifiedStat(Number min, Number max, Number baseValue, std::span<const EAccumulatorOp> ops)
    : _value(New<Modified>(baseValue, ops)), _min(min), _max(max) {
    PostDeserialize();
    RememberCurrent();
}

template<class Modified> typename Modified::Number ModifiedStat<Modified>::Current() const {
    const Number value = _value->Current();
    return value <= _min ? _min : value < _max ? value : _max;
}

template<class Modified> void ModifiedStat<Modified>::OnValueChanged(const Ref<Modified>&) {
    const Number current = Current();
    if (current == _cachedCurrent) return;
    _cachedCurrent = current;
    DoChanged();
}

template<class Modified> template<class Self> void ModifiedStat<Modified>::DescribeTo(DescriptionOf<Self>& type) {
    DescribeStat(type);
    type.template Implements<IValueAccessorClamped<Number>>();
    type.Field("_value", &ModifiedStat::_value);
    type.Field("Min", &ModifiedStat::_min);
    type.Field("Max", &ModifiedStat::_max);
    type.Field("_cachedCurrent", &ModifiedStat::_cachedCurrent);
    type.Property("RawValue", &ModifiedStat::RawValue);
    type.Method("PostDeserialize", &ModifiedStat::PostDeserialize);
}

void FModifiedStat::Describe(DescriptionOf<FModifiedStat>& type) { DescribeTo(type); }
void IModifiedStat::Describe(DescriptionOf<IModifiedStat>& type) { DescribeTo(type); }

template class ModifiedStat<FModified>;
template class ModifiedStat<IModified>;

} // namespace Qz::Core::Math
