#include "core/conversion/TypeUtil.h"

#include "core/vectors/Vector2.h"
#include "core/vectors/Vector3.h"
#include "runtime/Exception.h"

#include <gtest/gtest.h>

namespace Qz::Core::TypeExtensions {

using Math::FixedPointNumber, Math::Vector2, Math::Vector3;

enum class Suit : int32_t { Hearts = 3 };

// Two classes whose objects stand for numbers, and a struct with its own conversion operators.
class Meter : public Object {
public:
    explicit Meter(FixedPointNumber level) : _level(level) {}
    static void Describe(DescriptionOf<Meter>& type) {
        type.Implicit([](const Ref<Meter>& meter) { return meter->_level; }).Mark(StandsForNumber{});
    }

private:
    FixedPointNumber _level;
};

class Pool : public Object {
public:
    static void Describe(DescriptionOf<Pool>& type) {
        type.Implicit([](const Ref<Pool>&) { return 7; }).Mark(StandsForNumber{});
    }
};

struct Celsius {
    double degrees = 0;
    static void Describe(DescriptionOf<Celsius>& type) {
        type.Explicit([](const Celsius& celsius) {
            if (celsius.degrees < -273) throw ArgumentException("colder than cold");
            return static_cast<int32_t>(celsius.degrees);
        });
        type.Implicit([](const Celsius& celsius) { return std::to_string(celsius.degrees); });
    }
};

namespace {

std::string MessageOf(auto&& action) {
    try {
        action();
    } catch (const Exception& failure) {
        return failure.Message();
    }
    return "nothing was thrown";
}

TEST(TypeUtil, ConvertsValuesAndRejectsImpossibleConversions) {
    EXPECT_EQ(TypeUtil::Convert<int64_t>(Value(5)), 5);
    EXPECT_EQ(TypeUtil::Convert<int32_t>(Value(5)), 5);
    EXPECT_EQ(TypeUtil::Convert<double>(Value(FixedPointNumber(1.5))), 1.5);
    EXPECT_EQ(TypeUtil::Convert<std::string>(Value("as it is")), "as it is");
    EXPECT_FALSE(TypeUtil::Convert<Ref<Meter>>(Value()));

    EXPECT_EQ(MessageOf([] { TypeUtil::Convert<int32_t>(Value()); }), "type System.Int32 is not a nullable type");
    EXPECT_EQ(MessageOf([] { TypeUtil::Convert<bool>(Value(1)); }),
              "unable to convert type System.Int32 to type System.Boolean");
    EXPECT_EQ(TypeUtil::TryConvert<bool>(Value(1)), std::nullopt);
    EXPECT_EQ(TypeUtil::TryImplicitConvert<int32_t>(Value(int64_t{42})), std::nullopt);
    EXPECT_EQ(TypeUtil::TryConvert<int32_t>(Value(int64_t{42})), 42);
    EXPECT_TRUE(TypeUtil::TryConvert<std::optional<int32_t>>(Value()).has_value());
}

TEST(TypeUtil, ReturnsConversionFunctionsForGivenTypes) {
    const auto widen = TypeUtil::TryGetConversionFunc<int32_t, int64_t>();
    EXPECT_EQ(widen(-5), -5);
    EXPECT_EQ(widen, (TypeUtil::TryGetImplicitConversionFunc<int32_t, int64_t>()));
    EXPECT_EQ((TypeUtil::TryGetConversionFunc<int32_t, int32_t>()(5)), 5);
    EXPECT_FALSE((TypeUtil::TryGetConversionFunc<uint8_t, FixedPointNumber>()));
    const auto move = TypeUtil::TryGetConversionFunc<Vector3<int32_t>, Vector3<Decimal>>();
    EXPECT_EQ(move({1, -2, 3}), Vector3<Decimal>(1, -2, 3));
    EXPECT_FALSE((TypeUtil::TryGetConversionFunc<Vector3<int32_t>, Vector2<int32_t>>()));

    const auto fromAny = TypeUtil::TryGetConversionFunc<int64_t>(TypeOf<int32_t>());
    EXPECT_EQ(fromAny(Value(5)), 5);
    EXPECT_EQ(fromAny(Value(Suit::Hearts)), 3);
    EXPECT_THROW(fromAny(Value(int64_t{5})), InvalidCastException);
    EXPECT_THROW(fromAny(Value()), NullReferenceException);

    const auto untyped = TypeUtil::TryGetConversionFunc(TypeOf<Vector2<int32_t>>(), TypeOf<Vector2<int64_t>>());
    EXPECT_EQ(untyped(Value(Vector2<int32_t>(1, -2))), Value(Vector2<int64_t>(1, -2)));
    EXPECT_THROW(untyped(Value(Vector3<int32_t>())), InvalidCastException);
}

TEST(TypeUtil, ConvertsObjectsThatStandForNumbers) {
    const auto meter = New<Meter>(FixedPointNumber(2.75));
    const Value pool = New<Pool>();
    EXPECT_EQ(TypeUtil::TryImplicitConvert<FixedPointNumber>(Value(meter)), FixedPointNumber(2.75));
    EXPECT_EQ(TypeUtil::Convert<int32_t>(Value(meter)), 2);
    EXPECT_EQ(TypeUtil::TryImplicitConvert<int32_t>(Value(meter)), std::nullopt);
    EXPECT_EQ(TypeUtil::TryImplicitConvert<float>(pool), 7.0f);
    EXPECT_EQ(TypeUtil::TryImplicitConvert<uint64_t>(pool), std::nullopt);
    EXPECT_EQ(TypeUtil::TryConvert<uint64_t>(pool), 7u);
    EXPECT_EQ(TypeUtil::TryConvert<FixedPointNumber>(pool), std::nullopt);

    const auto measure = TypeUtil::TryGetConversionFunc<Ref<Meter>, double>();
    EXPECT_EQ(measure(meter), 2.75);
    EXPECT_THROW(measure(nullptr), NullReferenceException);
    EXPECT_THROW(TypeUtil::TryGetConversionFunc<double>(TypeOf<Meter>())(Value()), NullReferenceException);
    EXPECT_THROW(TypeUtil::TryGetConversionFunc(TypeOf<Meter>(), TypeOf<double>())(Value()), NullReferenceException);

    const auto both = TypeUtil::TryGetConversionFunc<Vector2<Ref<Meter>>, Vector2<double>>();
    EXPECT_EQ(both({meter, New<Meter>(FixedPointNumber(-1))}), Vector2<double>(2.75, -1));
    EXPECT_THROW(both({meter, nullptr}), NullReferenceException);
}

TEST(TypeUtil, FindsConversionOperators) {
    const Type &celsius = TypeOf<Celsius>(), &integer = TypeOf<int32_t>();
    EXPECT_TRUE(TypeUtil::HasConversionFunc(&celsius, &integer));
    EXPECT_FALSE(TypeUtil::HasRegisteredConversionFunc(&celsius, &integer));
    EXPECT_FALSE(TypeUtil::HasConversionFunc(&celsius, &TypeOf<int64_t>())); // the operator returns an int32_t
    EXPECT_FALSE(TypeUtil::HasConversionFunc(nullptr, &integer));
    EXPECT_FALSE(TypeUtil::TryGetImplicitConversionFunc(celsius, integer));
    EXPECT_EQ((TypeUtil::TryGetConversionFunc<Celsius, int32_t>()({21.5})), 21);
    EXPECT_EQ(TypeUtil::TryImplicitConvert<std::string>(Value(Celsius{1})), "1.000000");
    EXPECT_EQ(MessageOf([] { TypeUtil::TryConvert<int32_t>(Value(Celsius{-300})); }), "colder than cold");

    EXPECT_TRUE(TypeUtil::TryGetConversionFunc(celsius, integer, true)); // `true` also registers the conversion
    EXPECT_TRUE(TypeUtil::HasRegisteredConversionFunc(&celsius, &integer));
    EXPECT_FALSE(TypeUtil::TryGetImplicitConversionFunc(celsius, integer));
}

TEST(TypeUtil, ComparesNumbersOfAllTypes) {
    const int64_t beyondFloat = (1 << 24) + 1;
    const struct {
        Value left, right;
        bool areEqual, areEqualSwapped;
    } cases[] = {
        {Value(), Value(), true, true},
        {Value(), 0, false, false},
        {1, int64_t{1}, true, true},
        {Suit::Hearts, uint8_t(3), true, true},
        {-1, ~uint64_t{0}, false, false},
        {uint8_t(200), uint64_t{200}, true, true},
        {beyondFloat, float(1 << 24), true, false},
        {0.5f, 0.5, true, true},
        {1.0, Decimal(1), false, false},
        {1, Decimal::Parse("1.0"), true, true},
        {1, FixedPointNumber(1), true, true},
        {int64_t{1} << 32, FixedPointNumber::CreateRaw(int64_t{1} << 62), false, false},
        {uint64_t{1}, FixedPointNumber(1.5), false, false},
        {uint64_t{1} << 32, FixedPointNumber::CreateRaw(int64_t{1} << 62), true, true},
        {FixedPointNumber(0.5), 0.5f, true, true},
        {FixedPointNumber(0.5), Decimal::Parse("0.5"), true, true},
        {std::nan(""), std::nan(""), false, false},
        {true, true, false, false},
        {u'a', u'a', false, false},
        {"1", 1, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(TypeUtil::BoxedNumericEquals(c.left, c.right), c.areEqual) << &c - cases;
        EXPECT_EQ(TypeUtil::BoxedNumericEquals(c.right, c.left), c.areEqualSwapped) << &c - cases;
    }
}

} // namespace
} // namespace Qz::Core::TypeExtensions
