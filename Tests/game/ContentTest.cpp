#include "content/ProtoDescription.h"
#include "content/compiler/ContentTypes.h"
#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoLocStringCollection.h"
#include "content/compiler/ProtoSources.h"
#include "expressions/ExpressionTypes.h"
#include "game/HardCodedStrings.h"
#include "game/ProtoRequirement.h"
#include "runtime/types/Types.h"

#include <gmock/gmock.h>

#include <thread>

namespace Brackwen::Sim::Proto {
namespace ContentTest {

using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;

struct TestRoom;
struct Visitor : Object {
    int32_t Level = 1;
    ProtoRef<TestRoom> Home;

    static void Describe(DescriptionOf<Visitor>& type);
};

struct TestRoom : ProtoObject {
    std::string Icon;
    int32_t Price = 0;
    ProtoRef<TestRoom> Next, Rival;
    Ref<Express::CompiledExpression<Visitor, int32_t>> Seats;
    Ref<ProtoRequirement<Visitor>> Entry;
    Ref<InterpolatedLocStringOf<Visitor>> Title;

    static void Describe(DescriptionOf<TestRoom>& type) {
        ProtoDescription b(type);
        b.Category("test_rooms");
        QZ_KEY(Icon, "icon");
        QZ_KEY(Price, "price");
        QZ_KEY(Next, "next").Resolved();
        QZ_KEY(Rival, "rival");
        QZ_KEY(Seats, "seats");
        QZ_KEY(Entry, "entry").Validated();
        QZ_KEY(Title, "title");
    }
};

void Visitor::Describe(DescriptionOf<Visitor>& type) {
    type.Mark(Serialization::SerializedType());
    type.Field("Level", &Visitor::Level);
    type.Field("Home", &Visitor::Home);
}

struct TestHouse : ProtoObject {
    Array<ProtoRef<TestRoom>> Rooms;

    static void Describe(DescriptionOf<TestHouse>& type) {
        ProtoDescription b(type);
        b.Instance("test_house");
        QZ_KEY(Rooms, "rooms").Required();
    }
};

constexpr std::string_view cRooms = R"j({
    // London is where it begins.
    "test_rooms": {
        "london": {"icon": "l", "price": 2, "next": "test_rooms.paris", "seats": "Level + @p{test_rooms.paris}.Price + Home.Proto.Price",
                   "entry": {"exp": "Level > 2", "user_error": "^Level 3 and up^"}, "title": "^Level {Level}^"},
        "paris": {"_import_": "test_rooms.london", "price": 7, "entry": {"exp": "Level > 5"}, "title": "@p{strings.collect}",
                  "seats": 100000.0},
        "any": {"_template_": true, "icon": 5}
    },
    "strings": {"collect": "^Collect^"}
})j";
constexpr std::string_view cHouse = R"({"test_house": {"rooms": ["test_rooms.london", "test_rooms.paris"]}})";

struct ContentTest : testing::Test {
    static void SetUpTestSuite() {
        Express::RegisterExpressionTypes();
        RegisterContentTypes();
        Types::Register("ContentTest",
                        {&TypeOf<TestRoom>(), &TypeOf<TestHouse>(), &TypeOf<ProtoLocStringCollection>()});
    }

    const ProtoTypeRegistry types{Types::In("ContentTest")};
    const ProtoDataCompiler compiler{{}, types};
    std::string printed;

    void Add(ProtoRawData& raw, const char* name, std::string_view json) const {
        AddSource(name, JsonValue::Parse(json).As<JsonObject>(), types, raw);
    }
    Ref<ProtoDataRoot> Compile(std::initializer_list<std::string_view> sources) {
        ProtoRawData raw;
        std::string name = "a";
        for (std::string_view json : sources) {
            Add(raw, name.c_str(), json);
            ++name[0];
        }
        testing::internal::CaptureStdout();
        Ref<ProtoDataRoot> root = compiler.Compile(raw);
        printed = testing::internal::GetCapturedStdout();
        return root;
    }
    static Ref<TestRoom> Room(ProtoDataRoot& root, const char* name) {
        return root.GetByID<TestRoom>(ProtoIDGen::FromPath(std::string("test_rooms.") + name));
    }

    static void ExpectWhole(ProtoDataRoot& root) {
        const auto visitor = New<Visitor>();
        const Ref<TestRoom> london = Room(root, "london"), paris = Room(root, "paris");
        EXPECT_EQ(london->Next.Proto(), paris);
        visitor->Home = london;
        EXPECT_EQ(london->Seats->Evaluate(visitor), 10);
        EXPECT_EQ(paris->Seats->Evaluate(visitor), 100'000); // JSON may shorten this number to "1e+05"
        EXPECT_FALSE(london->Entry->CheckRequirements(visitor));
        EXPECT_EQ(TextOf(london->Title->Evaluate(visitor)), "Level 1");
        EXPECT_EQ(TextOf(paris->Title->Evaluate(visitor)), "Collect");
        EXPECT_EQ(paris->Icon, "l"); // imported from "london"
        visitor->Level = 3;
        EXPECT_TRUE(london->Entry->CheckRequirements(visitor));
        EXPECT_FALSE(paris->Entry->CheckRequirements(visitor));
        EXPECT_THAT(root.GetByID<ProtoCollection<TestRoom>>(ProtoIDGen::Of("test_rooms"))->Values(),
                    ElementsAre(london, paris));
        EXPECT_THAT(root.GetByID<TestHouse>(ProtoIDGen::Of("test_house"))->Rooms, ElementsAre(london, paris));
        EXPECT_EQ(root.GetByID<InterpolatedLocString>(HardCodedProtoIDs::Strings::Collect)->ToString(), "Collect");
        EXPECT_EQ(root.ToPath(ProtoIDGen::FromPath("test_rooms.any")), "<not_found>");
    }
};

TEST_F(ContentTest, IsTheSameAfterDirectAndDeferredLoading) {
    const Ref<ProtoDataRoot> root = Compile({cRooms, cHouse});
    ASSERT_TRUE(root) << printed;
    ExpectWhole(*root);

    const std::vector<uint8_t> stored = root->SaveToBinary();
    const auto context = New<Express::ContextResolver>();
    ExpectWhole(*ProtoDataRoot::LoadFromBinary(stored, context, LoadType::Direct));

    const auto deferred = ProtoDataRoot::LoadFromBinary(stored, context, LoadType::Deferred);
    EXPECT_EQ(deferred->GetUnloadedIDs(), deferred->GetAllProtoIds());
    deferred->TrackTypeLoadRequests(true);
    EXPECT_EQ(deferred->GetTypeByID(ProtoIDGen::Of("test_rooms.london")), &TypeOf<TestRoom>());
    EXPECT_THAT(deferred->TryRetrieveTypeRequests(),
                testing::Optional(ElementsAre(ProtoIDGen::Of("test_rooms.london"))));
    EXPECT_FALSE(deferred->TryRetrieveTypeRequests());
    EXPECT_EQ(deferred->GetUnloadedIDs().size(), static_cast<size_t>(root->Count()));
    Room(*deferred, "london");
    // Loading the room also loads its requirement, the requirement's message, and the room's title.
    EXPECT_EQ(deferred->GetUnloadedIDs().size(), static_cast<size_t>(root->Count() - 4));
    ExpectWhole(*deferred);
}

// The content may come from a newer build.
TEST_F(ContentTest, IsRefusedIfItsExpressionsNeedAMissingMember) {
    std::vector<uint8_t> stored = Compile({cRooms, cHouse})->SaveToBinary();
    const std::string_view known = "Level";
    for (auto at = stored.begin(); (at = std::search(at, stored.end(), known.begin(), known.end())) != stored.end();)
        *at = 'X';
    EXPECT_THAT([&] { ProtoDataRoot::LoadFromBinary(stored, New<Express::ContextResolver>()); },
                testing::ThrowsMessage<Exception>(testing::HasSubstr("its expressions need")));
}

TEST_F(ContentTest, IsLoadedOnceIfSeveralThreadsNeedIt) {
    const std::vector<uint8_t> stored = Compile({cRooms, cHouse})->SaveToBinary();
    for (int32_t round = 0; round < 20; ++round) {
        const auto root = ProtoDataRoot::LoadFromBinary(stored, New<Express::ContextResolver>(), LoadType::Deferred);
        std::array<Ref<TestRoom>, 4> found;
        {
            std::vector<std::jthread> threads;
            for (Ref<TestRoom>& mine : found) threads.emplace_back([&] { mine = Room(*root, "london")->Next.Proto(); });
        }
        EXPECT_THAT(found, Each(Room(*root, "paris")));
    }
}

TEST_F(ContentTest, ErrorsAreReportedWithTheirPaths) {
    EXPECT_FALSE(
        Compile({R"({"test_rooms": {"a": {"ikon": "x"}, "b": {"next": "test_rooms.x"}, "c": {"seats": "Lvl"}, "d": 5,
                                            "e": {"entry": {"op": "And"}}, "f": {"rival": "test_rooms.y"},
                                            "g": {"seats": [], "title": {}}},
                             "strings": {"free_seats": 5, "egg": "^From a {@p{strings.hen} }^",
                                         "hen": "^From an {@p{strings.egg} }^"},
                             "test_house": {}})"}));
    for (const char* line : {
             "test_rooms.a: Some JSON data was not used:\ntest_rooms.a.ikon",
             "test_rooms.b: Missing proto reference: test_rooms.x",
             "test_rooms.c.seats: ",
             "test_rooms.d: Expected json value to be a Object or Array",
             "test_rooms.f.rival: Missing proto reference: test_rooms.y",
             "test_rooms.g.seats: it isn't an expression\ntest_rooms.g.title: it isn't a string\n",
             "test_rooms.e: Requirement specifies op 'And', but lists no 'reqs'",
             "strings.free_seats: Expected the JSON value to be a string",
             "strings.egg: Content refers to itself: strings.egg -> strings.hen -> strings.egg",
             "test_house: Value for 'rooms' must be defined.",
         })
        EXPECT_THAT(printed, HasSubstr(line));
}

TEST_F(ContentTest, ConfigurationSetsTheFolders) {
    const auto configOf = [](std::string_view json) {
        return ProtoDataCompilerConfig(*Config::QzConfig::CreateFromJson(json), "/data");
    };
    EXPECT_EQ(configOf(R"({"ProtoDataSourceDir": "protos"})").SourceDir, "/data/protos");
    EXPECT_EQ(configOf(R"({"ProtoDataSourceDir": "/protos"})").SourceDir, "/protos");
    // An empty AssetSourceDir stands for `appDataPath`.
    EXPECT_EQ(configOf(R"({"ProtoDataSourceDir": "", "AssetSourceDir": ""})").AssetRootDir, "/data");
    EXPECT_THROW(configOf("{}"), InvalidOperationException);
}

TEST_F(ContentTest, PatchesReplaceContentForAllReferencesUntilTheyAreUndone) {
    const Ref<ProtoDataRoot> root = Compile({cRooms, cHouse});
    ASSERT_TRUE(root) << printed;
    const std::vector<int32_t> before = root->GetAllProtoIds();
    const ProtoRef<TestRoom> paris = Room(*root, "london")->Next;
    const auto rome = root->CreateProtoRef<TestRoom>(ProtoIDGen::FromPath("test_rooms.rome"));
    const auto rooms = root->GetByID<ProtoCollection<TestRoom>>(ProtoIDGen::Of("test_rooms"));
    const Ref<TestRoom> oldParis = paris.Proto();
    EXPECT_FALSE(rome);

    ProtoRawData patch;
    Add(patch, "patch", R"({"test_rooms": {"rome": {"price": 9, "next": "test_rooms.paris"}, "paris": {"price": 8},
                                           "plain": {"_import_": "test_rooms.milan", "_template_": true},
                                           "london": {"prise": 1}, "oslo": {"seats": "1 +"},
                                           "turin": {"_import_": "test_rooms.milan", "price": 3}}})");
    ProtoChanges changes(*root);
    testing::internal::CaptureStdout();
    EXPECT_FALSE(compiler.CompileAndAdd(patch, *root, changes));
    EXPECT_THAT(testing::internal::GetCapturedStdout(), HasSubstr("test_rooms.london.prise"));
    EXPECT_EQ(paris->Price, 8);
    EXPECT_EQ(rome->Price, 9);
    EXPECT_EQ(rome->Next, paris);
    // Entries with errors don't change the content.
    EXPECT_EQ(Room(*root, "london")->Price, 2);
    EXPECT_THAT(rooms->Values(), ElementsAre(Room(*root, "london"), paris.Proto(), rome.Proto()));

    changes.Undo();
    EXPECT_EQ(paris.Proto(), oldParis);
    EXPECT_FALSE(rome);
    EXPECT_EQ(rooms->Count(), 2);
    EXPECT_EQ(root->GetAllProtoIds(), before);
}

} // namespace ContentTest
} // namespace Brackwen::Sim::Proto
