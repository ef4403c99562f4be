#include "expressions/operators/Operation.h"

#include "core/conversion/TypeUtil.h"
#include "core/vectors/Vector3.h"
#include "expressions/operators/OperationTables.h"
#include "runtime/time/DateTime.h"

namespace Qz::Express {

using Core::Math::FixedPointNumber;
using Vector = Core::Math::Vector3<FixedPointNumber>;

namespace {

Value Concatenate(const ValueView& left, const ValueView& right) { return left.ToString() + right.ToString(); }

// Whether values of the two types can be compared. References to content objects of different classes can be compared,
// too, because they share one equality function.
bool AreAlike(const Type& left, const Type& right) {
    if (&left == &right) return true;
    const auto equal = left.ValueStorage()->equal;
    return equal && left.IsGeneric() && left.GenericDefinition() == right.GenericDefinition() &&
           equal == right.ValueStorage()->equal;
}

bool AreEqual(const ValueView& left, const ValueView& right) {
    if (left.IsEmpty() || right.IsEmpty()) return left.IsEmpty() && right.IsEmpty();
    const Type& type = left.GetType();
    if (type.IsHeldByRef()) return left == right;
    if (!AreAlike(type, right.GetType())) return false;
    if (const auto equal = type.ValueStorage()->equal) return equal(left.Address(), right.Address());
    // Records without an equality function are equal if all of their fields are equal.
    return std::ranges::all_of(type.Fields(), [&](const Field& field) {
        return AreEqual(ValueView(field.Read(left)), ValueView(field.Read(right)));
    });
}

constexpr const Type* cIntegers[] = {&TypeOf<int8_t>(),  &TypeOf<int16_t>(),  &TypeOf<int32_t>(),  &TypeOf<int64_t>(),
                                     &TypeOf<uint8_t>(), &TypeOf<uint16_t>(), &TypeOf<uint32_t>(), &TypeOf<uint64_t>()};

// Compares an enumerator with an integer or another enumerator. Throws if their integer types differ. Other values are
// never equal.
bool EnumeratorEquals(const ValueView& left, const ValueView& right) {
    const Type& type = right.GetType();
    const Type* integer = type.UnderlyingType() ? type.UnderlyingType() : &type;
    if (!std::ranges::count(cIntegers, integer)) return false;
    if (integer != left.GetType().UnderlyingType()) RaiseWrongType(left.GetType(), type);
    return std::memcmp(left.Address(), right.Address(), integer->ValueStorage()->size) == 0;
}

bool ObjectsAreEqual(const ValueView& left, const ValueView& right) {
    const bool isEnumerator = !left.IsEmpty() && left.GetType().UnderlyingType();
    return isEnumerator && !right.IsEmpty() ? EnumeratorEquals(left, right) : AreEqual(left, right);
}

bool OptionalsAreEqual(const ValueView& left, const ValueView& right) {
    if (left.IsEmpty() || right.IsEmpty()) return left.IsEmpty() && right.IsEmpty();
    return Core::TypeExtensions::TypeUtil::BoxedNumericEquals(left, right) || left == right;
}

template<bool (*Equals)(const ValueView&, const ValueView&), bool Wanted>
Value Compare(const ValueView& left, const ValueView& right) {
    return Equals(left, right) == Wanted;
}

template<bool (*Equals)(const ValueView&, const ValueView&), bool Wanted>
constexpr Operation cComparison{&TypeOf<Object>(), &TypeOf<Object>(), &TypeOf<bool>(), nullptr,
                                &Compare<Equals, Wanted>};

template<bool Decisive>
void ComputeLogical(const Operand& left, const Operand& right, const Context& context, void* result) {
    *static_cast<bool*>(result) = left.Get<bool>(context) == Decisive ? Decisive : right.Get<bool>(context);
}

constexpr const Type& cText = TypeOf<std::string>();
constexpr const Type& cObject = TypeOf<Object>();

constexpr Operation cAdd[] = {
    MakeComputed<std::plus<>, Vector, Vector>(),       MakeComputed<std::plus<>, DateTime, TimeSpan>(),
    MakeComputed<std::plus<>, TimeSpan, TimeSpan>(),   {&cText, &cText, &cText, nullptr, &Concatenate},
    {&cObject, &cText, &cText, nullptr, &Concatenate}, {&cText, &cObject, &cText, nullptr, &Concatenate},
};
constexpr Operation cSubtract[] = {
    MakeComputed<std::minus<>, Vector, Vector>(),
    MakeComputed<std::minus<>, DateTime, DateTime>(),
    MakeComputed<std::minus<>, DateTime, TimeSpan>(),
    MakeComputed<std::minus<>, TimeSpan, TimeSpan>(),
};
constexpr Operation cMultiply[] = {
    MakeComputed<std::multiplies<>, FixedPointNumber, Vector>(),
    MakeComputed<std::multiplies<>, Vector, FixedPointNumber>(),
};
constexpr Operation cDivide[] = {MakeComputed<std::divides<>, Vector, FixedPointNumber>()};
template<class F, bool Wanted>
constexpr Operation cEquality[] = {
    MakeComputed<F, Vector, Vector>(),
    MakeComputed<F, DateTime, DateTime>(),
    MakeComputed<F, TimeSpan, TimeSpan>(),
    cComparison<&ObjectsAreEqual, Wanted>,
};
template<class F> constexpr Operation cOrder[] = {MakeComputed<F, TimeSpan, TimeSpan>()};
template<bool Decisive>
constexpr Operation cLogical[] = {{&TypeOf<bool>(), &TypeOf<bool>(), &TypeOf<bool>(), &ComputeLogical<Decisive>}};

struct OperatorInfo {
    std::string_view symbol;
    std::span<const Operation> operations; // excluding operations on two numbers
};
constexpr OperatorInfo cOperators[] = {
    {"+", cAdd},
    {"-", cSubtract},
    {"*", cMultiply},
    {"/", cDivide},
    {"%", {}},
    {"==", cEquality<std::equal_to<>, true>},
    {"!=", cEquality<std::not_equal_to<>, false>},
    {"<", cOrder<std::less<>>},
    {"<=", cOrder<std::less_equal<>>},
    {">", cOrder<std::greater<>>},
    {">=", cOrder<std::greater_equal<>>},
    {"&&", cLogical<false>},
    {"||", cLogical<true>},
    {"??", {}},
};

bool IsObject(const Type& type) { return type.Kind() != TypeKind::Interface; }

} // namespace

const Type& OperableType(const Type& type) {
    if (type.Kind() == TypeKind::Class)
        for (const Conversion& conversion : type.Conversions())
            if (conversion.FindMarkup<Core::TypeExtensions::StandsForNumber>()) return conversion.To();
    return type;
}

std::string_view SymbolOf(Operator op) noexcept { return cOperators[static_cast<size_t>(op)].symbol; }

const Operation* FindOperation(Operator op, const Type& left, const Type& right) {
    const Type& leftNumber = OperableType(left);
    const Type& rightNumber = OperableType(right);
    if (op <= Operator::GreaterThanOrEqual)
        if (const Operation* operation = FindNumberOperation(op, leftNumber, rightNumber)) return operation;

    // The left operand is treated as an Object only if the operator has no operation for its own type.
    const std::span<const Operation> operations = cOperators[static_cast<size_t>(op)].operations;
    const auto isOwn = [&](const Operation& each) { return each.left == &leftNumber; };
    const Type* leftType = &leftNumber;
    if (!IsNumber(leftNumber) && IsObject(leftNumber) && !std::ranges::any_of(operations, isOwn)) leftType = &cObject;
    const Operation* found = nullptr;
    for (const Operation& operation : operations) {
        if (operation.left != leftType) continue;
        if (operation.right == &rightNumber) return &operation;
        if (operation.right == &cObject && IsObject(rightNumber)) found = &operation;
    }
    return found;
}

const Operation* FindEquality(Operator op) {
    return op == Operator::Equal ? &cComparison<&OptionalsAreEqual, true> : &cComparison<&OptionalsAreEqual, false>;
}

} // namespace Qz::Express
