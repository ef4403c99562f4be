#pragma once
// The common base of the stat values. A stat value is a number that belongs to a simulation object, can be changed by
// other code, and reports each change to its listeners:
//
//     Ref<IClamped> count = New<IClamped>(0, 10, 4);
//     count->AddOnChangeCallback({this, &Stack::OnCount}, _removalToken);   // void OnCount(const Ref<IClamped>& count)
//     count->SetCurrent(12);                                                // OnCount: 10
//
//     ClampedValue.h      a number between bounds
//     AccumulatedValue.h  the sum of what others have added and not taken back yet
//     ModifiedValue.h     a base value, and modifiers that can be added and removed
//     ModifiedStat.h      the same, between bounds
//     PoolStat.h          an amount to spend from, between bounds that are modified values
//     PrioritizedValue.h  the proposal with the highest priority
//
// Each comes in two forms: F… with FixedPointNumber and I… with int32_t. Listeners are called after the change, in the
// call that made it. They are held weakly, so their owner has to keep them alive. Adding something to a stat value
// returns an object that can remove it again (a quantity, an entry); a removal token does so too.
#include "core/utilities/IQzBindable.h"

namespace Qz::Core::Math {

// Adds the listeners to a stat: class FClamped : public Reporting<FClamped, ClampedValue<FixedPointNumber>>.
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
