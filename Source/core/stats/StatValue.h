#pragma once
// The common base of stat values. A stat value is a number that belongs to a simulation object. It can be changed by
// other code, and reports each change to its listeners:
//
//     Ref<IClamped> count = New<IClamped>(0, 10, 4);
//     count->AddOnChangeCallback({this, &Stack::OnCount}, _removalToken);   // void OnCount(const Ref<IClamped>& count)
//     count->SetCurrent(12);                                                // OnCount: 10
//
//     ClampedValue.h      a number that is clamped to bounds
//     AccumulatedValue.h  the sum of quantities that can be added and removed
//     ModifiedValue.h     a base value with modifiers that can be added and removed
//     ModifiedStat.h      a modified value that is clamped to bounds
//     PoolStat.h          an amount that can be spent and credited, with modified values as bounds
//     PrioritizedValue.h  the proposal with the highest priority
//
// Each class comes in two variants: F… with FixedPointNumber, and I… with int32_t. Listeners are called synchronously,
// after the change. They are held weakly, so their owner must keep them alive. Anything added to a stat value can be
// removed again, either through the returned object or through a removal token.
#include "core/utilities/IQzBindable.h"

namespace Qz::Core::Math {

// Adds change notifications to a stat: class FClamped : public Reporting<FClamped, ClampedValue<FixedPointNumber>>.
template<class Self, class Stat> class Reporting : public Stat, public IQzBindableOf<Ref<Self>> {
public:
    using Stat::Stat;

    void AddOnChangeCallback(const WeakAction<Ref<Self>>& callback, const Ref<WeakToken>& removalToken = {}) override {
        _onChange.Add(callback, removalToken);
    }

protected:
    void DoChanged() override {
        Stat::DoChanged();
        _onChange.Invoke(RefTo(static_cast<Self*>(this)));
    }

private:
    WeakEvent<Ref<Self>> _onChange;
};

} // namespace Qz::Core::Math
