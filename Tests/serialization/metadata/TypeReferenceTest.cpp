#include "serialization/metadata/TypeReference.h"

#include "runtime/Exception.h"
#include "serialization/SerializationException.h"
#include "serialization/versions/TypeNames.h"

using namespace Qz;
using namespace Qz::Serialization;

TEST(TypeReference, IsReadAndWrittenAsText) {
    const char* const cases[] = {
        "Example.Item:4[][]",
        "Example.IReward",
        "3",
        "0[]",
        "System.Byte[]:1",
        "System.Char[]:1[][]",
        "Example.Box`1<Example.Item:4, Example.Other>:2[]",
        "A`1<B`2<0, C:3>:2>",
        "Qz.Core.Math.Vector2`1<System.Int32>:1",
    };
    for (const char* text : cases) EXPECT_EQ(TypeReference::Parse(text).ToString(), text);

    const TypeReference box = TypeReference::Parse("Example.Box`1<Example.Item:4, Example.Other>:2[]");
    EXPECT_EQ(box.name, "Example.Box`1");
    EXPECT_EQ(box.typeID, TypeNames::IdOf("Example.Box`1"));
    EXPECT_EQ(box.version, 2);
    EXPECT_EQ(box.arrayDimensions, 1);
    ASSERT_EQ(box.arguments.size(), 2);
    EXPECT_EQ(box.arguments[0].version, 4);
    EXPECT_EQ(TypeReference::Parse("System.Byte[][]").arrayDimensions, 1);
    EXPECT_TRUE(TypeReference::Parse("Qz.Core.Math.Vector2`1<System.Int32>").arguments.empty());
}

TEST(TypeReference, RejectsInvalidText) {
    const std::pair<const char*, const char*> cases[] = {
        {"Example.Box`1<A,B>", "unexpected character 'B' when parsing string \"Example.Box`1<A,B>\""},
        {"Example.Item:x", "unexpected character 'x' when parsing string \"Example.Item:x\""},
        {"Example.Item[4]", "unexpected character '4' when parsing string \"Example.Item[4]\""},
        {"Example.Item:4>", "unable to parse \"Example.Item:4>\""},
        {"Example.Box`1<A", "unable to parse \"Example.Box`1<A\""},
        {"", "unable to parse \"\""},
        {"Qz.Core.Math.Vector3`1<A", "missing matching angle bracket in \"Qz.Core.Math.Vector3`1<A\""},
    };
    for (const auto& [text, message] : cases) {
        try {
            TypeReference::Parse(text);
            ADD_FAILURE() << text;
        } catch (const SerializationDataException& failure) {
            EXPECT_EQ(failure.Message(), message);
        }
    }
}

TEST(TypeReference, IsReadFromJsonObjects) {
    const JsonValue data = JsonValue::Parse(
        R"({"name": "Example.Box`1", "type_id": 7, "params": ["Example.Item:4", {"generic_param": 1}]})");
    const TypeReference reference = TypeReference::FromData(data, {});
    EXPECT_EQ(reference.typeID, 7);
    EXPECT_EQ(reference.ToString(), "Example.Box`1<Example.Item:4, 1>");

    const MetadataPlace record("Example.Reward", 2);
    try {
        TypeReference::FromData(JsonValue::Parse(R"({"name": "A", "params": ["B", null]})"), record.Key("base"));
        ADD_FAILURE();
    } catch (const SerializationDataException& failure) {
        EXPECT_EQ(failure.Message(), "base.params[1] bad data (type_name = Example.Reward, type_version = 2)");
    }
}
