#pragma once
// A number that is clamped to a minimum and a maximum.
//
//     Ref<IClamped> count = New<IClamped>(0, 10, 4);      // minimum, maximum, current
//     count->SetCurrent(12);                              // 10
//     count->SetMax(8);                                   // 8; listeners are notified once
//
// Each call that changes the minimum, the maximum or the current number is reported once. If the minimum is greater
// than the maximum, the current number is set to the maximum. Only SetMin() raises it to the minimum.
#include "core/numbers/FixedPointNumber.h"
#include "core/stats/IValueAccessorClamped.h"
#include "core/stats/StatValue.h"

namespace Qz::Core::Math {

template<class T> class ClampedValue : public Object, public IValueAccessorClamped<T> {
public:
    ClampedValue() = default;
    ClampedValue(T min, T max, T current);

    T Min() const override { return _min; }
    T Max() const override { return _max; }
    T Current() const override { return _current; }
    void SetMin(T min);
    void SetMax(T max);
    void SetCurrent(T current) { Set(_min, _max, current); }
    void Set(T min, T max, T current);

    // Compares the current number with a number of type T. Throws InvalidCastException for all other types.
    int32_t CompareTo(const ValueView& other) const;

protected:
    virtual void DoChanged() {}
    template<class Self> static void DescribeTo(DescriptionOf<Self>& type);

private:
    T _min{};
    T _max{};
    T _current{};
};

class FClamped : public Reporting<FClamped, ClampedValue<FixedPointNumber>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<FClamped>& type);
};

class IClamped : public Reporting<IClamped, ClampedValue<int32_t>> {
public:
    using Reporting::Reporting;
    static void Describe(DescriptionOf<IClamped>& type);
};

} // namespace Qz::Core::Math
