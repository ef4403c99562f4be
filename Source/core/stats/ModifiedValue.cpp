#include "core/stats/ModifiedValue.h"

#include "core/algorithms/Sorting.h"
#include "core/stats/DescribeStat.h"

namespace Qz::Core::Math {

FixedPointNumber ModifierAccumulator::Apply(FixedPointNumber input) const {
    switch (Operation) {
    case EAccumulatorOp::Add: return input + Accumulation->Current();
    case EAccumulatorOp::Multiply: return input * (FixedPointNumber::One + Accumulation->Current());
    default: return input;
    }
}

template<class T>
ModifiedValue<T>::ModifiedValue(T baseValue, std::span<const EAccumulatorOp> ops) : _baseValue(baseValue) {
    SetAccumulatorOps(ops);
}

template<class T> void ModifiedValue<T>::SetBase(T value) {
    _baseValue = value;
    DoChanged();
}

template<class T> void ModifiedValue<T>::Evaluate() const {
    if (!_dirty) return;
    FixedPointNumber current(_baseValue);
    for (const Ref<ModifierAccumulator>& accumulator : _accumulators) current = accumulator->Apply(current);
    _cachedCurrent = static_cast<T>(current);
    _dirty = false;
}

template<class T>
Ref<AccumulatedQuantityOf<FixedPointNumber>> ModifiedValue<T>::AddToAccumulator(int32_t index, FixedPointNumber amount,
                                                                                const Ref<WeakToken>& removalToken) {
    if (static_cast<uint32_t>(index) >= _accumulators.size()) throw ArgumentOutOfRangeException("index");
    return _accumulators[index]->Accumulation->Accumulate(amount, removalToken);
}

template<class T> void ModifiedValue<T>::SetAccumulatorOps(std::span<const EAccumulatorOp> ops) {
    _accumulators.clear();
    for (EAccumulatorOp op : ops) _accumulators.push_back(New<ModifierAccumulator>(op));
    PostDeserialize();
    DoChanged();
}

template<class T> void ModifiedValue<T>::PostDeserialize() {
    const WeakAction<Ref<FAccumulated>> onChange{
        this, [](ModifiedValue& self, const Ref<FAccumulated>&) { self.DoChanged(); }};
    for (const Ref<ModifierAccumulator>& accumulator : _accumulators)
        accumulator->Accumulation->AddOnChangeCallback(onChange);
}

template<class T> std::vector<std::pair<EAccumulatorOp, FixedPointNumber>> ModifiedValue<T>::Modifiers() const {
    std::vector<std::pair<EAccumulatorOp, FixedPointNumber>> modifiers;
    for (const Ref<ModifierAccumulator>& accumulator : _accumulators)
        for (FixedPointNumber amount : accumulator->Accumulation->Values())
            modifiers.emplace_back(accumulator->Operation, amount);
    return modifiers;
}

template<class T> int32_t ModifiedValue<T>::CompareTo(const ValueView& other) const {
    return Algorithms::NaturalOrder()(Current(), other.As<T>());
}

QZ_ENUMERATION(EAccumulatorOp, None, Add, Multiply)

void ModifierAccumulator::Describe(DescriptionOf<ModifierAccumulator>& type) {
    type.Factory([] { return New<ModifierAccumulator>(); });
    type.Field("Accumulation", &ModifierAccumulator::Accumulation);
    type.Field("Operation", &ModifierAccumulator::Operation);
    type.Method("Apply", &ModifierAccumulator::Apply, {"input"});
}

template<class T> template<class Self> void ModifiedValue<T>::DescribeTo(DescriptionOf<Self>& type) {
    DescribeStat(type);
    type.Field("_accumulators", &ModifiedValue::_accumulators);
    type.Field("_cachedCurrent", &ModifiedValue::_cachedCurrent);
    type.Field("_baseValue", &ModifiedValue::_baseValue);
    type.Property("Base", &ModifiedValue::Base, &ModifiedValue::SetBase);
    type.Method("Evaluate", &ModifiedValue::Evaluate);
    type.Method("PostDeserialize", &ModifiedValue::PostDeserialize);
}

void FModified::Describe(DescriptionOf<FModified>& type) { DescribeTo(type); }
void IModified::Describe(DescriptionOf<IModified>& type) { DescribeTo(type); }

template class ModifiedValue<FixedPointNumber>;
template class ModifiedValue<int32_t>;

} // namespace Qz::Core::Math
