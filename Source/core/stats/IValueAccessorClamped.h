#pragma once
// The interface of anything with a minimum, a maximum and a current value: progress bars, stack counts, pools.

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::Core::Math {

template<class T> class IValueAccessorClamped {
public:
    virtual ~IValueAccessorClamped() = default;
    static void Describe(DescriptionOf<IValueAccessorClamped>& type); // for FixedPointNumber and int32_t
    virtual T Min() const = 0;
    virtual T Max() const = 0;
    virtual T Current() const = 0;
};

} // namespace Qz::Core::Math
