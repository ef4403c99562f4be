#pragma once
// Converts values between types: any number, boolean or text to any other.
//
//     int32_t level = ConvertTo<int32_t>(value);       // from 5, 5.0, "5" or true
//
// Characters also convert to and from integers, and a DateTime to and from text. A value that has the type already, or
// a derived one, stays as it is. An empty value becomes an empty string, Ref, optional or collection.
//
// Fractions are rounded to the nearest integer, halves to the even one. A number that the type can't hold throws
// OverflowException. FixedPointNumbers are an exception: they are rounded down, and an integer type that is too small
// gets the low bits. Text in the wrong form throws FormatException. All other conversions throw InvalidCastException,
// such as that of an empty value to a number.
#include "runtime/types/Value.h"

namespace Qz::Core {

// Converts between numbers, booleans, characters, DateTimes and strings. An enumerator is converted like its integer,
// but no value can be converted to an enumerator.
Value ConvertScalar(const ValueView& value, const Type& type);

// Whether a type holds numbers; booleans and enumerations count as such, characters don't.
bool IsNumericType(const Type& type) noexcept;
inline bool IsNumericValue(const ValueView& value) { return value.IsEmpty() || IsNumericType(value.GetType()); }

template<class T>
inline constexpr bool cCanBeNothing = !std::is_trivially_copyable_v<T> || Qz::Detail::IsOptional<T>::value;

[[noreturn]] void RaiseNothingToConvert(const Type& type);

template<class T> T ConvertTo(const ValueView& value) {
    if constexpr (std::same_as<T, Value>) {
        return Value(value);
    } else {
        if (value.IsEmpty()) {
            if constexpr (cCanBeNothing<T>)
                return T();
            else
                RaiseNothingToConvert(TypeOf<T>());
        }
        return value.Is<T>() ? value.As<T>() : ConvertScalar(value, TypeOf<T>()).template As<T>();
    }
}

} // namespace Qz::Core
