#pragma once
// The interface of values with a minimum and a maximum, such as stack counts, pools and the values of progress bars.

namespace Qz {
template<class T> class DescriptionOf;
}

namespace Qz::Core::Math {

template<class T> class IValueAccessorClamped {
public:
    virtual ~IValueAccessorClamped() = default;
    static void Describe(DescriptionOf<IValueAccessorClamped>& type); // defined for FixedPointNumber and int32_t
    virtual T Min() const = 0;
    virtual T Max() const = 0;
    virtual T Current() const = 0;
};

} // namespace Qz::Core::Math
