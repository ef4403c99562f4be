#pragma once
// Converts values between types that are known only at run time: numbers, vectors of numbers, objects that stand for
// numbers, and all types that declare a conversion operator.
//
//     int64_t stored = TypeUtil::Convert<int64_t>(value);              // throws InvalidCastException if it can't
//     if (auto level = TypeUtil::TryConvert<int32_t>(value)) …         // empty if it can't
//     auto convert = TypeUtil::TryGetConversionFunc(from, to);         // Value to Value, for many values
//     auto widen = TypeUtil::TryGetConversionFunc<Vector2<int32_t>, Vector2<int64_t>>();
//
// The Implicit forms exclude conversions that may lose information, such as double to int32_t. NumberCast.h defines the
// result for each number; exceptions from the conversion itself are passed on. There is no conversion from bool, and
// none to FixedPointNumber from unsigned numbers below 64 bits, characters or decimals. ValueConversion.h also parses
// text, and rounds.
//
// A class that stands for a number marks its conversion operator, and can then be converted to the other number types
// too:
//
//     type.Implicit([](const Ref<PoolStat>& stat) { return stat->Amount(); }).Mark(StandsForNumber{});
#include "core/conversion/TypeConversion.h"
#include "core/helpers/ValueConversion.h"

namespace Qz::Core::TypeExtensions {

// Marks a conversion operator to int32_t or FixedPointNumber. An operator to int32_t doesn't provide a conversion to
// FixedPointNumber.
struct StandsForNumber {};

namespace TypeUtil {

// Finds a conversion. Implicit and Explicit say which kinds are accepted. With CacheMethod, a conversion operator that
// is found is remembered, and HasRegisteredConversionFunc counts it from then on. The result is empty if there is no
// conversion, or only one of another kind.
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

// Converts a value. An empty one becomes an empty Ref, optional, text or collection.
template<class R> std::optional<R> TryConvert(const ValueView& value, ConversionParams params = cAnyKind) {
    if (value.IsEmpty()) {
        if constexpr (cCanBeNothing<R>) return R();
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

// These tell whether there is a conversion of any kind; the second one doesn't count the operators that types declare.
// A null type has no conversions.
bool HasConversionFunc(const Type* source, const Type* result);
bool HasRegisteredConversionFunc(const Type* source, const Type* result);

// Returns the operator from `source` to exactly `result` that one of the two types declares; `result` is searched
// first.
const Conversion* FindConversionOperator(const Type& source, const Type& result, bool isImplicit);

// Whether two numbers of any types are equal. An enumerator counts as its integer. Booleans, characters and everything
// else never equal anything, and a decimal never equals a float or double. An integer and a float are compared with a
// float's precision if the integer comes first, otherwise with a double's.
bool BoxedNumericEquals(const ValueView& lhs, const ValueView& rhs);

} // namespace TypeUtil

} // namespace Qz::Core::TypeExtensions
