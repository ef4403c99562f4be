#pragma once
// Which values can stand where a type is asked for.
//
//     using namespace TypeExtensions;
//     TypeHelpers::CanConvertTo(&given, &wanted);                              // by itself
//     TypeHelpers::CanConvertTo(&given, &wanted, ReturnTypeMatch::Exact, true); // or if it is asked to
//     TypeHelpers::IsAssignableFrom(wanted, value);                            // nothing goes where null does
//     const Conversion* convert = TypeHelpers::GetConversionMethod(given, wanted, true);
//
// TypeUtil.h does convert; it also knows ways between numbers of which these here know nothing, such as to
// FixedPointNumber.
#include "runtime/types/Members.h"

namespace Qz::Core::TypeExtensions {

// What a conversion operator has to give: the type itself, or something that can stand in its place.
enum class ReturnTypeMatch : int32_t { Exact = 0, Assignable = 1 };

namespace TypeHelpers {

// Whether a value of the given type can be used without any conversion. Object takes everything.
inline bool IsAssignableFrom(const Type& wanted, const Type& given) {
    return &wanted == &TypeOf<Object>() || given.IsA(wanted);
}
// The same as IsAssignableFrom, but a number may become a wider one.
bool AcceptsAsItIs(const Type& wanted, const Type& given);

// Whether there is a conversion, also through the operators that either type declares. Between two numbers, characters
// or booleans operators don't count: a wider number takes a narrower one, and with an explicit conversion each takes
// any other.
bool CanConvertTo(const Type* source, const Type* result, ReturnTypeMatch returnTypeMatch = ReturnTypeMatch::Exact,
                  bool allowExplicit = false);

// Finds the operator from `source` to `result`; `result` is asked first.
const Conversion* GetConversionMethod(const Type& source, const Type& result, bool isImplicit,
                                      ReturnTypeMatch returnTypeMatch = ReturnTypeMatch::Exact);

// Whether null can stand for a value of this type.
bool IsAssignableFromNull(const Type* type);
inline bool IsAssignableFromNull(const Storage& storage) {
    return storage.hold != Hold::InPlace || IsAssignableFromNull(storage.type);
}

// Whether a value can be given to a type by itself.
bool IsAssignableFrom(const Type& type, const ValueView& value);

} // namespace TypeHelpers

} // namespace Qz::Core::TypeExtensions
