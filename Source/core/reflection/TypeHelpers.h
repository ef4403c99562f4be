#pragma once
// Checks whether a value can be used where a given type is expected.
//
//     using namespace TypeExtensions;
//     TypeHelpers::CanConvertTo(&given, &wanted);                              // implicitly
//     TypeHelpers::CanConvertTo(&given, &wanted, ReturnTypeMatch::Exact, true); // or explicitly
//     TypeHelpers::IsAssignableFrom(wanted, value);                            // an empty value counts as null
//     const Conversion* convert = TypeHelpers::GetConversionMethod(given, wanted, true);
//
// TypeUtil.h performs the conversions. It also supports number conversions that these functions ignore, such as those
// to FixedPointNumber.
#include "runtime/types/Members.h"

namespace Qz::Core::TypeExtensions {

// The return type required of a conversion operator: exactly the requested type, or one that is assignable to it.
enum class ReturnTypeMatch : int32_t { Exact = 0, Assignable = 1 };

namespace TypeHelpers {

// Whether a value of type `given` can be used as `wanted` without any conversion. Object accepts all types.
inline bool IsAssignableFrom(const Type& wanted, const Type& given) {
    return &wanted == &TypeOf<Object>() || given.IsA(wanted);
}
// Like IsAssignableFrom, but numbers can also be widened.
bool AcceptsWithWidening(const Type& wanted, const Type& given);

// Whether there is a conversion. Conversion operators declared by either type are considered, except between numbers,
// characters and booleans. These types convert implicitly to wider numbers, and explicitly to each other.
bool CanConvertTo(const Type* source, const Type* result, ReturnTypeMatch returnTypeMatch = ReturnTypeMatch::Exact,
                  bool allowExplicit = false);

// Returns the conversion operator from `source` to `result`, or null. Operators declared by `result` take precedence.
const Conversion* GetConversionMethod(const Type& source, const Type& result, bool isImplicit,
                                      ReturnTypeMatch returnTypeMatch = ReturnTypeMatch::Exact);

// Whether null is a valid value of the type.
bool IsAssignableFromNull(const Type* type);
inline bool IsAssignableFromNull(const Storage& storage) {
    return storage.hold != Hold::InPlace || IsAssignableFromNull(storage.type);
}

// Whether a value can be assigned to a type, if necessary after an implicit conversion.
bool IsAssignableFrom(const Type& type, const ValueView& value);

} // namespace TypeHelpers

} // namespace Qz::Core::TypeExtensions
