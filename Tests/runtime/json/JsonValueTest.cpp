#include "runtime/json/JsonValue.h"
#include "Outcomes.h"

#include "Precompiled.h"

#include <cmath>
#include <pthread.h>

namespace Qz {
namespace {

using testing::HasSubstr;

TEST(JsonValue, ReadsAndWrites) {
    struct Case {
        const char* text;
        JsonKind kind;
        const char* written;
    };
    for (const Case& sample : {Case{" null ", JsonKind::Null, "null"}, Case{"true", JsonKind::Bool, "true"},
                               Case{"-9223372036854775808", JsonKind::Integer, "-9223372036854775808"},
                               Case{"9223372036854775808", JsonKind::Unsigned, "9223372036854775808"},
                               Case{"18446744073709551616", JsonKind::Double, "18446744073709551616.0"},
                               Case{"100.0", JsonKind::Double, "100.0"}, Case{"1E2", JsonKind::Double, "100.0"},
                               Case{"-0.0", JsonKind::Double, "-0.0"}, Case{"1e300", JsonKind::Double, "1e+300"},
                               Case{"\"a\\n\\u0001\\\"\\u00e9\\ud83d\\ude00\"", JsonKind::Text,
                                    "\"a\\n\\u0001\\\"\xC3\xA9\xF0\x9F\x98\x80\""},
                               Case{"[ 1, [], {} ]", JsonKind::Array, "[1,[],{}]"},
                               Case{"// first\n{\"b\":1, /* two */ \"a\":\"//\", \"b\":{\"c\":[2]}}", JsonKind::Object,
                                    "{\"b\":{\"c\":[2]},\"a\":\"//\"}"}}) {
        JsonValue value = JsonValue::Parse(sample.text);
        EXPECT_EQ(value.Kind(), sample.kind) << sample.text;
        EXPECT_EQ(value.ToJson(), sample.written);
        EXPECT_EQ(JsonValue::Parse(value.ToJson(true)), value);
    }
    EXPECT_EQ(JsonValue::Parse("{\"a\":[1,{}],\"b\":{\"c\":null}}").ToJson(true),
              "{\n  \"a\": [\n    1,\n    {}\n  ],\n  \"b\": {\n    \"c\": null\n  }\n}");
}

TEST(JsonValue, DoublesAreWrittenWithoutLoss) {
    uint64_t bits = 0x3FF0'0000'0000'0001;
    for (int i = 0; i < 2000; ++i, bits = bits * 6364136223846793005u + 1442695040888963407u) {
        double number = std::bit_cast<double>(bits);
        if (!std::isfinite(number)) continue;
        JsonValue again = JsonValue::Parse(JsonValue(number).ToJson());
        ASSERT_EQ(std::bit_cast<uint64_t>(again.As<double>()), bits) << JsonValue(number).ToJson();
    }
}

TEST(JsonValue, ParseErrorsNameLineAndColumn) {
    struct Case {
        const char* text;
        const char* where;
    };
    for (const Case& broken : {Case{"", "line 1, column 1"}, Case{"{\n  \"a\": 1,\n  \"b\" 2\n}", "line 3, column 7"},
                               Case{"[1] 2", "line 1, column 5"}, Case{"[1", "line 1, column 3"}})
        EXPECT_THAT(FailureOf([&] { JsonValue::Parse(broken.text); }), HasSubstr(broken.where)) << broken.text;
    EXPECT_NO_THROW(JsonValue::Parse("[[1]]", {.depth = 2}));
    EXPECT_THROW(JsonValue::Parse("[[[1]]]", {.depth = 2}), FormatException);
    EXPECT_THROW(JsonValue::Parse("[1, 2]", {.size = 5}), FormatException);
    const char* twice = "{\"a\": {\"a\": 1},\n \"b\": 1, \"a\": 2}";
    EXPECT_EQ(JsonValue::Parse(twice)["a"], JsonValue(2));
    EXPECT_THAT(FailureOf([&] { JsonValue::Parse(twice, {.uniqueNames = true}); }),
                testing::AllOf(HasSubstr("line 2, column 1"), HasSubstr("'a' occurs twice")));
}

TEST(JsonValue, ParsesTheDeepestDocumentOnASmallStack) {
    const auto read = [](void*) -> void* {
        const std::string text = std::string(JsonLimits().depth, '[') + std::string(JsonLimits().depth, ']');
        const JsonValue value = JsonValue::Parse(text), other = JsonValue::Parse(text);
        EXPECT_TRUE(value == other && value.ToJson() == text);
        return nullptr;
    };
    pthread_attr_t small;
    pthread_attr_init(&small);
    pthread_attr_setstacksize(&small, 512 << 10); // the stack size of threads on some phones
    pthread_t thread;
    ASSERT_EQ(pthread_create(&thread, &small, read, nullptr), 0);
    pthread_join(thread, nullptr);
    pthread_attr_destroy(&small);
}

TEST(JsonValue, ReplacesInvalidCharacters) {
    const std::pair<std::string, std::string> cases[] = {
        {R"("\ud83d!")", "\uFFFD!"},
        {R"("\uDE00\ud83d\u0041\\uD800")", "\uFFFD\uFFFDA\\uD800"},
        {R"("\ud83d\ud83d\ude00\uD800")", "\uFFFD😀\uFFFD"},
        {"\"a\xFF\xE2\x82z\"", "a\uFFFD\uFFFDz"},
    };
    for (const auto& [text, read] : cases) {
        EXPECT_EQ(JsonValue::Parse(text).As<std::string>(), read) << text;
        EXPECT_EQ(JsonValue::Parse("{" + text + ": 1}")[read].As<int64_t>(), 1) << text;
    }
    EXPECT_THROW(JsonValue::Parse(R"("\ud8zz")"), FormatException);
    EXPECT_EQ(JsonValue("a\xFF\xE2\x82z \"é\"\n").ToJson(), "\"a\uFFFD\uFFFDz \\\"é\\\"\\n\"");
}

TEST(JsonValue, AccessRequiresTheExactKind) {
    JsonValue value = JsonValue::Parse("{\"n\":1,\"x\":2.0,\"t\":\"abc\"}");
    EXPECT_EQ(value["n"].As<int64_t>(), 1);
    EXPECT_EQ(value["n"].TryAs<double>(), nullptr);
    EXPECT_EQ(*value["t"].TryAs<std::string>(), "abc");
    EXPECT_TRUE(value["absent"]["deeper"].IsNull());
    EXPECT_EQ(FailureOf([&] { value["t"].As<int64_t>(); }),
              "A JSON value of type integer is needed here, not text \"abc\".");
    EXPECT_EQ(FailureOf([&] { value.As<JsonArray>(); }), "A JSON value of type array is needed here, not object.");
}

TEST(JsonValue, CopiesAreIndependent) {
    JsonValue first = JsonValue::Parse("{\"a\":{\"b\":[1]},\"c\":\"text\"}");
    JsonValue second = first;
    second.Edit<JsonObject>().Edit("a").Edit<JsonObject>().Edit("b").Edit<JsonArray>().Add(2);
    EXPECT_EQ(first.ToJson(), "{\"a\":{\"b\":[1]},\"c\":\"text\"}");
    EXPECT_EQ(second.ToJson(), "{\"a\":{\"b\":[1,2]},\"c\":\"text\"}");
    second.Edit<JsonObject>().Set("c", second); // stores a copy of `second` as it was before this call
    EXPECT_EQ(second["c"]["c"], "text");
}

TEST(JsonObject, KeepsItsOrderAfterRemovals) {
    JsonObject object;
    for (int i = 0; i < 100; ++i) object.Set("key" + std::to_string(i), i);
    for (int i = 0; i < 100; ++i)
        if (i % 4) {
            EXPECT_TRUE(object.Remove("key" + std::to_string(i)));
        }
    EXPECT_FALSE(object.Remove("key1"));
    object.Set("key0", "again");
    object.Set("key1", 1);
    std::string keys;
    for (const auto& [key, value] : object) keys += key.substr(3) + " ";
    EXPECT_EQ(keys, "0 4 8 12 16 20 24 28 32 36 40 44 48 52 56 60 64 68 72 76 80 84 88 92 96 1 ");
    EXPECT_EQ(object["key0"], "again");
}

TEST(JsonObject, IsEqualInAnyOrder) {
    JsonObject object{{"a", 1}, {"b", JsonArray{true, nullptr}}};
    EXPECT_EQ(object, (JsonObject{{"b", JsonArray{true, nullptr}}, {"a", 1}}));
    EXPECT_NE(object, (JsonObject{{"b", JsonArray{nullptr, true}}, {"a", 1}}));
    EXPECT_NE(object, (JsonObject{{"b", JsonArray{true, nullptr}}, {"c", 1}}));
    EXPECT_NE(JsonValue(1), JsonValue(1.0));
}

} // namespace
} // namespace Qz
