// Binary operations on numbers. Both operands are converted to a common type, and each operator has one function per
// common type.
#include "core/numbers/Arithmetic.h"
#include "expressions/operators/OperationTables.h"

#include <array>

namespace Qz::Express {

using Core::Math::Arithmetic;
using Core::Math::FixedPointNumber;

namespace {

template<class L, class R>
inline constexpr bool cIsEitherFixedPoint = std::same_as<L, FixedPointNumber> || std::same_as<R, FixedPointNumber>;

struct Quotient {
    template<class L, class R> auto operator()(const L& a, const R& b) const {
        if constexpr (cIsEitherFixedPoint<L, R>)
            return FixedPointNumber::DivideOrZero(a, b);
        else
            return Arithmetic<L>::Divide(a, b);
    }
};
struct Remainder {
    template<class L, class R> auto operator()(const L& a, const R& b) const {
        if constexpr (cIsEitherFixedPoint<L, R>)
            return FixedPointNumber::RemainderOrDividend(a, b);
        else
            return Arithmetic<L>::Mod(a, b);
    }
};

// The functions of an operator, one for each pair of types to which its operands can be converted. If one operand is a
// fixed-point number and the other an integer, the integer becomes an int64_t, because it may be too large for a
// fixed-point number.
template<class F>
constexpr std::array cNumberOperations{
    MakeComputed<F, int32_t, int32_t>(),
    MakeComputed<F, uint32_t, uint32_t>(),
    MakeComputed<F, int64_t, int64_t>(),
    MakeComputed<F, uint64_t, uint64_t>(),
    MakeComputed<F, float, float>(),
    MakeComputed<F, double, double>(),
    MakeComputed<F, Decimal, Decimal>(),
    MakeComputed<F, FixedPointNumber, FixedPointNumber>(),
    MakeComputed<F, FixedPointNumber, int64_t>(),
    MakeComputed<F, int64_t, FixedPointNumber>(),
};

// Indexed by Operator.
constexpr const std::array<Operation, 10>* cByOperator[] = {
    &cNumberOperations<std::plus<>>,
    &cNumberOperations<std::minus<>>,
    &cNumberOperations<std::multiplies<>>,
    &cNumberOperations<Quotient>,
    &cNumberOperations<Remainder>,
    &cNumberOperations<std::equal_to<>>,
    &cNumberOperations<std::not_equal_to<>>,
    &cNumberOperations<std::less<>>,
    &cNumberOperations<std::less_equal<>>,
    &cNumberOperations<std::greater<>>,
    &cNumberOperations<std::greater_equal<>>,
};

// Indexes in cNumberOperations. They also rank the numeric types: the operand with the higher rank determines the
// common type.
enum CommonType : int8_t {
    cInt32,
    cUInt32,
    cInt64,
    cUInt64,
    cFloat,
    cDouble,
    cDecimal,
    cFixed,
    cFixedAndInt64,
    cInt64AndFixed,
    cNone
};

struct NumberKind {
    const Type* type;
    CommonType rank;
    bool isUnsigned = false;
};
constexpr NumberKind cNumbers[] = {
    {&TypeOf<int32_t>(), cInt32},         {&TypeOf<FixedPointNumber>(), cFixed},
    {&TypeOf<int64_t>(), cInt64},         {&TypeOf<uint8_t>(), cInt32, true},
    {&TypeOf<int8_t>(), cInt32},          {&TypeOf<char16_t>(), cInt32, true},
    {&TypeOf<int16_t>(), cInt32},         {&TypeOf<uint16_t>(), cInt32, true},
    {&TypeOf<uint32_t>(), cUInt32, true}, {&TypeOf<uint64_t>(), cUInt64, true},
    {&TypeOf<float>(), cFloat},           {&TypeOf<double>(), cDouble},
    {&TypeOf<Decimal>(), cDecimal},
};

const NumberKind* KindOf(const Type& type) {
    for (const NumberKind& kind : cNumbers)
        if (kind.type == &type) return &kind;
    return nullptr;
}

CommonType CommonTypeOf(const NumberKind& left, const NumberKind& right) {
    const bool leftIsHigher = left.rank >= right.rank;
    const NumberKind& higher = leftIsHigher ? left : right;
    const NumberKind& lower = leftIsHigher ? right : left;
    switch (higher.rank) {
    case cFixed:
        if (lower.rank == cFixed) return cFixed;
        if (lower.rank >= cUInt64) return cNone;
        return leftIsHigher ? cFixedAndInt64 : cInt64AndFixed;
    case cDecimal: return lower.rank == cFloat || lower.rank == cDouble ? cNone : cDecimal;
    case cUInt64: return lower.isUnsigned ? cUInt64 : cNone;
    case cUInt32: return lower.isUnsigned ? cUInt32 : cInt64;
    default: return higher.rank;
    }
}

} // namespace

const Operation* FindNumberOperation(Operator op, const Type& left, const Type& right) {
    const NumberKind* leftKind = KindOf(left);
    const NumberKind* rightKind = leftKind ? KindOf(right) : nullptr;
    const CommonType common = rightKind ? CommonTypeOf(*leftKind, *rightKind) : cNone;
    return common == cNone ? nullptr : &(*cByOperator[static_cast<size_t>(op)])[static_cast<size_t>(common)];
}

bool IsNumber(const Type& type) { return KindOf(type) != nullptr; }

} // namespace Qz::Express
