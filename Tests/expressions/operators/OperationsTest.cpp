#include "expressions/Shop.h"
#include "expressions/operators/BinaryOperator.h"
#include "runtime/time/DateTime.h"

#include <cmath>

using namespace Game;
using namespace Qz::Express;
using Vector = Core::Math::Vector3<FixedPointNumber>;

namespace {

constexpr const Type* cNumbers[] = {
    &TypeOf<uint8_t>(), &TypeOf<int8_t>(),   &TypeOf<char16_t>(),        &TypeOf<int16_t>(),  &TypeOf<uint16_t>(),
    &TypeOf<int32_t>(), &TypeOf<uint32_t>(), &TypeOf<int64_t>(),         &TypeOf<uint64_t>(), &TypeOf<float>(),
    &TypeOf<double>(),  &TypeOf<Decimal>(),  &TypeOf<FixedPointNumber>()};

// The result types, by the types of the left (rows) and right (columns) operands. "-" marks invalid operations.
constexpr const char* cResultTypes = R"(
    int  int  int  int  int  int  uint long ulong float  double dec fix
    int  int  int  int  int  int  long long -     float  double dec fix
    int  int  int  int  int  int  uint long ulong float  double dec fix
    int  int  int  int  int  int  long long -     float  double dec fix
    int  int  int  int  int  int  uint long ulong float  double dec fix
    int  int  int  int  int  int  long long -     float  double dec fix
    uint long uint long uint long uint long ulong float  double dec fix
    long long long long long long long long -     float  double dec fix
    ulong -   ulong -   ulong -   ulong -   ulong float  double dec -
    float  float  float  float  float  float  float  float  float  float  double - -
    double double double double double double double double double double double - -
    dec dec dec dec dec dec dec dec dec - - dec -
    fix fix fix fix fix fix fix fix -   - - -   fix)";

std::string ShortName(const Type& type) {
    constexpr std::pair<const Type*, const char*> cNames[] = {
        {&TypeOf<int32_t>(), "int"},    {&TypeOf<uint32_t>(), "uint"},        {&TypeOf<int64_t>(), "long"},
        {&TypeOf<uint64_t>(), "ulong"}, {&TypeOf<float>(), "float"},          {&TypeOf<double>(), "double"},
        {&TypeOf<Decimal>(), "dec"},    {&TypeOf<FixedPointNumber>(), "fix"}, {&TypeOf<bool>(), "bool"}};
    for (const auto& [known, name] : cNames)
        if (known == &type) return name;
    return std::string(type.Name());
}

TEST(Operations, ConvertNumbersToACommonType) {
    std::istringstream results(cResultTypes);
    int32_t pairs = 0;
    for (const Type* left : cNumbers)
        for (const Type* right : cNumbers) {
            std::string expected;
            results >> expected;
            pairs += expected != "-";
            for (int32_t op = 0; op <= static_cast<int32_t>(Operator::GreaterThanOrEqual); ++op) {
                const Operation* found = FindOperation(static_cast<Operator>(op), *left, *right);
                const bool isComparison = op >= static_cast<int32_t>(Operator::Equal);
                EXPECT_EQ(found ? ShortName(*found->result) : "-", isComparison && expected != "-" ? "bool" : expected)
                    << left->Name() << SymbolOf(static_cast<Operator>(op)) << right->Name();
            }
        }
    EXPECT_EQ(pairs, 149);
}

using MakeNode = Ref<Expression> (*)(Ref<Expression>, Ref<Expression>);
template<Operator O> Ref<Expression> Make(Ref<Expression> left, Ref<Expression> right) {
    return New<BinaryOperatorOf<O>>(std::move(left), std::move(right));
}
constexpr MakeNode cMakers[] = {
    &Make<Operator::Add>,         &Make<Operator::Subtract>,          &Make<Operator::Multiply>,
    &Make<Operator::Divide>,      &Make<Operator::Modulus>,           &Make<Operator::Equal>,
    &Make<Operator::NotEqual>,    &Make<Operator::LessThan>,          &Make<Operator::LessThanOrEqual>,
    &Make<Operator::GreaterThan>, &Make<Operator::GreaterThanOrEqual>};

template<class T> Ref<Expression> Literal(T value) { return New<LiteralExpression<T>>(std::move(value)); }

struct Case {
    Ref<Expression> left;
    const char* op;
    Ref<Expression> right;
    std::string result; // type and value, or the error
};

std::string EvaluateCase(const Case& each) {
    const Ref<InspectionTableRegistry> registry = New<InspectionTableRegistry>();
    Diagnostics diagnostics;
    ExpressionCompilationContext compilation{diagnostics, *registry, TypeOf<Shop>()};
    size_t op = 0;
    while (SymbolOf(static_cast<Operator>(op)) != each.op) ++op;
    const Ref<Expression> node = cMakers[op](each.left, each.right)->CompileOffline(compilation, nullptr);
    if (diagnostics.HasErrors()) return diagnostics.Errors()[0];
    try {
        const Value result = node->Evaluate(Context());
        return ShortName(result.GetType()) + " " + result.ToString();
    } catch (const OverflowException&) {
        return "overflow";
    } catch (const DivideByZeroException&) {
        return "zero divisor";
    } catch (const InvalidCastException&) {
        return "invalid cast";
    } catch (const ArgumentOutOfRangeException&) {
        return "out of range";
    }
}

TEST(Operations, AreDefinedAtTheirLimits) {
    constexpr int32_t cMinInt = INT32_MIN;
    constexpr uint64_t cTwiceRounded = (uint64_t{1} << 63) + (uint64_t{1} << 39) + 1;
    const auto fix = [](double value) { return Literal(FixedPointNumber(value)); };
    const DateTime last(DateTime::cMaxTicks, DateTimeKind::Utc);
    const Vector vector(FixedPointNumber(1), FixedPointNumber(2), FixedPointNumber(3));
    const Case cases[] = {
        {Literal(INT32_MAX), "+", Literal(1), "int -2147483648"},
        {Literal(0u), "-", Literal(1u), "uint 4294967295"},
        {Literal(4294967295u), "+", Literal(-1), "long 4294967294"},
        {Literal(uint16_t{65535}), "*", Literal(uint16_t{65535}), "int -131071"},
        {Literal(u'A'), "+", Literal(1), "int 66"},
        {Literal(cMinInt), "/", Literal(-1), "int -2147483648"},
        {Literal(cMinInt), "%", Literal(-1), "int 0"},
        {Literal(int16_t{-32768}), "/", Literal(int16_t{-1}), "int 32768"},
        {Literal(int8_t{-5}), "%", Literal(0u), "long -5"},
        {Literal(-7), "/", Literal(2), "int -3"},
        {Literal(cTwiceRounded), "==", Literal(0x1p63f), "bool True"},
        {Literal(16'777'217), "<", Literal(16'777'216.f), "bool False"},
        {Literal(1.f), "%", Literal(0.f), "float NaN"},
        {Literal(std::nan("")), ">=", Literal(std::nan("")), "bool False"},
        {Literal(std::nan("")), "!=", Literal(std::nan("")), "bool True"},
        {Literal(-1), "<", Literal(4294967295u), "bool True"},
        {Literal(Decimal(1)), "/", Literal(0), "zero divisor"},
        {Literal(Decimal::Parse("1.00")), "<=", Literal(1), "bool True"},

        {Literal(2), "-", fix(1.5), "fix 0.5"},
        {Literal(int64_t{4294967296}), "+", fix(0), "overflow"},
        {Literal(int64_t{4294967296}), ">", fix(7), "bool True"},
        {Literal(int64_t{4294967296}), "*", fix(1), "fix 4294967296"},
        {fix(0), "*", Literal(INT64_MAX), "fix 0"},
        {fix(5), "%", Literal(0), "fix 5"},
        {Literal(5), "/", fix(0), "fix 0"},
        {fix(2147483648), "*", fix(4), "overflow"},

        {Literal(vector), "*", fix(0.5), "Vector3`1 (0.5, 1, 1.5)"},
        {fix(2), "*", Literal(vector), "Vector3`1 (2, 4, 6)"},
        {Literal(vector), "/", fix(0), "Vector3`1 (0, 0, 0)"},
        {Literal(vector), "!=", Literal(vector), "bool False"},
        {Literal(vector), "*", Literal(vector),
         "Operator '*' can't be applied to operands of type 'Vector3`1' and 'Vector3`1'"},
        {Literal(last), "+", Literal(TimeSpan{1}), "out of range"},
        {Literal(last), "-", Literal(DateTime(DateTime::cMaxTicks - 10'000'000)), "TimeSpan 00:00:01"},
        {Literal(TimeSpan::MaxValue), "+", Literal(TimeSpan{1}), "overflow"},
        {Literal(TimeSpan{-1}), "<", Literal(TimeSpan{}), "bool True"},
        {Literal(last), "<", Literal(last),
         "Operator '<' can't be applied to operands of type 'DateTime' and 'DateTime'"},

        {Literal(Value()), "+", Literal<std::string>("a"), "String a"},
        {Literal(true), "+", Literal<std::string>("a"), "String Truea"},
        {Literal<std::string>("a"), "+", fix(0.5), "String a0.5"},
        {Literal<std::string>("a"), "==", Literal<std::string>("a"), "bool True"},
        {Literal(Value()), "==", Literal(Value()), "bool True"},
        {Literal(Value(3)), "==", Literal(Value(int64_t{3})), "bool False"},
        {Literal(Value(std::nan(""))), "==", Literal(Value(std::nan(""))), "bool True"},
        {Literal(Mood::Angry), "==", Literal(2), "bool True"},
        {Literal(Mood::Angry), "!=", Literal(Value()), "bool True"},
        {Literal(Mood::Angry), "==", Literal<std::string>("2"), "bool False"},
        {Literal(Mood::Angry), "==", Literal(int64_t{2}), "invalid cast"},
        {Literal(Value(2)), "==", Literal(Mood::Angry), "bool False"},
    };
    for (const Case& each : cases)
        EXPECT_EQ(EvaluateCase(each), each.result) << each.left->ToString() << each.op << each.right->ToString();
}

} // namespace
