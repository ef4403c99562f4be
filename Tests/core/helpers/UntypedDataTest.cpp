#include "core/helpers/UntypedData.h"

#include <gtest/gtest.h>

namespace Qz::Core {
namespace {

using ValueMap = Dictionary<std::string, Value>;

template<class Failure, class Call> std::string MessageFrom(const Call& call) {
    try {
        call();
    } catch (const Failure& failure) {
        return failure.Message();
    }
    return "no failure";
}

template<class Map> void ReadConverted(const Map& map) {
    EXPECT_EQ(GetAndConvert<int32_t>(map, "number"), 5);
    EXPECT_EQ(GetAndConvert<int32_t>(map, "text"), 12);
    EXPECT_EQ(GetAndConvert<int32_t>(map, "none", 7), 7);
    EXPECT_EQ(MessageFrom<InvalidOperationException>([&] { GetAndConvert<int32_t>(map, "none"); }),
              "dictionary does not contain key: none");
    EXPECT_THROW(GetAndConvert<bool>(map, "text", false), FormatException);

    EXPECT_EQ(GetAndConvertNested<std::string>(map, "a/b/c"), "deep");
    EXPECT_EQ(GetAndConvertNested<std::string>(map, "a/b/d", "other"), "other");
    EXPECT_EQ(MessageFrom<InvalidOperationException>([&] { GetAndConvertNested<std::string>(map, "a/x/c", "other"); }),
              "dictionary does not contain key: x");
    EXPECT_EQ(MessageFrom<InvalidOperationException>([&] { GetAndConvertNested<std::string>(map, "a//c"); }),
              "dictionary does not contain key: ");
    EXPECT_THROW(GetAndConvertNested<std::string>(map, "number/c", "other"), InvalidCastException);

    EXPECT_EQ(TryGetValueAs<int32_t>(map, "text"), 12);
    EXPECT_EQ(TryGetValueAs<bool>(map, "text"), std::nullopt);
    EXPECT_EQ(TryGetValueAs<int32_t>(map, "null"), std::nullopt);
    EXPECT_EQ(TryGetValueAs<std::string>(map, "null"), "");

    EXPECT_EQ(GetOrDefaultAs<int64_t>(map, "number"), 5);
    EXPECT_EQ(GetOrDefaultAs<int32_t>(map, "number", -1), -1);
    EXPECT_EQ(GetOrDefaultAs<std::string>(map, "null", "other"), "other");
}

TEST(UntypedData, ReadsAndConverts) {
    ReadConverted(JsonObject{
        {"number", 5}, {"text", "12"}, {"null", nullptr}, {"a", JsonObject{{"b", JsonObject{{"c", "deep"}}}}}});
    ReadConverted(ValueMap{
        {"number", int64_t{5}}, {"text", "12"}, {"null", nullptr}, {"a", ValueMap{{"b", ValueMap{{"c", "deep"}}}}}});
}

TEST(UntypedData, TryGetReadsTheFirstElementOrTheValueItself) {
    const Value several = Array<Value>{"first", 2};
    EXPECT_EQ(TryGet<std::string>(several), "first");
    EXPECT_EQ(TryGet<int32_t>(several), std::nullopt);
    EXPECT_EQ(TryGet<Array<Value>>(several)->size(), 2u);
    EXPECT_EQ(TryGet<int32_t>(Value(5)), 5);
    EXPECT_EQ(TryGet<int32_t>(Value()), std::nullopt);
    EXPECT_THROW(TryGet<int32_t>(Value(Array<Value>())), IndexOutOfRangeException);
}

TEST(UntypedData, DataEquivalentIgnoresKeyOrderAndNumberTypes) {
    const auto areEquivalent = [](const char* a, const char* b) {
        return DataEquivalent(JsonValue::Parse(a).As<JsonObject>(), JsonValue::Parse(b).As<JsonObject>());
    };
    EXPECT_TRUE(areEquivalent(R"({"a": 1, "b": [1, {"c": null}]})", R"({"b": [1.0, {"c": null}], "a": 1})"));
    EXPECT_FALSE(areEquivalent(R"({"a": [1, 2]})", R"({"a": [2, 1]})"));
    EXPECT_FALSE(areEquivalent(R"({"a": null})", R"({"b": null})"));
    EXPECT_FALSE(areEquivalent(R"({"a": 1})", R"({"a": true})"));
    EXPECT_FALSE(areEquivalent(R"({"a": "1"})", R"({"a": 1.0})"));
}

} // namespace
} // namespace Qz::Core
