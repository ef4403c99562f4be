#pragma once
// What an expression may make of a value of one type where another is asked for.
//
//     IsAssignable(TypeOf<Object>(), type)       // true: as it is
//     CanConvertTo(int32, int64)                 // true: by itself, because nothing is lost
//     FindCast(int64, int32)                     // on request, or to fit the type that an expression must have
#include "core/conversion/TypeUtil.h"
#include "core/reflection/TypeHelpers.h"

namespace Qz::Express {

inline bool IsAssignable(const Type& target, const Type& source) {
    return Core::TypeExtensions::TypeHelpers::IsAssignableFrom(target, source);
}
inline bool CanConvertTo(const Type& source, const Type& target) {
    return Core::TypeExtensions::TypeHelpers::CanConvertTo(&source, &target);
}

// Whether a value of the type can be null by itself, as classes, texts and collections can. Interfaces don't count as
// classes.
bool IsClassType(const Type& type) noexcept;

// Gives the result of "?." on a missing object: null for types that can be null, and zero for others.
Value MakeMissing(const Storage& storage);

// Finds the conversion for a cast; it has no source type if there is none. Between two numbers there always is one.
Core::TypeExtensions::TypeConversion FindCast(const Type& source, const Type& target);

} // namespace Qz::Express
