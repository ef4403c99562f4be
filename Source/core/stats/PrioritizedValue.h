#pragma once
// A number proposed by several sources, each with its own priority. The proposal with the highest priority is used.
//
//     Ref<IPrioritizedValue> speed = New<IPrioritizedValue>();
//     speed->Prioritize(5, 1);
//     Ref<PrioritizedQuantity> boost = speed->Prioritize(7, 3, removalToken);
//     speed->Current();                                                // 7
//     speed->Remove(boost);                                            // 5
//
// Every addition and removal of a proposal is reported. Current() throws InvalidOperationException if there are no
// proposals. Prioritize() throws ArgumentException if there already is a proposal with the same priority.
#include "core/containers/SortedList.h"
#include "core/numbers/FixedPointNumber.h"
#include "core/stats/StatValue.h"

#include <concepts>

namespace Qz::Core::Math {

class PrioritizedQuantity : public Object {
public:
    static void Describe(DescriptionOf<PrioritizedQuantity>&) {}
};

template<class T> class PrioritizedQuantityOf : public PrioritizedQuantity {
public:
    PrioritizedQuantityOf() = default;
    explicit PrioritizedQuantityOf(T amount) : Amount(amount) {}
    static void Describe(DescriptionOf<PrioritizedQuantityOf>& type);

    T Amount{};
};

template<class T> class PrioritizedValue : public Object {
public:
    using Quantity = PrioritizedQuantityOf<T>;

    Ref<Quantity> Prioritize(T amount, int32_t priority, const Ref<WeakToken>& removalToken = {});
    Ref<Quantity> Prioritize(int32_t amount, int32_t priority, const Ref<WeakToken>& removalToken = {})
        requires(!std::same_as<T, int32_t>)
    {
        return Prioritize(T(amount), priority, removalToken);
    }
    void Remove(const Ref<PrioritizedQuantity>& quantity); // does nothing if there is no such proposal

    bool Empty() const { return _prioritizedValues.Count() == 0; }
    T Current() const;

protected:
    virtual void DoChanged() { _dirty = true; }
    template<class Self> static void DescribeTo(DescriptionOf<Self>& type);

private:
    Collections::SortedList<int32_t, Ref<PrioritizedQuantity>> _prioritizedValues; // keyed by priority
    mutable bool _dirty = true;
    mutable T _cachedValue{};
};

class FPrioritizedValue : public Reporting<FPrioritizedValue, PrioritizedValue<FixedPointNumber>> {
public:
    static void Describe(DescriptionOf<FPrioritizedValue>& type);
};

class IPrioritizedValue : public Reporting<IPrioritizedValue, PrioritizedValue<int32_t>> {
public:
    static void Describe(DescriptionOf<IPrioritizedValue>& type);
};

} // namespace Qz::Core::Math
