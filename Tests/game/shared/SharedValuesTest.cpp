#include "game/MetaWorld.h"
#include "game/shared/SessionData.h"

namespace Brackwen::Sim::MetaTest {

struct BallsView : Object {
    BallsView() = default;
    explicit BallsView(const JsonValue& json) : balls(json["balls"].As<int64_t>()) {}
    JsonValue ToJson() const { return balls == 0 ? JsonValue() : JsonObject{{"balls", balls}}; }
    int64_t balls = -1;
};
struct ClubView : Object {
    ClubView() = default;
    explicit ClubView(const JsonValue& json) : name(json["name"].As<std::string>()) {}
    std::string name{"none"};
};

struct SharedValuesTest : testing::Test {
    MetaWorld world;
    IPersistencyStore& store = *world.store;
    SharedValueViewResolver views{world.store};
    SharedKeyRegistry keys;

    SharedValuesTest() {
        MetaSharedKeys::RegisterKeys(keys);
        views.RegisterView<BallsView>(MetaSharedKeys::ClubZidor);
        views.RegisterView<ClubView>(MetaSharedKeys::Guild);
    }
};

TEST_F(SharedValuesTest, ViewsAreReadFromDocumentsAndSaved) {
    const JsonObject sharedValues{{std::to_string(MetaSharedKeys::ClubZidor.UniqueID()), JsonObject{{"balls", 3}}},
                                  {"ball", 5}}; // unknown keys are ignored
    SessionData::UpdateDocuments(store, keys,
                                 JsonObject{{"shared_values", sharedValues}, {"group", JsonObject{{"name", "Aces"}}}});
    EXPECT_EQ(views.ResolveView<ClubView>(MetaSharedKeys::Guild)->name, "Aces");
    const auto balls = views.ResolveView<BallsView>(MetaSharedKeys::ClubZidor);
    EXPECT_EQ(balls->balls, 3);
    ++balls->balls;
    EXPECT_TRUE(views.TrySaveView(MetaSharedKeys::ClubZidor, balls, PersistenceFlags::SessionData));
    EXPECT_EQ(views.ResolveView<BallsView>(MetaSharedKeys::ClubZidor)->balls, 4);
    EXPECT_EQ(store.GetKeysOfMatchingFlags(PersistenceFlags::SessionData, {}).size(), 2u);

    balls->balls = 0; // a view without balls is stored as null
    EXPECT_TRUE(views.TrySaveView(MetaSharedKeys::ClubZidor, balls, PersistenceFlags::SessionData));
    EXPECT_EQ(views.ResolveView<BallsView>(MetaSharedKeys::ClubZidor)->balls, -1);
    SessionData::UpdateDocuments(store, keys, JsonObject{{"group", nullptr}});
    EXPECT_EQ(views.ResolveView<ClubView>(MetaSharedKeys::Guild)->name, "none");
}

TEST_F(SharedValuesTest, RejectReadOnlyKeysAndOtherClasses) {
    const auto club = New<ClubView>();
    EXPECT_FALSE(views.TrySaveView(MetaSharedKeys::Guild, club, {}));     // the key is read-only
    EXPECT_FALSE(views.TrySaveView(MetaSharedKeys::ClubZidor, club, {})); // the key's view has another class
    EXPECT_THROW(views.SaveView(MetaSharedKeys::Guild, club, {}), InvalidOperationException);
    EXPECT_THROW(views.ResolveView<BallsView>(MetaSharedKeys::Guild), InvalidOperationException);
    EXPECT_THROW(views.ResolveView(MetaSharedKeys::CorvathVIPPoints), KeyNotFoundException);
}

TEST(SharedKey, DocumentKeyContainsThePlayersIds) {
    const auto ids = SharedKeyExternalIDs::FromJson(JsonValue::Parse(R"({"qzid": 5, "groups": {"guild": "42"}})"));
    EXPECT_EQ(ids, (SharedKeyExternalIDs{5, "42"}));
    EXPECT_EQ(SharedKeyExternalIDs::FromJson(JsonObject()), (SharedKeyExternalIDs{-1, "-1"}));
    EXPECT_EQ(MetaSharedKeys::ClubZidor.Decode(ids, {}), "guild:club_zidor:42");
    EXPECT_EQ(MetaSharedKeys::AllMessages.Decode(ids, {}), "all_messages");

    const SharedKeyOf<int32_t> shelf(
        "shelf", [](const SharedKeyExternalIDs& ids, int32_t number) { return Format("{0}:{1}", ids.QzID, number); });
    const auto request = New<SharedKeyFetchRequestOf<int32_t>>(shelf, 7);
    EXPECT_EQ(request->FormatDocumentKey(ids), "5:7");
}

TEST(FetchRequests, AreMergedIntoOneJsonObject) {
    struct Request : FetchRequest {
        Request(const ISharedKey& key, JsonValue json) : key(key), json(std::move(json)) {}
        const ISharedKey& SharedKey() const override { return key; }
        std::optional<JsonValue> ToJson() const override { return json; }
        const ISharedKey& key;
        JsonValue json;
    };
    const FetchRequests requests{New<SharedKeyFetchRequest>(MetaSharedKeys::ClubZidor),
                                 New<Request>(MetaSharedKeys::AllMessages, "first"),
                                 New<Request>(MetaSharedKeys::AllMessages, "second"),
                                 New<Request>(MetaSharedKeys::GuildMembership, JsonArray{7, 9})};
    FetchKeyMapping mapping;
    const std::string key = std::to_string(MetaSharedKeys::ClubZidor.UniqueID());
    EXPECT_EQ(JsonValue(FormatFetchRequestJson(requests, &mapping)).ToJson(),
              R"({"group_members":[7,9],"all_messages":"second","shared_values":{")" + key + R"(":"{}"}})");
    EXPECT_EQ(mapping.At(key), &MetaSharedKeys::ClubZidor);
    EXPECT_THROW(FormatFetchRequestJson({requests[0], requests[0]}), ArgumentException);
}

} // namespace Brackwen::Sim::MetaTest
