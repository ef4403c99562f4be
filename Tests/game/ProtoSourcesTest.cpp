#include "content/compiler/ProtoSources.h"
#include "content/ProtoDescription.h"
#include "game/HardCodedProtoIDs.h"

#include <gmock/gmock.h>

namespace Brackwen::Sim::Proto {
namespace SourcesTest {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(ProtoIDGen, CreatesTheSameIdsAsInStoredData) {
    EXPECT_EQ(ProtoIDGen::FromPath("abc"), -1801009963);
    EXPECT_EQ(ProtoIDGen::FromPath(""), -2128831035);
    EXPECT_EQ(ProtoIDGen::Of("rooms.abc"), ProtoIDGen::FromPath("rooms.abc"));
    const ProtoIDGen root;
    EXPECT_EQ(root.AppendNode("rooms").AppendNode("abc").Hash(), ProtoIDGen::FromPath("rooms.abc"));
    EXPECT_EQ(root.AppendNode("rooms").Append("é").Path(), "roomsé");
    using namespace HardCodedProtoIDs::Resources;
    EXPECT_EQ(FromName("diamonds"), FromName("gold"));
    EXPECT_EQ(FromName("chips"), ProtoIDGen::FromPath("resources.stamina"));
    EXPECT_EQ(FromName("Chips"), ProtoIDGen::FromPath("resources.Chips"));
}

struct Fruit : ProtoObject {
    static void Describe(DescriptionOf<Fruit>& type) {
        ProtoDescription b(type);
        b.Category("fruits").Instance("bowl");
    }
};
struct Apple : Fruit {
    static void Describe(DescriptionOf<Apple>& type) {
        ProtoDescription b(type);
        b.Base<Fruit>();
        b.Category("fruits").Category("apples").Instance("fruits", "best");
    }
};
struct Stone : ProtoObject {
    static void Describe(DescriptionOf<Stone>& type) {
        ProtoDescription b(type);
        b.Instance("fruits", "stone").Instance("nowhere", "x").Instance("fruits");
    }
};
struct Plain : ProtoObject {
    static void Describe(DescriptionOf<Plain>& type) { ProtoDescription b(type); }
};

const Type* const cTypes[] = {&TypeOf<Stone>(), &TypeOf<Fruit>(), &TypeOf<Plain>(), &TypeOf<Apple>()};

TEST(ProtoTypeRegistry, ChoosesOneTypeForEachName) {
    const ProtoTypeRegistry types(cTypes);
    EXPECT_THAT(types.RootLevelNames(), ElementsAre("fruits", "apples", "bowl"));
    // Apple and Fruit both claim the category. Apple gets it because it comes first in alphabetical order.
    EXPECT_EQ(types.GetProtoTypeForCategory("fruits"), &TypeOf<Apple>());
    EXPECT_EQ(types.GetCollectionType("apples"), &TypeOf<ProtoCollection<Apple>>());
    EXPECT_TRUE(types.IsValidInstanceID({"fruits", "best"}));
    // A Stone can't be in this category, because it isn't an Apple.
    EXPECT_FALSE(types.IsValidInstanceID({"fruits", "stone"}));
    EXPECT_EQ(types.GetProtoTypeForInstanceID({"fruits", "stone"}), &TypeOf<Apple>());
    EXPECT_EQ(types.GetProtoTypeForInstanceID({"nowhere", "x"}), nullptr);
}

struct ProtoSourcesTest : testing::Test {
    const ProtoTypeRegistry types{cTypes};
    ProtoRawData raw;

    void Add(const char* file, std::string_view json) {
        AddSource(file, JsonValue::Parse(json).As<JsonObject>(), types, raw);
    }
    std::string Entry(const char* name) {
        return raw.CategoryRawData().At("fruits").Entries.At(name)->GetCategoryEntry("fruits", name).ToJson();
    }
};

TEST_F(ProtoSourcesTest, CategoriesCanSpanFilesButEntriesCant) {
    Add("a", R"({"fruits": {"x": {}, "best": {}}, "bowl": {}, "fruits.y": {}, "unknown": {}})");
    Add("b", R"({"fruits": {"y": {}}, "apples": 5})");
    EXPECT_EQ(raw.CategoryRawData().Count(), 1);
    EXPECT_EQ(raw.CategoryRawData().At("fruits").Entries.Count(), 2);
    EXPECT_EQ(raw.InstanceRawData().Count(), 2);

    const auto messageOf = [&](const char* file, std::string_view json) -> std::string {
        try {
            Add(file, json);
        } catch (const InvalidOperationException& failure) {
            return failure.Message();
        }
        return {};
    };
    EXPECT_EQ(messageOf("c", R"({"fruits": {"x": {}}})"),
              "Category 'fruits' has a duplicate entry for 'x' in files:\nc\na");
    EXPECT_EQ(messageOf("d", R"({"fruits": {"best": {}}})"), "Duplicate instance name 'fruits.best' in files:\nd\na");
    EXPECT_EQ(messageOf("a", "{}"), "Trying to add a ProtoData file multiple times: a");
}

TEST_F(ProtoSourcesTest, ImportsAddMissingMembers) {
    Add("a", R"({"fruits": {
        "a": {"_import_": "fruits.b", "own": 1, "list": [1], "deep": {"x": 1}},
        "b": {"_import_": "bowl", "own": 2, "list": [2, 3], "deep": {"x": 2, "y": 2}},
        "p": {"_import_": "fruits.q", "p": 1}, "q": {"_import_": "fruits.p", "q": 1}},
        "bowl": {"_template_": 1, "deep": {"z": 3}, "far": true}})");
    ResolveImports(raw);
    EXPECT_EQ(Entry("a"), R"({"_import_":"fruits.b","own":1,"list":[1],"deep":{"x":1,"y":2,"z":3},"far":true})");
    EXPECT_EQ(Entry("b"), R"({"_import_":"bowl","own":2,"list":[2,3],"deep":{"x":2,"y":2,"z":3},"far":true})");
    // If imports form a cycle, each entry is only imported once.
    EXPECT_EQ(Entry("p"), R"({"_import_":"fruits.q","p":1,"q":1})");
}

} // namespace SourcesTest
} // namespace Brackwen::Sim::Proto
