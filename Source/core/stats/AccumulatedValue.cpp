#include "core/stats/AccumulatedValue.h"

#include "core/stats/DescribeStat.h"

#include <algorithm>

namespace Qz::Core::Math {

void AccumulatedQuantity::Remove() {
    if (Ref<AccumulatedValueBase> parent = Parent()) parent->Remove(RefTo(this));
}

void AccumulatedQuantity::AddToRemovalToken(const Ref<WeakToken>& removalToken) {
    if (removalToken) removalToken->Add({this, &AccumulatedQuantity::Remove});
}

void AccumulatedValueBase::Remove(const Ref<AccumulatedQuantity>& quantity) {
    auto entry = std::find(_accumulatedValues.begin(), _accumulatedValues.end(), quantity);
    if (entry == _accumulatedValues.end()) return;
    _accumulatedValues.erase(entry);
    DoChanged();
}

template<class T>
Ref<AccumulatedQuantityOf<T>> AccumulatedValue<T>::Accumulate(T amount, const Ref<WeakToken>& removalToken) {
    auto quantity = New<AccumulatedQuantityOf<T>>(amount, RefTo(this));
    quantity->AddToRemovalToken(removalToken);
    _accumulatedValues.push_back(quantity);
    DoChanged();
    return quantity;
}

template<class T> std::vector<T> AccumulatedValue<T>::Values() const {
    std::vector<T> amounts;
    for (const Ref<AccumulatedQuantity>& quantity : _accumulatedValues)
        amounts.push_back(quantity.Cast<AccumulatedQuantityOf<T>>()->Amount());
    return amounts;
}

template<class T> void AccumulatedValue<T>::Evaluate() const {
    if (!_dirty) return;
    T total{};
    for (T amount : Values()) total = total + amount;
    _cachedValue = total;
    _dirty = false;
}

template<class T> T ClampedAccumulated<T>::Current() const {
    const T total = UnboundValue();
    return total >= _max ? _max : total > _min ? total : _min;
}

template<class T> void ClampedAccumulated<T>::SetBounds(T min, T max) {
    if (min > _max && max > min) SetMax(max);
    SetMin(min);
    SetMax(max);
}

template<class T> void ClampedAccumulated<T>::SetBound(T& bound, T value) {
    if (value == bound) return;
    bound = value;
    this->DoChanged();
}

AccumulatedQuantity::ParentReference AccumulatedQuantity::GetParentReference() const {
    return Parent() ? New<WeakReference<AccumulatedValueBase>>(_parent) : nullptr;
}
void AccumulatedQuantity::SetParentReference(const ParentReference& parent) {
    _parent = parent ? parent->Target() : nullptr;
}

void AccumulatedQuantity::Describe(DescriptionOf<AccumulatedQuantity>& type) {
    type.Property("_parent", &AccumulatedQuantity::GetParentReference, &AccumulatedQuantity::SetParentReference);
    type.Property("Parent", &AccumulatedQuantity::Parent);
}

template<class T> void AccumulatedQuantityOf<T>::Describe(DescriptionOf<AccumulatedQuantityOf>& type) {
    type.template Base<AccumulatedQuantity>();
    type.template Constructor<>();
    type.Field("Amount", &AccumulatedQuantityOf::_amount);
}

void AccumulatedValueBase::Describe(DescriptionOf<AccumulatedValueBase>& type) {
    type.Field("_accumulatedValues", &AccumulatedValueBase::_accumulatedValues);
    type.Property("Empty", &AccumulatedValueBase::Empty);
}

template<class T> template<class Self> void AccumulatedValue<T>::DescribeTo(DescriptionOf<Self>& type) {
    DescribeStat(type);
    type.template Base<AccumulatedValueBase>();
    type.Field("_cachedValue", &AccumulatedValue::_cachedValue);
    type.Property("Values", &AccumulatedValue::Values);
    type.Method("Evaluate", &AccumulatedValue::Evaluate);
}

template<class T> template<class Self> void ClampedAccumulated<T>::DescribeTo(DescriptionOf<Self>& type) {
    AccumulatedValue<T>::DescribeTo(type);
    type.template Implements<IValueAccessorClamped<T>>();
    type.Field("_min", &ClampedAccumulated::_min);
    type.Field("_max", &ClampedAccumulated::_max);
    type.Property("Min", &ClampedAccumulated::Min, &ClampedAccumulated::SetMin);
    type.Property("Max", &ClampedAccumulated::Max, &ClampedAccumulated::SetMax);
    type.Property("UnboundValue", &ClampedAccumulated::UnboundValue);
    type.Property("IsClamped", &ClampedAccumulated::IsClamped);
    type.Method("SetBounds", &ClampedAccumulated::SetBounds, {"min", "max"});
}

void FAccumulated::Describe(DescriptionOf<FAccumulated>& type) { DescribeTo(type); }
void IAccumulated::Describe(DescriptionOf<IAccumulated>& type) { DescribeTo(type); }
void FClampedAccumulated::Describe(DescriptionOf<FClampedAccumulated>& type) { DescribeTo(type); }
void IClampedAccumulated::Describe(DescriptionOf<IClampedAccumulated>& type) { DescribeTo(type); }

template void AccumulatedQuantityOf<Param<0>>::Describe(DescriptionOf<AccumulatedQuantityOf>&);
template void AccumulatedQuantityOf<FixedPointNumber>::Describe(DescriptionOf<AccumulatedQuantityOf>&);
template void AccumulatedQuantityOf<int32_t>::Describe(DescriptionOf<AccumulatedQuantityOf>&);
template class AccumulatedValue<FixedPointNumber>;
template class AccumulatedValue<int32_t>;
template class ClampedAccumulated<FixedPointNumber>;
template class ClampedAccumulated<int32_t>;

} // namespace Qz::Core::Math
