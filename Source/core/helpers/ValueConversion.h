#pragma once
// Makes a value one of another type: any number, boolean or text becomes any other.
//
//     int32_t level = ConvertTo<int32_t>(value);       // of 5, 5.0, "5" or true
//
// Characters also become integers, and the other way round; points in time become text and are read from it.
// What is of the type already, or of a derived one, stays as it is. Fractions are rounded to the nearest integer,
// halves to the even one; a FixedPointNumber is rounded down, and keeps the low bits. Failures: OverflowException for
// another number that the type can't hold, FormatException for text that doesn't say one, InvalidCastException for all
// other types. Nothing becomes empty text, an empty Ref, optional or collection; as a number or another plain value it
// raises InvalidCastException.
#include "runtime/types/Value.h"

namespace Qz::Core {

// Converts numbers, booleans, characters, points in time and texts to one another. An enumerator counts as its integer,
// but no value becomes an enumerator.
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
