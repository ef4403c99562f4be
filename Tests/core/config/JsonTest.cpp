#include "core/config/Json.h"
#include "runtime/Exception.h"

#include "Precompiled.h"

namespace Qz {
namespace {

JsonValue Read(std::string_view text) { return JsonValue::Parse(text); }

// "-" means that the value can't be converted.
TEST(Json, ConvertsScalars) {
    struct Case {
        const char* value;
        const char* asBool;
        const char* asInt;
        const char* asDouble;
        const char* asText;
    };
    auto show = []<class T>(const JsonValue& json, T) {
        T value;
        return Json::TryConvert(json, value) ? TextOf(value) : "-";
    };
    for (const Case& sample :
         {Case{"null", "False", "0", "0", "-"}, Case{"true", "True", "1", "1", "True"},
          Case{"12", "True", "12", "12", "12"}, Case{"0.5", "True", "0", "0.5", "0.5"},
          Case{"2.5", "True", "2", "2.5", "2.5"}, Case{"-3.5", "True", "-4", "-3.5", "-3.5"},
          Case{"1.0", "True", "1", "1", "1"}, Case{"2147483648", "True", "-", "2147483648", "2147483648"},
          Case{"1e300", "True", "-", "1E+300", "1E+300"}, Case{"\" 42 \"", "-", "42", "42", " 42 "},
          Case{"\"tRue\"", "True", "-", "-", "tRue"}, Case{"\"1.5\"", "-", "-", "1.5", "1.5"},
          Case{"\"1e2\"", "-", "-", "100", "1e2"}, Case{"\"\"", "-", "-", "-", ""}, Case{"{}", "-", "-", "-", "-"},
          Case{"[1]", "-", "-", "-", "-"}}) {
        JsonValue json = Read(sample.value);
        EXPECT_EQ(show(json, bool()), sample.asBool) << sample.value;
        EXPECT_EQ(show(json, int32_t()), sample.asInt) << sample.value;
        EXPECT_EQ(show(json, double()), sample.asDouble) << sample.value;
        EXPECT_EQ(show(json, std::string()), sample.asText) << sample.value;
    }
}

TEST(Json, ReturnsTheDefaultForNumbersOutOfRange) {
    enum class Suit : uint8_t { Clubs, Hearts };
    EXPECT_EQ(Json::GetValue<uint8_t>(Read("{\"a\":255}"), "a", 7), 255);
    EXPECT_EQ(Json::GetValue<uint8_t>(Read("{\"a\":256}"), "a", 7), 7);
    EXPECT_EQ(Json::GetValue<uint8_t>(Read("{\"a\":-1}"), "a", 7), 7);
    EXPECT_EQ(Json::GetValue<uint64_t>(Read("{\"a\":18446744073709551615}"), "a"), UINT64_MAX);
    EXPECT_EQ(Json::GetValue<uint64_t>(Read("{\"a\":\"18446744073709551615\"}"), "a"), UINT64_MAX);
    EXPECT_EQ(Json::GetValue<int64_t>(Read("{\"a\":9223372036854775808.0}"), "a", 7), 7);
    EXPECT_EQ(Json::GetValue<Suit>(Read("{\"a\":1}"), "a"), Suit::Hearts);
    EXPECT_EQ(Json::GetValue<std::optional<bool>>(Read("{\"a\":1}"), "a", true), true);
    EXPECT_EQ(Json::GetValue<std::optional<std::string>>(Read("{\"a\":1}"), "a"), "1");
    EXPECT_EQ(Json::GetValue<std::optional<bool>>(Read("{\"a\":false}"), "a"), false);
}

TEST(Json, ReadsValuesOfAnyType) {
    enum class Suit : uint8_t { Clubs, Hearts };
    struct Card {
        int rank = 0;
    };
    ValueMap map{{"suit", Suit::Hearts},    {"coins", 5},     {"text", "12"}, {"card", Card{7}},
                 {"json", JsonValue(true)}, {"none", nullptr}};
    EXPECT_EQ(Json::GetValue<Suit>(map, "suit"), Suit::Hearts);
    EXPECT_EQ(Json::GetValue<int64_t>(map, "suit"), 1);
    EXPECT_EQ(Json::GetValue<std::string>(map, "coins"), "5");
    EXPECT_EQ(Json::GetValue<double>(map, "text"), 12);
    EXPECT_EQ(Json::GetValue<Card>(map, "card").rank, 7);
    EXPECT_EQ(Json::GetValue<int>(map, "card", 3), 3);
    EXPECT_EQ(Json::GetValue<int>(map, "json", 3), 1);
    EXPECT_EQ(Json::GetValue<int>(map, "none", 3), 0);
    EXPECT_EQ(Json::GetValue<std::optional<std::string>>(map, "none", "x"), "x");
    EXPECT_EQ(Json::GetValue<std::optional<bool>>(map, "coins", true), true);
}

TEST(Json, ReadsByPath) {
    for (auto [text, expected] : {std::pair{"{\"a\":{\"b\":3.6}}", 4},
                                  {"{\"a\":{\"b\":\"x\"}}", 7},
                                  {"{\"a\":5}", 7},
                                  {"{\"a\":{\"b\":null}}", 0},
                                  {"{\"a.b\":1}", 7},
                                  {"[1]", 7}})
        EXPECT_EQ(Json::GetValue<int>(Read(text), {"a", "b"}, 7), expected) << text;
    EXPECT_EQ(Json::GetValue<int>(Read("{\"a\":1}"), KeyPath{}, 7), 7);
    EXPECT_EQ(Json::GetValue<JsonValue>(Read("{\"a\":null}"), "a", "none"), "none");
    EXPECT_EQ(Json::GetValue<JsonObject>(Read("{\"a\":{\"b\":1}}"), "a"), (JsonObject{{"b", 1}}));
    int value = 5;
    EXPECT_FALSE(Json::TryGetValue(Read("{}"), "a", value));
    EXPECT_EQ(value, 0);
}

TEST(Json, ReadsCollectionsOfOneExactType) {
    JsonValue json = Read("{\"a\":{\"mixed\":[1,2.0],\"names\":[\"x\",null],\"ages\":{\"Bo\":3,\"Al\":4}}}");
    EXPECT_THROW(Json::GetValueAsList<int64_t>(json, {"a", "mixed"}), InvalidCastException);
    EXPECT_EQ(Json::GetValueAsList<JsonValue>(json, {"a", "mixed"}), (std::vector<JsonValue>{1, 2.0}));
    EXPECT_EQ(Json::GetValueAsArray<std::string>(json, {"a", "names"}), (Array<std::string>{"x", ""}));
    EXPECT_EQ(Json::GetValueAsDictionary<int64_t>(json, {"a", "ages"}),
              (Dictionary<std::string, int64_t>{{"Bo", 3}, {"Al", 4}}));
    EXPECT_THROW(Json::GetValueAsDictionary<std::string>(json, {"a", "ages"}), InvalidCastException);
    EXPECT_EQ(Json::GetValueAsList<int64_t>(json, {"a", "ages"}), std::nullopt);
    EXPECT_EQ(Json::GetValueAsDictionary<JsonValue>(json, "absent"), std::nullopt);
}

TEST(Json, WritesAndRemovesByPath) {
    struct Case {
        const char* before;
        const char* set;
        const char* removed;
    };
    for (const Case& sample : {Case{"{}", "{\"x\":{\"y\":5}}", "{}"}, Case{"{\"x\":1}", "{\"x\":1}", "{\"x\":1}"},
                               Case{"{\"x\":null}", "{\"x\":{\"y\":5}}", "{\"x\":null}"}, Case{"[]", "[]", "[]"},
                               Case{"{\"x\":{\"y\":1,\"z\":2}}", "{\"x\":{\"y\":5,\"z\":2}}", "{\"x\":{\"z\":2}}"}}) {
        JsonValue set = Read(sample.before), removed = set;
        Json::SetValue(set, "x.y", 5);
        EXPECT_EQ(set.ToJson(), sample.set);
        Json::RemoveValue(removed, "x.y");
        EXPECT_EQ(removed.ToJson(), sample.removed);
    }
    JsonValue json = JsonObject();
    EXPECT_THROW(Json::SetValue(json, KeyPath{}, 5), IndexOutOfRangeException);
}

TEST(Json, ExpandsDottedKeysIntoObjects) {
    for (auto [text, expected] :
         {std::pair{"{\"a.b\":1,\"a\":{\"c\":2}}", "{\"a\":{\"c\":2}}"},
          {"{\"a\":{\"c\":2},\"a.b\":1}", "{\"a\":{\"c\":2,\"b\":1}}"},
          {"{\"a\":1,\"a.b\":2}", "{\"a\":1}"},
          {"{\"x\":{\"a.b.c\":[{\"d.e\":1}]}}", "{\"x\":{\"a\":{\"b\":{\"c\":[{\"d.e\":1}]}}}}"}})
        EXPECT_EQ(Json::ExplodeDottedKeys(Read(text)).ToJson(), expected);
}

} // namespace
} // namespace Qz
