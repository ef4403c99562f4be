#include "core/helpers/ValueConversion.h"

#include "core/numbers/FixedPointNumber.h"
#include "runtime/numbers/Decimal.h"
#include "runtime/text/Strings.h"
#include "runtime/time/DateTime.h"

#include <gtest/gtest.h>

#include <cmath>

namespace Qz::Core {
namespace {

enum class Color : uint8_t { Red, Green };

constexpr const Type* cTargets[] = {
    &TypeOf<bool>(),    &TypeOf<int8_t>(),   &TypeOf<uint8_t>(),     &TypeOf<int16_t>(),  &TypeOf<uint16_t>(),
    &TypeOf<int32_t>(), &TypeOf<uint32_t>(), &TypeOf<int64_t>(),     &TypeOf<uint64_t>(), &TypeOf<float>(),
    &TypeOf<double>(),  &TypeOf<Decimal>(),  &TypeOf<std::string>(),
};

std::string TryConvert(const Value& value, const Type& type) {
    try {
        const Value result = ConvertScalar(value, type);
        return &result.GetType() == &type ? result.ToString() : "a " + result.GetType().FullName();
    } catch (const OverflowException&) {
        return "big";
    } catch (const FormatException&) {
        return "bad";
    } catch (const InvalidCastException&) {
        return "no";
    }
}

TEST(ValueConversion, ConvertsBetweenAllScalarTypes) {
    // Each value converted to bool, int8, uint8, int16, uint16, int32, uint32, int64, uint64, float, double, Decimal
    // and text. "big" means an overflow, "bad" means text in the wrong format, and "no" means that there is no such
    // conversion.
    const std::pair<Value, const char*> cases[] = {
        {true, "True 1 1 1 1 1 1 1 1 1 1 1 True"},
        {int8_t{-1}, "True -1 big -1 big -1 big -1 big -1 -1 -1 -1"},
        {uint8_t{200}, "True big 200 200 200 200 200 200 200 200 200 200 200"},
        {int16_t{-300}, "True big big -300 big -300 big -300 big -300 -300 -300 -300"},
        {uint16_t{60000}, "True big big big 60000 60000 60000 60000 60000 60000 60000 60000 60000"},
        {int32_t{-70000}, "True big big big big -70000 big -70000 big -70000 -70000 -70000 -70000"},
        {uint32_t{3000000000},
         "True big big big big big 3000000000 3000000000 3000000000 3E+09 3000000000 3000000000 3000000000"},
        {int64_t{-5000000000},
         "True big big big big big big -5000000000 big -5E+09 -5000000000 -5000000000 -5000000000"},
        {uint64_t{1} << 63, "True big big big big big big big 9223372036854775808 9.223372E+18 9.22337203685478E+18 "
                            "9223372036854775808 9223372036854775808"},
        {2.5f, "True 2 2 2 2 2 2 2 2 2.5 2.5 2.5 2.5"},
        {-3.5, "True -4 big -4 big -4 big -4 big -3.5 -3.5 -3.5 -3.5"},
        {1e300, "True big big big big big big big big big 1E+300 big 1E+300"},
        {std::nan(""), "True big big big big big big big big NaN NaN big NaN"},
        {Decimal::Parse("0.5"), "True 0 0 0 0 0 0 0 0 0.5 0.5 0.5 0.5"},
        {Decimal::MaxValue, "True big big big big big big big big 7.922816E+28 7.92281625142643E+28 "
                            "79228162514264337593543950335 79228162514264337593543950335"},
        {"True", "True bad bad bad bad bad bad bad bad bad bad bad True"},
        {"-12", "bad -12 big -12 big -12 big -12 big -12 -12 -12 -12"},
        {"1.5", "bad bad bad bad bad bad bad bad bad 1.5 1.5 1.5 1.5"},
        {"x", "bad bad bad bad bad bad bad bad bad bad bad bad x"},
        {0, "False 0 0 0 0 0 0 0 0 0 0 0 0"},
        {Color::Green, "True 1 1 1 1 1 1 1 1 1 1 1 1"},
        {Math::FixedPointNumber(-2.25),
         "True -3 253 -3 65533 -3 4294967293 -3 18446744073709551613 -2.25 -2.25 -2.25 -2.25"},
        {u'a', "no 97 97 97 97 97 97 97 97 no no no a"},
    };
    for (const auto& [value, expected] : cases) {
        const auto results = Split(expected, ' ');
        ASSERT_EQ(results.size(), std::size(cTargets));
        for (size_t i = 0; i < results.size(); ++i)
            EXPECT_EQ(TryConvert(value, *cTargets[i]), results[i])
                << value.GetType().FullName() << " " << value.ToString() << " to " << cTargets[i]->FullName();
    }
}

TEST(ValueConversion, ConvertsCharactersAndDates) {
    const DateTime launch({2021, 3, 4, 5, 6, 7});
    const std::tuple<Value, const Type*, const char*> cases[] = {
        {97, &TypeOf<char16_t>(), "a"},
        {70'000, &TypeOf<char16_t>(), "big"},
        {2.5, &TypeOf<char16_t>(), "no"},
        {"\u00e9", &TypeOf<char16_t>(), "\u00e9"},
        {"ab", &TypeOf<char16_t>(), "bad"},
        {"2021-03-04 05:06:07", &TypeOf<DateTime>(), "03/04/2021 05:06:07"},
        {launch, &TypeOf<std::string>(), "03/04/2021 05:06:07"},
        {launch, &TypeOf<int64_t>(), "no"},
        {5, &TypeOf<DateTime>(), "no"},
        {u'a', &TypeOf<DateTime>(), "no"},
    };
    for (const auto& [value, type, expected] : cases)
        EXPECT_EQ(TryConvert(value, *type), expected) << value.ToString() << " to " << type->FullName();
}

TEST(ValueConversion, ConvertsEmptyValuesOnlyToNullableTypes) {
    EXPECT_EQ(ConvertTo<std::string>(Value()), "");
    EXPECT_EQ(ConvertTo<std::optional<int32_t>>(Value()), std::nullopt);
    EXPECT_EQ(ConvertTo<std::optional<int32_t>>(Value("5")), 5);
    EXPECT_EQ(ConvertTo<Ref<Object>>(Value()), nullptr);
    EXPECT_TRUE(ConvertTo<Value>(Value()).IsEmpty());
    EXPECT_THROW(ConvertTo<int32_t>(Value()), InvalidCastException);
    EXPECT_THROW(ConvertTo<Color>(Value(1)), InvalidCastException);
    EXPECT_EQ(ConvertTo<Color>(Value(Color::Green)), Color::Green);
}

TEST(ValueConversion, RecognizesNumericTypes) {
    for (const Type* type : cTargets)
        EXPECT_EQ(IsNumericType(*type), type != &TypeOf<std::string>()) << type->FullName();
    EXPECT_TRUE(IsNumericType(TypeOf<Color>()) && IsNumericType(TypeOf<Math::FixedPointNumber>()));
    EXPECT_FALSE(IsNumericType(TypeOf<char16_t>()) || IsNumericValue(Value("5")));
    EXPECT_TRUE(IsNumericValue(Value()));
}

} // namespace
} // namespace Qz::Core
