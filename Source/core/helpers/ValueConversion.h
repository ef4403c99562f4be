#pragma once
// Converts values between number types, booleans and strings.
//
//     int32_t level = ConvertTo<int32_t>(value);       // from 5, 5.0, "5" or true
//
// Characters also convert to and from integers, and DateTimes to and from strings. A value that already has the
// requested type, or a derived one, is returned unchanged. An empty value becomes an empty string, Ref, optional or
// collection.
//
// Conversions to integers round to the nearest integer, with ties to even. Numbers that are out of range throw
// OverflowException. FixedPointNumbers are an exception: they are rounded down, and an integer type that is too small
// gets the low bits. Malformed strings throw FormatException. All other conversions, such as that of an empty value to
// a number, throw InvalidCastException.
#include "runtime/types/Value.h"

namespace Qz::Core {

// Converts between numbers, booleans, characters, DateTimes and strings. An enumerator is converted like its underlying
// integer, but no value can be converted to an enumerator.
Value ConvertScalar(const ValueView& value, const Type& type);

// Whether a type is numeric. Booleans and enumerations count as numeric, but characters don't.
bool IsNumericType(const Type& type) noexcept;
inline bool IsNumericValue(const ValueView& value) { return value.IsEmpty() || IsNumericType(value.GetType()); }

template<class T>
inline constexpr bool cHasEmptyValue = !std::is_trivially_copyable_v<T> || Qz::Detail::IsOptional<T>::value;

[[noreturn]] void RaiseNothingToConvert(const Type& type);

template<class T> T ConvertTo(const ValueView& value) {
    if constexpr (std::same_as<T, Value>) {
        return Value(value);
    } else {
        if (value.IsEmpty()) {
            if constexpr (cHasEmptyValue<T>)
                return T();
            else
                RaiseNothingToConvert(TypeOf<T>());
        }
        return value.Is<T>() ? value.As<T>() : ConvertScalar(value, TypeOf<T>()).template As<T>();
    }
}

} // namespace Qz::Core
