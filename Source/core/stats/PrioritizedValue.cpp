#include "core/stats/PrioritizedValue.h"

#include "core/stats/DescribeStat.h"

#include <algorithm>

namespace Qz::Core::Math {

template<class T>
Ref<PrioritizedQuantity<T>> PrioritizedValue<T>::Prioritize(T amount, int32_t priority,
                                                            const Ref<WeakToken>& removalToken) {
    const Ref<Quantity> quantity = _prioritizedValues.Add(priority, New<Quantity>(amount));
    if (removalToken)
        removalToken->Add(
            {this, quantity, [](PrioritizedValue& self, Quantity& entry) { self.Remove(RefTo(&entry)); }});
    DoChanged();
    return quantity;
}

template<class T> void PrioritizedValue<T>::Remove(const Ref<Quantity>& quantity) {
    if (_prioritizedValues.RemoveWhere([&](const auto& entry) { return entry.second == quantity; }) > 0) DoChanged();
}

template<class T> T PrioritizedValue<T>::Current() const {
    if (Empty())
        throw InvalidOperationException("Can't access 'Current' of prioritized value " + this->GetType().FullName() +
                                        " with no members.");
    if (_dirty) {
        const auto byPriority = [](const auto& a, const auto& b) { return a.first < b.first; };
        _cachedValue =
            std::max_element(_prioritizedValues.begin(), _prioritizedValues.end(), byPriority)->second->Amount;
        _dirty = false;
    }
    return _cachedValue;
}

template<class T> void PrioritizedQuantity<T>::Describe(DescriptionOf<PrioritizedQuantity>& type) {
    type.template Constructor<>();
    type.Field("Amount", &PrioritizedQuantity::Amount);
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

template void PrioritizedQuantity<Param<0>>::Describe(DescriptionOf<PrioritizedQuantity>&);
template void PrioritizedQuantity<FixedPointNumber>::Describe(DescriptionOf<PrioritizedQuantity>&);
template void PrioritizedQuantity<int32_t>::Describe(DescriptionOf<PrioritizedQuantity>&);
template class PrioritizedValue<FixedPointNumber>;
template class PrioritizedValue<int32_t>;

} // namespace Qz::Core::Math
