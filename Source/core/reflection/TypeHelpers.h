#pragma once
// Which values can be used where a certain type is expected.
//
//     using namespace TypeExtensions;
//     TypeHelpers::CanConvertTo(&given, &wanted);                              // implicitly
//     TypeHelpers::CanConvertTo(&given, &wanted, ReturnTypeMatch::Exact, true); // or explicitly
//     TypeHelpers::IsAssignableFrom(wanted, value);                            // an empty value counts as null
//     const Conversion* convert = TypeHelpers::GetConversionMethod(given, wanted, true);
//
// TypeUtil.h does the conversion. It also has conversions between numbers that these functions don't know, such as to
// FixedPointNumber.
#include "runtime/types/Members.h"

namespace Qz::Core::TypeExtensions {

// What a conversion operator must return: exactly the type, or one that can be assigned to it.
enum class ReturnTypeMatch : int32_t { Exact = 0, Assignable = 1 };

namespace TypeHelpers {

// Whether a value of the given type can be used without any conversion. Object takes everything.
inline bool IsAssignableFrom(const Type& wanted, const Type& given) {
    return &wanted == &TypeOf<Object>() || given.IsA(wanted);
}
// The same as IsAssignableFrom, but a number may become a wider one.
bool AcceptsAsItIs(const Type& wanted, const Type& given);

// Whether there is a conversion, including the operators that either type declares. Between numbers, characters and
// booleans, operators don't count: these types convert implicitly to wider numbers, and explicitly to each other.
bool CanConvertTo(const Type* source, const Type* result, ReturnTypeMatch returnTypeMatch = ReturnTypeMatch::Exact,
                  bool allowExplicit = false);

// Finds the operator from `source` to `result`; `result` is searched first.
const Conversion* GetConversionMethod(const Type& source, const Type& result, bool isImplicit,
                                      ReturnTypeMatch returnTypeMatch = ReturnTypeMatch::Exact);

// Whether null can stand for a value of this type.
bool IsAssignableFromNull(const Type* type);
inline bool IsAssignableFromNull(const Storage& storage) {
    return storage.hold != Hold::InPlace || IsAssignableFromNull(storage.type);
}

// Whether a value can be assigned to a type, if necessary by an implicit conversion.
bool IsAssignableFrom(const Type& type, const ValueView& value);

} // namespace TypeHelpers

} // namespace Qz::Core::TypeExtensions
