#include "core/stats/PrioritizedValue.h"

#include "core/stats/DescribeStat.h"

namespace Qz::Core::Math {

template<class T>
Ref<PrioritizedQuantityOf<T>> PrioritizedValue<T>::Prioritize(T amount, int32_t priority,
                                                              const Ref<WeakToken>& removalToken) {
    const Ref<Quantity> quantity = New<Quantity>(amount);
    _prioritizedValues.Add(priority, quantity);
    if (removalToken)
        removalToken->Add(
            {this, quantity, [](PrioritizedValue& self, Quantity& entry) { self.Remove(RefTo(&entry)); }});
    DoChanged();
    return quantity;
}

template<class T> void PrioritizedValue<T>::Remove(const Ref<PrioritizedQuantity>& quantity) {
    if (_prioritizedValues.RemoveWhere([&](const auto& entry) { return entry.second == quantity; }) > 0) DoChanged();
}

template<class T> T PrioritizedValue<T>::Current() const {
    if (Empty())
        throw InvalidOperationException("Can't access 'Current' of prioritized value " + this->GetType().FullName() +
                                        " with no members.");
    if (_dirty) {
        _cachedValue = std::prev(_prioritizedValues.end())->second.template Cast<Quantity>()->Amount;
        _dirty = false;
    }
    return _cachedValue;
}

template<class T> void PrioritizedQuantityOf<T>::Describe(DescriptionOf<PrioritizedQuantityOf>& type) {
    type.template Base<PrioritizedQuantity>();
    type.template Constructor<>();
    type.Field("Amount", &PrioritizedQuantityOf::Amount);
}

template<class T> template<class Self> void PrioritizedValue<T>::DescribeTo(DescriptionOf<Self>& type) {
    DescribeStat(type);
    type.Field("_prioritizedValues", &PrioritizedValue::_prioritizedValues);
    type.Field("_dirty", &PrioritizedValue::_dirty);
    type.Field("_cachedValue", &PrioritizedValue::_cachedValue);
    type.Property("Empty", &PrioritizedValue::Empty);
}

void FPrioritizedValue::Describe(DescriptionOf<FPrioritizedValue>& type) { DescribeTo(type); }
void IPrioritizedValue::Describe(DescriptionOf<IPrioritizedValue>& type) { DescribeTo(type); }

template void PrioritizedQuantityOf<Param<0>>::Describe(DescriptionOf<PrioritizedQuantityOf>&);
template void PrioritizedQuantityOf<FixedPointNumber>::Describe(DescriptionOf<PrioritizedQuantityOf>&);
template void PrioritizedQuantityOf<int32_t>::Describe(DescriptionOf<PrioritizedQuantityOf>&);
template class PrioritizedValue<FixedPointNumber>;
template class PrioritizedValue<int32_t>;

} // namespace Qz::Core::Math
