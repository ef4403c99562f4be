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

// Whether the type can be nothing in itself, as classes, texts and collections can. Interfaces are no classes.
bool IsClassType(const Type& type) noexcept;

// What "?." finds in a missing object: nothing wherever there can be nothing, or else zero.
Value MakeMissing(const Storage& storage);

// Without a source if there is no way. Between two numbers there always is one.
Core::TypeExtensions::TypeConversion FindCast(const Type& source, const Type& target);

} // namespace Qz::Express
