#include "core/conversion/TypeUtil.h"
#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz::Core::TypeExtensions {
namespace {

using Math::FixedPointNumber, Math::Vector2, Math::Vector3;

struct NumberType {
    const Type* type;
    const Type* vector2;
    const Type* vector3;
    Value (*makeVector2)(const Value& component);
    Value (*makeVector3)(const Value& component);
};
template<class T>
constexpr NumberType cType{&TypeOf<T>(), &TypeOf<Vector2<T>>(), &TypeOf<Vector3<T>>(),
                           [](const Value& v) { return Value(Vector2<T>(T(), v.As<T>())); },
                           [](const Value& v) { return Value(Vector3<T>(v.As<T>(), T(), v.As<T>())); }};
const NumberType cTypes[] = {cType<uint8_t>, cType<int8_t>,   cType<char16_t>,        cType<int16_t>,  cType<uint16_t>,
                             cType<int32_t>, cType<uint32_t>, cType<int64_t>,         cType<uint64_t>, cType<float>,
                             cType<double>,  cType<Decimal>,  cType<FixedPointNumber>};

const NumberType& TypeOfNumber(const Value& value) {
    return *std::ranges::find(cTypes, &value.GetType(), &NumberType::type);
}

std::string ExactText(const Value& value) {
    if (value.Is<char16_t>()) return std::to_string(static_cast<int>(value.As<char16_t>()));
    if (value.Is<FixedPointNumber>()) return value.As<FixedPointNumber>().ToExactString();
    return value.ToString(value.Is<float>() || value.Is<double>() ? "R" : "", InvariantCulture());
}

// Converts `source` to each number type and returns the results: "=" for its own type, "-" if there is no conversion,
// and "!" if the conversion overflows. Also checks that vectors are converted in the same way.
std::string Conversions(const Value& source) {
    const NumberType& from = TypeOfNumber(source);
    std::string all;
    for (const NumberType& to : cTypes) {
        if (!all.empty()) all += ' ';
        const auto convert = TypeUtil::TryGetConversionFunc(*from.type, *to.type);
        const auto convert2 = TypeUtil::TryGetConversionFunc(*from.vector2, *to.vector2);
        const auto convert3 = TypeUtil::TryGetConversionFunc(*from.vector3, *to.vector3);
        EXPECT_EQ(bool(convert), bool(convert2));
        EXPECT_EQ(bool(convert), bool(convert3));
        if (!convert) {
            all += '-';
        } else if (&from == &to) {
            all += '=';
        } else {
            try {
                const Value result = convert(source);
                EXPECT_EQ(&result.GetType(), to.type);
                all += ExactText(result);
                EXPECT_EQ(convert2(from.makeVector2(source)).ToString(), to.makeVector2(result).ToString());
                EXPECT_EQ(convert3(from.makeVector3(source)).ToString(), to.makeVector3(result).ToString());
            } catch (const OverflowException&) {
                all += '!';
                EXPECT_THROW(convert2(from.makeVector2(source)), OverflowException);
                EXPECT_THROW(convert3(from.makeVector3(source)), OverflowException);
            }
        }
    }
    return all;
}

TEST(NumberConversions, HaveTheSameResultsOnAllPlatforms) {
    const double cInfinity = std::numeric_limits<double>::infinity(), cNaN = std::nan("");
    const float cInfinityF = std::numeric_limits<float>::infinity();
    // The results for uint8, int8, char16, int16, uint16, int32, uint32, int64, uint64, float, double, Decimal and
    // FixedPointNumber.
    const std::pair<Value, const char*> cases[] = {
        {uint8_t(200), "= -56 200 200 200 200 200 200 200 200 200 200 -"},
        {int8_t(-1), "255 = 65535 -1 65535 -1 4294967295 -1 18446744073709551615 -1 -1 -1 -1"},
        {char16_t(65535), "255 -1 = -1 65535 65535 65535 65535 65535 65535 65535 65535 -"},
        {int16_t(-300), "212 -44 65236 = 65236 -300 4294966996 -300 18446744073709551316 -300 -300 -300 -300"},
        {uint16_t(65535), "255 -1 65535 -1 = 65535 65535 65535 65535 65535 65535 65535 -"},
        {int32_t(70000), "112 112 4464 4464 4464 = 70000 70000 70000 70000 70000 70000 70000"},
        {int32_t(-1), "255 -1 65535 -1 65535 = 4294967295 -1 18446744073709551615 -1 -1 -1 -1"},
        {uint32_t(4294967295u),
         "255 -1 65535 -1 65535 -1 = 4294967295 4294967295 4.2949673E+09 4294967295 4294967295 -"},
        {uint32_t(16777217), "1 1 1 1 1 16777217 = 16777217 16777217 16777216 16777217 16777217 -"},
        {int64_t(4294967295),
         "255 -1 65535 -1 65535 -1 4294967295 = 4294967295 4.2949673E+09 4294967295 4294967295 4294967295"},
        {int64_t(-4294967297),
         "255 -1 65535 -1 65535 -1 4294967295 = 18446744069414584319 -4.2949673E+09 -4294967297 -4294967297 !"},
        {int64_t{1} << 62,
         "0 0 0 0 0 0 0 = 4611686018427387904 4.611686E+18 4.611686018427388E+18 4611686018427387904 !"},
        {uint64_t(4294967296), "0 0 0 0 0 0 0 4294967296 = 4.2949673E+09 4294967296 4294967296 !"},
        {(uint64_t{1} << 63) + (uint64_t{1} << 39) + 1,
         "1 1 1 1 1 1 1 -9223371487098961919 = 9.223372E+18 9.22337258661059E+18 9223372586610589697 !"},
        {2.9f, "2 2 2 2 2 2 2 2 2 = 2.9000000953674316 2.9 2.900000095367431640625"},
        {-2.9f, "254 -2 65534 -2 65534 -2 4294967294 -2 18446744073709551614 = -2.9000000953674316 -2.9 "
                "-2.900000095367431640625"},
        {0.1f, "0 0 0 0 0 0 0 0 0 = 0.10000000149011612 0.1 0.100000001490116119384765625"},
        {std::nanf(""), "0 0 0 0 0 0 0 0 0 = NaN ! 0"},
        {cInfinityF, "255 0 65535 0 65535 -2147483648 4294967295 -9223372036854775808 18446744073709551615 = Infinity "
                     "! -8589934592"},
        {-cInfinityF,
         "0 0 0 0 0 -2147483648 2147483648 -9223372036854775808 9223372036854775808 = -Infinity ! -8589934592"},
        {5e9f, "255 -1 65535 -1 65535 2147483647 4294967295 5000000000 5000000000 = 5000000000 5000000000 5000000000"},
        {-1.5f, "255 -1 65535 -1 65535 -1 4294967295 -1 18446744073709551615 = -1.5 -1.5 -1.5"},
        {300.7, "44 44 300 300 300 300 300 300 300 300.7 = 300.7 300.700000000186264514923095703125"},
        {-1.0, "255 -1 65535 -1 65535 -1 4294967295 -1 18446744073709551615 -1 = -1 -1"},
        {200.0, "200 -56 200 200 200 200 200 200 200 200 = 200 200"},
        {1e10, "255 -1 65535 -1 65535 2147483647 4294967295 10000000000 10000000000 1E+10 = 10000000000 "
               "8589934591.999999999068677425384521484375"},
        {3e9, "255 -1 65535 -1 65535 2147483647 3000000000 3000000000 3000000000 3E+09 = 3000000000 3000000000"},
        {-3e9, "0 0 0 0 0 -2147483648 2147483648 -3000000000 18446744070709551616 -3E+09 = -3000000000 -3000000000"},
        {0.1, "0 0 0 0 0 0 0 0 0 0.1 = 0.1 0.100000000558793544769287109375"},
        {1e20, "255 -1 65535 -1 65535 2147483647 4294967295 9223372036854775807 18446744073709551615 1E+20 = "
               "100000000000000000000 8589934591.999999999068677425384521484375"},
        {1e300, "255 -1 65535 -1 65535 2147483647 4294967295 9223372036854775807 18446744073709551615 Infinity = ! "
                "8589934591.999999999068677425384521484375"},
        {cNaN, "0 0 0 0 0 0 0 0 0 NaN = ! 0"},
        {cInfinity, "255 0 65535 0 65535 -2147483648 4294967295 -9223372036854775808 18446744073709551615 Infinity = ! "
                    "-8589934592"},
        {-cInfinity,
         "0 0 0 0 0 -2147483648 2147483648 -9223372036854775808 9223372036854775808 -Infinity = ! -8589934592"},
        {1e29, "255 -1 65535 -1 65535 2147483647 4294967295 9223372036854775807 18446744073709551615 1E+29 = ! "
               "8589934591.999999999068677425384521484375"},
        {1e-30, "0 0 0 0 0 0 0 0 0 1E-30 = 0 0.000000000931322574615478515625"},
        {Decimal::Parse("255.9"), "255 ! 255 255 255 255 255 255 255 255.9 255.9 = -"},
        {Decimal::Parse("-0.5"), "0 0 0 0 0 0 0 0 0 -0.5 -0.5 = -"},
        {Decimal::Parse("-2.9"), "! -2 ! -2 ! -2 ! -2 ! -2.9 -2.9 = -"},
        {Decimal::MaxValue, "! ! ! ! ! ! ! ! ! 7.9228163E+28 7.922816251426434E+28 = -"},
        {FixedPointNumber(2.75), "2 2 2 2 2 2 2 2 2 2.75 2.75 2 ="},
        {FixedPointNumber(-2.25), "253 -3 65533 -3 65533 -3 4294967293 -3 18446744073709551614 -2.25 -2.25 -3 ="},
        {FixedPointNumber(16777217), "1 1 1 1 1 16777217 16777217 16777217 16777216 16777216 16777217 16777217 ="},
        {FixedPointNumber(8589934591.0),
         "255 -1 65535 -1 65535 -1 4294967295 8589934591 8589934592 8.589935E+09 8589934591 8589934591 ="},
    };
    for (const auto& [source, expected] : cases)
        EXPECT_EQ(Conversions(source), expected) << source.GetType().FullName() << " " << ExactText(source);
}

TEST(NumberConversions, AreImplicitIfTheyKeepTheMagnitude) {
    const char* const cases[] = {"=EEIIIIIIIII-", "E=EIEIEIEIIIE", "EE=EIIIIIIII-", "EEE=EIEIEIIIE", "EEEE=IIIIIII-",
                                 "EEEEE=EIEIIIE", "EEEEEE=IIIII-", "EEEEEEE=EIIIE", "EEEEEEEE=IIIE", "EEEEEEEEE=IEE",
                                 "EEEEEEEEEE=EE", "EEEEEEEEEEE=-", "EEEEEEEEEEEE="};
    const auto kindOf = [](const Type& from, const Type& to) {
        if (&from == &to) return '=';
        if (TypeUtil::TryGetImplicitConversionFunc(from, to)) return 'I';
        return TypeUtil::TryGetConversionFunc(from, to) ? 'E' : '-';
    };
    for (size_t i = 0; i < std::size(cTypes); ++i) {
        std::string scalars, vectors2, vectors3;
        for (const NumberType& to : cTypes) {
            scalars += kindOf(*cTypes[i].type, *to.type);
            vectors2 += kindOf(*cTypes[i].vector2, *to.vector2);
            vectors3 += kindOf(*cTypes[i].vector3, *to.vector3);
        }
        EXPECT_EQ(scalars, cases[i]);
        EXPECT_EQ(vectors2, cases[i]);
        EXPECT_EQ(vectors3, cases[i]);
    }
}

} // namespace
} // namespace Qz::Core::TypeExtensions
