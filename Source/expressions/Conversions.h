#pragma once
// The conversions between types that expressions use.
//
//     IsAssignable(TypeOf<Object>(), type)       // true: as it is
//     CanConvertTo(int32, int64)                 // true: implicitly, because nothing is lost
//     FindCast(int64, int32)                     // for casts, and for the type that an expression must have
#include "core/conversion/TypeUtil.h"
#include "core/reflection/TypeHelpers.h"

namespace Qz::Express {

inline bool IsAssignable(const Type& target, const Type& source) {
    return Core::TypeExtensions::TypeHelpers::IsAssignableFrom(target, source);
}
inline bool CanConvertTo(const Type& source, const Type& target) {
    return Core::TypeExtensions::TypeHelpers::CanConvertTo(&source, &target);
}

// Whether the type's own values can be null, as those of classes, strings and collections can. Interfaces don't count
// as classes.
bool IsClassType(const Type& type) noexcept;

// Returns the result of "?." on null: null for types that can be null, and zero for others.
Value NullConditionalResult(const Storage& storage);

// Finds the conversion for a cast. If there is none, the result has no source type. Between two numbers there is always
// one.
Core::TypeExtensions::TypeConversion FindCast(const Type& source, const Type& target);

} // namespace Qz::Express
