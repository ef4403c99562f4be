#pragma once
// Type conversions in expressions.
//
//     IsAssignable(TypeOf<Object>(), type)       // true: no conversion is needed
//     CanConvertTo(int32, int64)                 // true: implicit, because no information is lost
//     FindCast(int64, int32)                     // also finds explicit conversions
#include "core/conversion/TypeUtil.h"
#include "core/reflection/TypeHelpers.h"

namespace Qz::Express {

inline bool IsAssignable(const Type& target, const Type& source) {
    return Core::TypeExtensions::TypeHelpers::IsAssignableFrom(target, source);
}
inline bool CanConvertTo(const Type& source, const Type& target) {
    return Core::TypeExtensions::TypeHelpers::CanConvertTo(&source, &target);
}

// Whether values of the type can be null, such as objects, strings and collections. Returns false for interfaces.
bool IsClassType(const Type& type) noexcept;

// Returns the result of "?." for a null operand: null for types that can be null, and zero for others.
Value NullConditionalResult(const Storage& storage);

// Finds an implicit or explicit conversion. All numeric types can be converted to each other. If there is no
// conversion, the result's source type is null.
Core::TypeExtensions::TypeConversion FindCast(const Type& source, const Type& target);

} // namespace Qz::Express
