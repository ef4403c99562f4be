#include "serialization/metadata/VersionData.h"

#include "serialization/SerializationException.h"
#include "serialization/ShippedMetadata.h"
#include "serialization/metadata/DataNode.h"
#include "serialization/versions/TypeNames.h"

using namespace Qz;
using namespace Qz::Serialization;

TEST(DataNode, FormatsKeys) {
    const std::pair<const char*, const char*> cases[] = {
        {"TypeName", "type_name"},
        {"_typeName", "type_name"},
        {"IOStream", "io_stream"},
        {"myID", "my_id"},
        {"IDValue", "id_value"},
        {"Item2Name", "item2_name"},
        {"a__B", "a__b"},
        {"X", "x"},
        {"__", "__"},
        {"", ""},
    };
    for (const auto& [name, key] : cases) EXPECT_EQ(DataNode::FormatKey(name), key);
}

static const char* const cReward = R"({
    "type_name": "Example.Reward", "type_id": 0, "type_version": 2, "assembly_qualified_name": "Example.Reward",
    "members": [{"name": "Amount", "type": "Field", "declaring_type_depth": 0, "type_version": "Example.Money:3"},
                {"name": "Items", "type": "Property", "type_version": "Example.Box`1<Example.Item:4>:2"}],
    "version_type_data": {"type": "Example.Reward:2", "members": {"0": {"type": "Example.Money:3", "value": "5"}},
                          "elements": [null, {"type": "Example.Gold:1"}]},
    "base_type_version": "Example.RewardBase:1", "interface_type_versions": ["Example.IReward"],
    "is_assignable_from_null": true})";

TEST(VersionRecord, IsReadAndWrittenWithoutLoss) {
    const std::string reward = JsonValue::Parse(cReward).ToJson();
    EXPECT_EQ(JsonValue(VersionRecord::FromData(JsonValue::Parse(cReward).As<JsonObject>()).ToData()).ToJson(), reward);

    const JsonValue kind = JsonValue::Parse(R"({"type_name": "Example.Kind", "enum": {
        "underlying_type": "System.Int32", "default_value": 0, "values": {"B": 1, "A": 1, "C": 0}}})");
    const JsonValue written = VersionRecord::FromData(kind.As<JsonObject>()).ToData();
    EXPECT_EQ(written["enum"]["values"].ToJson(), R"({"C":0,"A":1,"B":1})");

    EXPECT_EQ(JsonValue(VersionRecord{.typeName = "A", .typeID = 0}.ToData()).ToJson(),
              R"({"type_name":"A","type_id":0})");
}

TEST(VersionRecord, ErrorsNameTheInvalidMember) {
    JsonValue reward = JsonValue::Parse(cReward);
    reward.Edit<JsonObject>().Edit("members").Edit<JsonArray>().Edit()[1] =
        JsonObject{{"name", "Items"}, {"type_version", "Example.Item:x"}};
    try {
        VersionRecord::FromData(reward.As<JsonObject>());
        ADD_FAILURE();
    } catch (const Exception& failure) {
        EXPECT_EQ(failure.Message(),
                  "members[1].type_version parse error (type_name = Example.Reward, type_version = 2)");
    }
}

// Returns a record for the given version of type `name`, with one member for each type in `members`.
static VersionRecord Record(const std::string& name, int32_t version, std::initializer_list<const char*> members,
                            const char* next = "") {
    VersionRecord record{.typeName = name, .typeID = TypeNames::IdOf(name), .typeVersion = version};
    for (const char* type : members) record.members.push_back({"m", "Field", 0, TypeReference::Parse(type)});
    if (*next) record.nextTypeVersion = TypeReference::Parse(next);
    return record;
}

TEST(VersionData, IsTheSameInBothFormats) {
    const VersionData data{
        {"A", {Record("A", 1, {"B:1", "C:1"}, "A:2"), Record("A", 2, {"B:2", "C:1"}, "A:3"), Record("A", 3, {"B:2"})}},
        {"B", {Record("B", 1, {"A:1"}, "B:2"), Record("B", 2, {"A:2"})}},
        {"C", {Record("C", 1, {})}},
        {"D", {Record("D", 1, {"List`1<B:2>:1"})}}, // D has one version, but the type of its member has several
        {"E", {Record("E", 4, {}, "A:3")}},         // E was replaced with A
    };
    for (const VersionDataFormat format : {VersionDataFormat::Verbose, VersionDataFormat::Indexed}) {
        const std::string text = JsonValue(ToDocument(data, format)).ToJson();
        EXPECT_EQ(CreateVersionData(JsonValue::Parse(text).As<JsonObject>()), data) << text;
    }
    // Records that only differ in version numbers are stored once.
    const JsonValue indexed = ToDocument(data, VersionDataFormat::Indexed);
    EXPECT_EQ(indexed["types"]["A"].As<JsonArray>().Count(), 2);
    EXPECT_EQ(indexed["types"]["B"].As<JsonArray>().Count(), 2);
}

TEST(VersionData, ShippedWithTheGameIsTheSameInBothFormats) {
    const JsonValue shipped = JsonValue::Parse(ReadTextFile(ShippedMetadataPath()));
    VersionData data = CreateVersionData(shipped.As<JsonObject>());
    const VersionData indexed = CreateVersionData(ToDocument(data, VersionDataFormat::Indexed));
    for (auto& [name, versions] : data) std::ranges::sort(versions, {}, &VersionRecord::typeVersion);
    ASSERT_EQ(indexed.size(), data.size());
    for (size_t i = 0; i < data.size(); ++i) EXPECT_TRUE(indexed[i] == data[i]) << data[i].first;
}

TEST(VersionData, RejectsInvalidDocuments) {
    const std::pair<const char*, const char*> cases[] = {
        {R"({"A": []})", "serialization meta data for type A not valid"},
        {R"({"A": [5]})", "serialization meta data for type A contains bad data"},
        {R"({"versions": [], "types": {"A": []}})", "types.A bad serialization meta data (type_name = A)"},
        {R"({"versions": [], "types": {"A": [{}]}})", "types.A no type info available (type_name = A)"},
        {R"({"versions": [{"A:3": 1}], "types": {"A": [{}]}})",
         "types.A no template 1 available (type_name = A, type_version = 3)"},
        {R"({"versions": [{"A:3": 0}], "types": {"A": [{"type_name": "A", "base_type_version": "B"}]}})",
         "base_type_version type \"B\" does not have a version defined in the versions map (type_name = A, "
         "type_version "
         "= 3)"},
    };
    for (const auto& [text, message] : cases) {
        try {
            CreateVersionData(JsonValue::Parse(text).As<JsonObject>());
            ADD_FAILURE() << text;
        } catch (const Exception& failure) {
            EXPECT_EQ(failure.Message(), message);
        }
    }
    for (const char* text : {R"({"version_data": 1, "versions": []})", R"({"A": {}})"})
        EXPECT_THROW(CreateVersionData(JsonValue::Parse(text).As<JsonObject>()), NotSupportedException);
}
