#pragma once
// The operations of the binary operators, one for each pair of operand types. An operator looks up its operation once,
// when it is bound:
//
//     const Operation* add = FindOperation(Operator::Add, TypeOf<uint8_t>(), TypeOf<int64_t>());
//     add->left, add->right        // the types that the operands are converted to: int64, int64
//     add->result                  // int64
//
// Two numbers are converted to a common type that can represent both and has at least 32 bits. Integers wrap on
// overflow. Dividing an integer by zero returns 0, and the remainder is the dividend. Fixed-point numbers divide by
// zero in the same way, but throw on overflow. There are no operations between fixed-point numbers and decimals or
// floats, between decimals and floats, or between uint64 and signed integers or fixed-point numbers, because no type
// can represent the values of both.
#include "runtime/types/Value.h"

namespace Qz::Express {

enum class Operator : uint8_t {
    Add,
    Subtract,
    Multiply,
    Divide,
    Modulus,
    Equal,
    NotEqual,
    LessThan,
    LessThanOrEqual,
    GreaterThan,
    GreaterThanOrEqual,
    LogicalAnd,
    LogicalOr,
    NullCoalesce,
};

class Context;
class Operand;

struct Operation {
    const Type* left;
    const Type* right;
    const Type* result;
    // Computes an operation on plain values, and writes the result to `result`. Null for operations with a `combine`
    // function.
    void (*compute)(const Operand& left, const Operand& right, const Context& context, void* result) = nullptr;
    // Computes an operation on strings and objects. Either operand may be empty.
    Value (*combine)(const ValueView& left, const ValueView& right) = nullptr;
};

// Returns the operation for two types, or null. An operand whose type has no operation of its own is treated as an
// Object. This is determined for the left operand first.
const Operation* FindOperation(Operator op, const Type& left, const Type& right);
// Returns the comparison for values that may be empty. An empty value equals only another empty one.
const Operation* FindEquality(Operator op);

// If objects of `type` represent a number, such as a player's stat, returns the type of that number; otherwise returns
// `type`.
const Type& OperableType(const Type& type);

std::string_view SymbolOf(Operator op) noexcept;

} // namespace Qz::Express
