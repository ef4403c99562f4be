#pragma once
// Converts between types that are only known at run time: numbers, vectors of numbers, objects that stand for numbers,
// and all types that declare a conversion operator.
//
//     int64_t stored = TypeUtil::Convert<int64_t>(value);              // throws InvalidCastException if impossible
//     if (auto level = TypeUtil::TryConvert<int32_t>(value)) …         // empty if impossible
//     auto convert = TypeUtil::TryGetConversionFunc(from, to);         // for converting many values
//     auto widen = TypeUtil::TryGetConversionFunc<Vector2<int32_t>, Vector2<int64_t>>();
//
// The Implicit variants exclude narrowing conversions, such as double to int32_t. NumberCast.h defines the result for
// each number. Exceptions thrown by a conversion are passed on. There is no conversion from bool, and none to
// FixedPointNumber from decimals, characters or unsigned integers of less than 64 bits. Use ValueConversion.h to parse
// strings or to round.
//
// A class that stands for a number marks its conversion operator. Its objects can then be converted to other number
// types, too:
//
//     type.Implicit([](const Ref<PoolStat>& stat) { return stat->Amount(); }).Mark(StandsForNumber{});
#include "core/conversion/TypeConversion.h"
#include "core/helpers/ValueConversion.h"

namespace Qz::Core::TypeExtensions {

// Marks a conversion operator to int32_t or FixedPointNumber. An operator to int32_t doesn't provide a conversion to
// FixedPointNumber.
struct StandsForNumber {};

namespace TypeUtil {

// Finds a conversion. `params` specifies the accepted kinds, Implicit and Explicit. If there is no conversion of these
// kinds, the result is empty. With CacheMethod, a conversion operator is cached when it is found, and
// HasRegisteredConversionFunc returns true for it from then on.
TypeConversion FindConversion(ConversionParams params, const Type& source, const Type& result);

constexpr ConversionParams cAnyKind = ConversionParams::Implicit | ConversionParams::Explicit;
constexpr ConversionParams CreateParams(ConversionParams params, bool cacheConversionMethod) {
    return cacheConversionMethod ? params | ConversionParams::CacheMethod : params;
}

inline ConversionFunction<Value, Value> TryGetConversionFunc(const Type& source, const Type& result,
                                                             bool cacheConversionMethod = false) {
    return ConversionFunction<Value, Value>(
        FindConversion(CreateParams(cAnyKind, cacheConversionMethod), source, result));
}
inline ConversionFunction<Value, Value> TryGetImplicitConversionFunc(const Type& source, const Type& result,
                                                                     bool cacheConversionMethod = false) {
    return ConversionFunction<Value, Value>(
        FindConversion(CreateParams(ConversionParams::Implicit, cacheConversionMethod), source, result));
}
template<class R>
ConversionFunction<Value, R> TryGetConversionFunc(const Type& source, bool cacheConversionMethod = false) {
    return ConversionFunction<Value, R>(
        FindConversion(CreateParams(cAnyKind, cacheConversionMethod), source, TypeOf<R>()));
}
template<class R>
ConversionFunction<Value, R> TryGetImplicitConversionFunc(const Type& source, bool cacheConversionMethod = false) {
    return ConversionFunction<Value, R>(
        FindConversion(CreateParams(ConversionParams::Implicit, cacheConversionMethod), source, TypeOf<R>()));
}
template<class S, class R> ConversionFunction<S, R> TryGetConversionFunc(bool cacheConversionMethod = false) {
    return ConversionFunction<S, R>(
        FindConversion(CreateParams(cAnyKind, cacheConversionMethod), TypeOf<S>(), TypeOf<R>()));
}
template<class S, class R> ConversionFunction<S, R> TryGetImplicitConversionFunc(bool cacheConversionMethod = false) {
    return ConversionFunction<S, R>(
        FindConversion(CreateParams(ConversionParams::Implicit, cacheConversionMethod), TypeOf<S>(), TypeOf<R>()));
}

// Converts a value. An empty value becomes an empty Ref, optional, string or collection.
template<class R> std::optional<R> TryConvert(const ValueView& value, ConversionParams params = cAnyKind) {
    if (value.IsEmpty()) {
        if constexpr (cHasEmptyValue<R>) return R();
        return std::nullopt;
    }
    const ConversionFunction<Value, R> convert(FindConversion(params, value.GetType(), TypeOf<R>()));
    return convert ? std::optional<R>(convert(value)) : std::nullopt;
}
template<class R> std::optional<R> TryImplicitConvert(const ValueView& value, bool cacheConversionMethod = false) {
    return TryConvert<R>(value, CreateParams(ConversionParams::Implicit, cacheConversionMethod));
}

[[noreturn]] void RaiseNoConversion(const ValueView& value, const Type& result);

template<class R> R Convert(const ValueView& value) {
    if (std::optional<R> converted = TryConvert<R>(value)) return std::move(*converted);
    RaiseNoConversion(value, TypeOf<R>());
}

// Whether there is a conversion of any kind. HasRegisteredConversionFunc ignores the conversion operators that types
// declare until FindConversion has cached them. A null type has no conversions.
bool HasConversionFunc(const Type* source, const Type* result);
bool HasRegisteredConversionFunc(const Type* source, const Type* result);

// Returns the conversion operator from `source` to exactly `result` that either type declares, or null. Operators
// declared by `result` take precedence.
const Conversion* FindConversionOperator(const Type& source, const Type& result, bool isImplicit);

// Whether two numbers of any types are equal. Enumerators are compared as integers. Values of other types, including
// booleans and characters, are never equal to anything, and a decimal is never equal to a float or double. An integer
// and a float are compared in single precision if the integer comes first, otherwise in double precision.
bool BoxedNumericEquals(const ValueView& lhs, const ValueView& rhs);

} // namespace TypeUtil

} // namespace Qz::Core::TypeExtensions
