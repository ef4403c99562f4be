#include "core/stats/PoolStat.h"

#include "core/stats/DescribeStat.h"

namespace Qz::Core::Math {

template<class Modified>
PoolStat<Modified>::PoolStat(Number min, Number max, Number amount, std::span<const EAccumulatorOp> ops)
    : _current(amount), _min(New<Modified>(min, ops)), _max(New<Modified>(max, ops)) {
    PostDeserialize();
}

template<class Modified> void PoolStat<Modified>::SetClamped(Wide amount) {
    const Wide min = Min(), max = Max();
    const auto clamped = static_cast<Number>(amount < min ? min : amount > max ? max : amount);
    if (clamped == _current) return;
    _current = clamped;
    DoChanged();
}

template<class Modified>
void PoolStat<Modified>::AddToAccumulator(int32_t index, FixedPointNumber amount, const Ref<WeakToken>& removalToken,
                                          EAdjustAccumulators which, std::optional<bool> grantDifference) {
    const Wide oldMax = Max();
    const auto add = [&] {
        if (which == EAdjustAccumulators::Min || which == EAdjustAccumulators::MinAndMax)
            _min->AddToAccumulator(index, amount, removalToken);
        if (which == EAdjustAccumulators::Max || which == EAdjustAccumulators::MinAndMax)
            _max->AddToAccumulator(index, amount, removalToken);
    };
    ChangeBounds(add, [&] {
        if (!grantDifference.value_or(GrantRangeChangeQuantitiesDefault))
            SetClamped(_current);
        else if (Max() > oldMax)
            SetClamped(_current + (Max() - oldMax));
    });
}

template<class Modified> void PoolStat<Modified>::SetAccumulatorOps(std::span<const EAccumulatorOp> ops) {
    const auto replace = [&] {
        _min->SetAccumulatorOps(ops);
        _max->SetAccumulatorOps(ops);
    };
    ChangeBounds(replace, [] {});
}

template<class Modified>
template<class Change, class AdjustAmount>
void PoolStat<Modified>::ChangeBounds(const Change& change, const AdjustAmount& adjustAmount) {
    struct Suppression {
        bool& flag;
        bool before = std::exchange(flag, true);
        ~Suppression() { flag = before; }
    };
    const Number oldMin = Min(), oldMax = Max(), oldCurrent = _current;
    {
        const Suppression whileChanging{_suppressClampOnChange};
        change();
    }
    adjustAmount();
    if (_current == oldCurrent && (Min() != oldMin || Max() != oldMax)) DoChanged();
}

template<class Modified> void PoolStat<Modified>::OnBoundChanged(const Ref<Modified>&) {
    if (_suppressClampOnChange) return;
    const Number before = _current;
    SetClamped(_current);
    if (_current == before) DoChanged();
}

template<class Modified> void PoolStat<Modified>::PostDeserialize() {
    const WeakAction<Ref<Modified>> onChange{this, &PoolStat::OnBoundChanged};
    _min->AddOnChangeCallback(onChange);
    _max->AddOnChangeCallback(onChange);
}

QZ_ENUMERATION(EAdjustAccumulators, None, Max, Min, MinAndMax)

template<class Modified> template<class Self> void PoolStat<Modified>::DescribeTo(DescriptionOf<Self>& type) {
    DescribeStat(type);
    type.template Implements<IValueAccessorClamped<Number>>();
    type.template Implements<ISpendable>().template Implements<ICreditable>();
    type.Field("_current", &PoolStat::_current);
    type.Field("_min", &PoolStat::_min);
    type.Field("_max", &PoolStat::_max);
    type.Field("GrantRangeChangeQuantitiesDefault", &PoolStat::GrantRangeChangeQuantitiesDefault);
    type.Property("Min", &PoolStat::Min);
    type.Property("Max", &PoolStat::Max);
    type.Method("PostDeserialize", &PoolStat::PostDeserialize);
}

void FPoolStat::Describe(DescriptionOf<FPoolStat>& type) { DescribeTo(type); }
void IPoolStat::Describe(DescriptionOf<IPoolStat>& type) { DescribeTo(type); }

template class PoolStat<FModified>;
template class PoolStat<IModified>;

} // namespace Qz::Core::Math
