#pragma once
// The sum of quantities that can be added and removed.
//
//     Ref<FAccumulated> bonus = New<FAccumulated>();
//     Ref<AccumulatedQuantity> mine = bonus->Accumulate(5);
//     bonus->Accumulate(FixedPointNumber::OneHalf, removalToken);   // removed by removalToken->Invoke()
//     bonus->Current();                                             // 5.5
//     mine->Remove();                                               // 0.5; a second Remove() does nothing
//
// Each addition and each removal is reported, even if the sum stays the same. The sum is computed when it is first read
// after a change. If the sum is out of range, a FixedPointNumber throws OverflowException, and an int32_t wraps around.
//
//     Ref<FClampedAccumulated> share = New<FClampedAccumulated>(0, 10);   // clamps its sum to these bounds
//     share->Accumulate(12);
//     share->Current(), share->UnboundValue();                            // 10, 12
#include "core/numbers/FixedPointNumber.h"
#include "core/stats/IValueAccessorClamped.h"
#include "core/stats/StatValue.h"
#include "core/weak/WeakReference.h"

#include <concepts>
#include <vector>

namespace Qz::Core::Math {

class AccumulatedValueBase;

class AccumulatedQuantity : public Object {
public:
    static void Describe(DescriptionOf<AccumulatedQuantity>& type);

    Ref<AccumulatedValueBase> Parent() const { return _parent.Lock(); }
    void Remove();
    void AddToRemovalToken(const Ref<WeakToken>& removalToken); // does nothing if the token is null

protected:
    AccumulatedQuantity() = default;
    explicit AccumulatedQuantity(const Ref<AccumulatedValueBase>& parent) : _parent(parent) {}

private:
    // The serialized form of the parent.
    using ParentReference = Ref<WeakReference<AccumulatedValueBase>>;
    ParentReference GetParentReference() const;
    void SetParentReference(const ParentReference& parent);

    WeakRef<AccumulatedValueBase> _parent;
};

template<class T> class AccumulatedQuantityOf : public AccumulatedQuantity {
public:
    AccumulatedQuantityOf() = default;
    AccumulatedQuantityOf(T amount, const Ref<AccumulatedValueBase>& parent)
        : AccumulatedQuantity(parent), _amount(amount) {}
    static void Describe(DescriptionOf<AccumulatedQuantityOf>& type);

    const T& Amount() const { return _amount; }

private:
    T _amount{};
};

class AccumulatedValueBase : public Object {
public:
    static void Describe(DescriptionOf<AccumulatedValueBase>& type);

    bool Empty() const { return _accumulatedValues.empty(); }
    void Remove(const Ref<AccumulatedQuantity>& quantity); // does nothing if the quantity isn't part of the sum

protected:
    virtual void DoChanged() { _dirty = true; }

    std::vector<Ref<AccumulatedQuantity>> _accumulatedValues; // in the order of addition
    mutable bool _dirty = false;
};

template<class T> class AccumulatedValue : public AccumulatedValueBase {
public:
    Ref<AccumulatedQuantityOf<T>> Accumulate(T amount, const Ref<WeakToken>& removalToken = {});
    Ref<AccumulatedQuantityOf<T>> Accumulate(int32_t amount, const Ref<WeakToken>& removalToken = {})
        requires(!std::same_as<T, int32_t>)
    {
        return Accumulate(T(amount), removalToken);
    }

    T Current() const {
        Evaluate();
        return _cachedValue;
    }
    void Evaluate() const; // updates the cached value
    std::vector<T> Values() const;

protected:
    template<class Self> static void DescribeTo(DescriptionOf<Self>& type);

private:
    mutable T _cachedValue{};
};

template<class T> class ClampedAccumulated : public AccumulatedValue<T>, public IValueAccessorClamped<T> {
public:
    ClampedAccumulated() = default;
    ClampedAccumulated(T min, T max) : _min(min), _max(max) {}
    ClampedAccumulated(int32_t min, int32_t max)
        requires(!std::same_as<T, int32_t>)
        : ClampedAccumulated(T(min), T(max)) {}

    T Min() const override { return _min; }
    T Max() const override { return _max; }
    T Current() const override; // if min > max: max if the sum is at least max, otherwise min
    T UnboundValue() const { return AccumulatedValue<T>::Current(); }
    bool IsClamped() const { return UnboundValue() != Current(); }
    void SetMin(T min) { SetBound(_min, min); }
    void SetMax(T max) { SetBound(_max, max); }
    void SetBounds(T min, T max); // reports each changed bound separately

protected:
    template<class Self> static void DescribeTo(DescriptionOf<Self>& type);

private:
    void SetBound(T& bound, T value);

    T _min{};
    T _max{};
};

class FAccumulated : public Reporting<FAccumulated, AccumulatedValue<FixedPointNumber>> {
public:
    static void Describe(DescriptionOf<FAccumulated>& type);
};

class IAccumulated : public Reporting<IAccumulated, AccumulatedValue<int32_t>> {
public:
    static void Describe(DescriptionOf<IAccumulated>& type);
};

class FClampedAccumulated : public Reporting<FClampedAccumulated, ClampedAccumulated<FixedPointNumber>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<FClampedAccumulated>& type);
};

class IClampedAccumulated : public Reporting<IClampedAccumulated, ClampedAccumulated<int32_t>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<IClampedAccumulated>& type);
};

} // namespace Qz::Core::Math
