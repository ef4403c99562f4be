#include "core/random/LCGRandom.h"
#include "expressions/Shop.h"
#include "expressions/functions/JsonFunctions.h"
#include "expressions/functions/Math.h"

#include <cmath>

using namespace Game;
using namespace Qz::Express;
using GlobalContext::Math;

namespace {

constexpr double cInfinity = INFINITY;

TEST(MathFunctions, HandleLimitsInfinityAndNaN) {
    EXPECT_EQ(Math::Abs(INT32_MIN), INT32_MIN);
    EXPECT_TRUE(std::isnan(Math::Min(NAN, 1.f)) && std::isnan(Math::Max(1.0, std::nan(""))));
    EXPECT_TRUE(std::signbit(Math::Max(0.0, -0.0)));

    EXPECT_EQ(Math::Clamp(11, 0, 10), 10);
    EXPECT_EQ(Math::Clamp(5, 10, 0), 10);
    EXPECT_EQ(Math::Clamp(std::nan(""), 0.0, 1.0), 0);
    EXPECT_TRUE(std::isnan(Math::Clamp(0.5, 0.0, std::nan(""))));

    constexpr double cRounded[][2] = {{0.5, 0}, {1.5, 2}, {2.5, 2}, {-1.5, -2}, {2.4, 2}, {cInfinity, cInfinity}};
    for (const auto& [value, rounded] : cRounded) EXPECT_EQ(Math::Round(value), rounded);

    EXPECT_TRUE(std::isnan(Math::Pow(1.0, std::nan(""))) && std::isnan(Math::Pow(-1.0, cInfinity)));
    EXPECT_TRUE(std::isnan(Math::Pow(-8.0, 1 / 3.0)) && std::isnan(Math::Pow(-cInfinity, 0.5)));
    EXPECT_EQ(Math::Pow(0.5, -cInfinity), cInfinity);

    EXPECT_EQ(Math::ToFixedPointNumber(TimeSpan{1}).Raw(), 107);
    EXPECT_EQ(Math::ToFixedPointNumber(TimeSpan::FromMilliseconds(-250)), FixedPointNumber(-0.25));
    EXPECT_THROW(Math::ToFixedPointNumber(TimeSpan::FromDays(73'000)), OverflowException);
}

// Phones and the server have different C libraries, but their results must be identical to the last bit.
TEST(MathFunctions, ComputeTheSameOnEveryMachine) {
    Core::LCGRandom luck(1);
    uint64_t hash = 0;
    const auto add = [&](double result, double library) {
        EXPECT_NEAR(result, library, 1e-14 * std::fabs(library));
        hash = hash * 31 + std::bit_cast<uint64_t>(result);
    };
    for (int32_t i = 0; i < 10'000; ++i) {
        const double base = luck.Range(1, 1'000'000) / 1024.0, exponent = luck.Range(-50'000, 50'000) / 1024.0;
        add(Math::Pow(base, exponent), std::pow(base, exponent));
        add(Math::Sin(exponent), std::sin(exponent));
        add(Math::Cos(base), std::cos(base));
    }
    EXPECT_EQ(hash, 9818098197655973934u);
    EXPECT_LE(std::fabs(Math::Sin(1e300)), 1);

    constexpr double cPowers[][3] = {{10, 3, 1000},           {4, 0.5, 2},
                                     {8, 1 / 3.0, 2},         {-2, 3, -8},
                                     {-2, -2, 0.25},          {7, 0, 1},
                                     {1, 1e300, 1},           {0.9, 1e300, 0},
                                     {2, -1074, 5e-324},      {2, 1024, cInfinity},
                                     {5e-324, 0.5, 0x1p-537}, {-3, -1e3, 0}};
    for (const auto& [base, exponent, power] : cPowers)
        EXPECT_EQ(Math::Pow(base, exponent), power) << base << '^' << exponent;
}

struct Case {
    const char* text;
    const char* result; // the value, "none" if it is empty, or the exception's message
};

TEST(JsonFunctions, ConvertValuesAndReportMissingOnes) {
    constexpr Case cCases[] = {
        {"Json.AsLong(' 42 ')", "42"},
        {"Json.AsLong('3.5')", "none"},
        {"Json.AsLong(3ff)", "3"},
        {"Json.AsNumber('+1.5')", "1.5"},
        {"Json.AsNumber(' 1')", "none"},
        {"Json.AsBool(' FALSE ')", "False"},
        {"Json.AsBool(1)", "True"},
        {"Json.AsBool('yes')", "none"},
        {"Json.AsString(true)", "True"},
        {"Json.AsString(Data, 'inner')", "none"},
        {R"(Json.Stringify(Json.AsArrayOfLongs(Json.FromString('[1, null, "7", 2.5]'))))", "[1,0,7,0]"},
        {"Json.Stringify(Json.AsArrayOfStrings('abc'))", R"(["a","b","c"])"},
        {"Json.Stringify(Json.AsArray(5))", "[5]"},
        {"Json.Stringify(Json.AsMap(Stock))", R"({"bowler":3})"},
        {"Json.Stringify(Json.AsMapOfNumbers(Names))", R"({"7":"0"})"},
        {"Json.AsMap(5)", "none"},
        {"Json.SafeFromString('[')", "none"},
        {"Json.RequireLong(Data, 'count')", "3"},
        {"Json.RequireLong(Data, 'rate')",
         "Json entry 'rate' of type 'String' could not convert value '0.25' to a long"},
        {"Json.RequireLong(Data, ['inner', 'none'])", "Json key 'none' not found when resolving path 'inner.none'"},
        {"Json.RequireLong(Data, ['count', 'none'])", "Json key 'count' not found when resolving path 'count.none'"},
        {"Json.RequireString(Data, 'inner')", "Expected a non collection value"},
        {"Json.RequireBool(Data, 'none')", "The given key 'none' was not present."},
        {"Json.RequireMap(5)", "Could not convert value of type 'Int32' to a map"},
        {"Json.DateTimeToUnixTs(Json.DateTimeFromUnixTs(1234567l))", "1234567"},
    };
    const Ref<Shop> shop = New<Shop>();
    for (const Case& each : cCases) {
        const auto expression = Compile<Shop, Value>(each.text);
        std::string result;
        try {
            const Value value = expression->Evaluate(shop);
            result = value.IsEmpty() ? "none" : value.ToString();
        } catch (const Exception& failure) {
            result = failure.Message();
        }
        EXPECT_EQ(result, each.result) << each.text;
    }
}

} // namespace
