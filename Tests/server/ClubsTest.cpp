#include "game/HardCodedProtoIDs.h"
#include "game/clubbingo/ClubZidorCommands.h"
#include "game/clubs/GuildCollectableCommands.h"
#include "game/clubs/GuildCommands.h"
#include "game/leagues/LeagueCommands.h"
#include "game/loot/LootCommands.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "server/ClubTown.h"
#include "server/Groups.h"

#include "content/compiler/ProtoIDGen.h"

#include <gmock/gmock.h>

namespace Brackwen::Server {
namespace {

using testing::HasSubstr;

struct ClubsTest : testing::Test {
    ClubTown town{"42", "43", "44"};
    const Ref<ProtoSticker> teapot = Content<ProtoSticker>("stickers.teapot"); // each request is for three teapots

    template<class T> Ref<T> Content(const char* path) {
        return town.ClientOf("42").Sim().ProtoResolver()->GetByID<T>(ProtoIDGen::FromPath(path));
    }
    const Ref<Resource>& Teapots(const std::string& player) {
        return town.ClientOf(player).Sim().Resources()->At(teapot->ProtoResource.ProtoID());
    }
    const Guild& ClubOf(const std::string& player) { return *town.ClientOf(player).Sim().Guild(); }
    void GiveTeapots(const std::string& player, int32_t amount) {
        const auto give = New<DEBUG_GenerateLootCmd>();
        give->LootDescriptors.resize(1);
        give->LootDescriptors[0].Loot = {
            .Type = LootType::Resource, .Proto = teapot->ProtoResource.Proto(), .Amount = FixedPointNumber(amount)};
        town.Do(player, give);
    }
    void CreateClub(const char* name, Guild::Privacy privacy) {
        Guild::GuildDescriptor club;
        club.Privacy = privacy;
        club.Nationality = "International";
        club.LeagueIndex = 3, club.LeaderLevel = 99; // the server must ignore these values
        town.Do("42", New<ReserveGuildNameCmd>(name));
        town.Do("42", New<InitializeGuildCmd>(club));
        town.Do("42", New<FetchGuildCmd>());
    }
    JsonValue Join(const std::string& player) { // joins as if the club were public; returns the request to the backend
        const auto join = New<JoinGuildRequestCmd>();
        join->GroupId = ClubOf("42").Descriptor.GroupId;
        join->GuildName = "Aces";
        const JsonValue joined = town.Send(player, join);
        town.Perform(player, joined);
        town.Do(player, New<FetchGuildCmd>());
        return joined["dependent_action"]["data"];
    }
    bool ClaimHelpReward(int64_t member, int32_t ball) { // returns whether player 42 receives diamonds
        const auto diamonds = [&] {
            return town.ClientOf("42").Sim().Resources()->At(HardCodedProtoIDs::Resources::Diamonds)->Current();
        };
        const int32_t before = diamonds();
        town.Do("42", New<ClubZidorGrantResourceLootCmd>(member, ball));
        return diamonds() > before;
    }
    void RequestTeapots() { // player 43 requests teapots; 42 and 44 have five each
        CreateClub("Aces", Guild::Privacy::Public);
        for (const char* player : {"43", "44"}) Join(player);
        town.Do("43", New<RequestCollectableFromGuildCmd>(teapot));
        for (const char* donor : {"42", "44"}) GiveTeapots(donor, 5);
    }
};

TEST_F(ClubsTest, MembersJoinAPrivateClubAndDonateStickers) {
    CreateClub("Aces", Guild::Privacy::Private);
    EXPECT_EQ(ClubOf("42").Descriptor.Name, "Aces");
    EXPECT_TRUE(ClubOf("42").IsEditingAllowed());
    EXPECT_EQ(town.ClubOf("42")["properties"]["league"], ClubOf("42").Proto()->StartingLeagueIndex);
    EXPECT_EQ(town.ClubOf("42")["properties"]["leader_level"], town.ClientOf("42").Sim().Player()->Level());
    EXPECT_THAT(Join("43").ToJson(), HasSubstr(R"("max_members":30)")); // otherwise, full clubs would accept members
    EXPECT_TRUE(ClubOf("43").HasPendingMember(43));
    EXPECT_FALSE(ClubOf("43").IsEditingAllowed());
    town.Do("43", New<PromoteGuildMemberCmd>(43)); // refused: players can't promote themselves
    EXPECT_EQ(town.ClubOf("43")["members"]["43"]["rank"], "Pending");
    town.Do("42", New<FetchGuildCmd>());
    town.Do("42", New<PromoteGuildMemberCmd>(43));
    EXPECT_EQ(town.ClubOf("43")["members"]["43"]["rank"], "Member");
    Join("44");
    town.Do("42", New<FetchGuildCmd>());
    town.Do("42", New<PromoteGuildMemberCmd>(44));
    for (const char* player : {"43", "44"}) town.Do(player, New<FetchGuildCmd>());

    // 42 and 44 donate two stickers each at the same time. Both of their games still show that three are missing.
    town.Do("43", New<RequestCollectableFromGuildCmd>(teapot));
    town.Do("44", New<FillGuildCollectableRequestCmd>("1", 1)); // refused: 44 has no teapots
    for (const char* donor : {"42", "43", "44"}) GiveTeapots(donor, 5);
    town.Do("43", New<FillGuildCollectableRequestCmd>("1", 1)); // refused: players can't fill their own requests
    const auto give = New<FillGuildCollectableRequestCmd>("1", 2);
    const JsonValue first = town.Send("42", give), second = town.Send("44", give);
    town.Perform("42", first);
    town.Perform("44", second);
    EXPECT_THAT(town.Document("guild:requests:"),
                HasSubstr(R"("contributions":[{"member_id":42,"amount":2},{"member_id":44,"amount":1}])"));
    EXPECT_EQ(Teapots("42")->Current(), 3); // two of five were donated

    town.Do("44", New<FillGuildCollectableRequestCmd>("1", -5));
    town.Do("44", New<CancelGuildCollectableRequestCmd>("1")); // refused: the request belongs to 43
    town.Do("43", New<CancelGuildCollectableRequestCmd>("1")); // refused: 43 would lose the donated stickers
    for (const char* player : {"44", "43", "43"}) town.Do(player, New<ClaimGuildCollectableRequestCmd>("1"));
    EXPECT_EQ(Teapots("44")->Current(), 3);
    EXPECT_EQ(Teapots("43")->Current(), 8);
}

// Otherwise, players who leave another club for this one could find it full, although the search lists it.
TEST_F(ClubsTest, RequestsToJoinTakeNoPlaces) {
    CreateClub("Aces", Guild::Privacy::Private);
    const auto add = [&](int64_t first, int64_t end, const char* rank) {
        JsonArray members;
        for (int64_t id = first; id < end; ++id)
            members.Add(JsonObject{{"type", "add_member"},
                                   {"member_id", id},
                                   {"member_info", JsonObject{{"name", "Ann"}, {"rank", rank}}},
                                   {"options", JsonObject{{"max_members", 30}}}});
        const JsonObject update{{"group_id", ClubOf("42").Descriptor.GroupId}, {"actions", members}};
        town.Perform("42", JsonObject{{"dependent_action", JsonObject{{"name", "update_group"}, {"data", update}}}});
    };
    add(100, 128, "Member"); // with player 42, the club has 29 members
    add(200, 228, "Pending");
    for (const char* player : {"43", "44"}) Join(player);
    EXPECT_THROW(add(300, 301, "Pending"), InvalidOperationException) << "strangers mustn't fill the list without end";
    for (const int64_t player : {43, 44}) {
        town.Do("42", New<FetchGuildCmd>());
        town.Do("42", New<PromoteGuildMemberCmd>(player));
    }
    const JsonValue members = town.ClubOf("42")["members"];
    EXPECT_EQ(members["43"]["rank"], "Member");
    EXPECT_EQ(members["44"]["rank"], "Pending") << "the club is full";
}

// A request to join contains the club's name, but a modified client can send any name. Other players must never see it.
TEST_F(ClubsTest, ProfilesShowTheClubsRealName) {
    CreateClub("Aces", Guild::Privacy::Private);
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = ClubOf("42").Descriptor.GroupId;
    join->GuildName = "Losers";
    town.Do("43", join);
    const JsonValue left = town.Send("43", New<LeaveGuildCmd>());
    EXPECT_THAT(left.ToJson(), HasSubstr("remove_member"));
    EXPECT_THAT(left["actions"]["publish_sample"].ToJson(), testing::Not(HasSubstr("Losers")));

    town.Do("44", join);
    EXPECT_THAT(town.Send("44", New<FetchGuildCmd>())["actions"]["publish_sample"].ToJson(), HasSubstr("Aces"))
        << "44's profile must show the club's current name";
}

TEST_F(ClubsTest, PlayersReserveOneClubNameAtATime) {
    for (const char* name : {"Aces", "Kings", "Queens"}) town.Do("42", New<ReserveGuildNameCmd>(name));
    for (const char* name : {"Aces", "Kings"}) town.Do("43", New<ReserveGuildNameCmd>(name));
    EXPECT_THROW(town.Do("43", New<ReserveGuildNameCmd>("Queens")), InvalidOperationException);
    CreateClub("Aces", Guild::Privacy::Public);
    EXPECT_EQ(town.ClubOf("42")["name"], "Aces");
    town.Do("42", New<LeaveGuildCmd>());
    town.Do("42", New<ReserveGuildNameCmd>("Jacks"));
    EXPECT_NE(ClubOf("42").Descriptor.GroupId, ClubOf("42").PreviousGroupId)
        << "a newly reserved name mustn't rename the club that 42 has left";
}

TEST_F(ClubsTest, PlayersAreInOneClubAtMost) {
    CreateClub("Aces", Guild::Privacy::Public);
    const auto join = New<JoinGuildRequestCmd>();
    join->GroupId = ClubOf("42").Descriptor.GroupId;
    town.Do("43", join);
    town.Do("43", New<ReserveGuildNameCmd>("Kings")); // 43's game doesn't know yet that 43 has joined a club
    EXPECT_EQ(ClubOf("43").Descriptor.GroupId, join->GroupId);

    town.Do("44", New<ReserveGuildNameCmd>("Kings"));
    join->GroupId = ClubOf("44").Descriptor.GroupId;
    EXPECT_THROW(town.Do("44", join), InvalidOperationException)
        << "nobody may join a club that is only a reserved name";
}

TEST_F(ClubsTest, RemovedMembersGetDonatedStickersByMail) {
    RequestTeapots();
    town.Do("44", New<FillGuildCollectableRequestCmd>("1", 2));
    for (const char* player : {"42", "43"}) town.Do(player, New<ClubZidorGenerateNewCardCmd>());
    town.Do("43", New<DEBUG_ClubZidorClubmateCallBallsCmd>()); // 43's card is full now
    town.Do("42", New<FetchGuildCmd>());
    const JsonValue removed = town.Send("42", New<RemoveGuildMemberCmd>(43));
    const JsonValue& letter = removed["actions"]["send_message"].As<JsonArray>()[0];
    EXPECT_EQ(letter["box_id"], "mail:43");
    const auto& loot = letter["msg"]["attached_loot"].As<JsonArray>();
    ASSERT_EQ(loot.Count(), 2u);
    EXPECT_EQ(loot[0]["amount"], "2");
    EXPECT_EQ(loot[1]["amount"], "2000") << "the prize of the card";
    town.Perform("42", removed);
    EXPECT_FALSE(town.ClubOf("42")["members"].As<JsonObject>().Contains("43"));
    EXPECT_THAT(town.Document("guild:requests:"), HasSubstr(R"("requests":{})"));
}

TEST_F(ClubsTest, StickersDonatedDuringAClaimAreKept) {
    RequestTeapots();
    const auto give = New<FillGuildCollectableRequestCmd>("1", 1);
    town.Do("42", give);
    const JsonValue claimed = town.Send("43", New<ClaimGuildCollectableRequestCmd>("1"));
    town.Do("44", New<FillGuildCollectableRequestCmd>("1", 4));
    EXPECT_EQ(Teapots("44")->Current(), 3) << "44 must only give the two missing stickers";
    town.Perform("43", claimed);
    EXPECT_THAT(town.Document("guild:requests:"),
                HasSubstr(R"("contributions":[{"member_id":44,"amount":2}],"claimed_contributions":1)"));
    town.Do("43", New<ClaimGuildCollectableRequestCmd>("1"));
    EXPECT_EQ(Teapots("43")->Current(), 3);
}

// If the donor's patch raises the size of requests from three to five stickers, the donor can give five.
TEST_F(ClubsTest, DonationLimitsComeFromTheDonorsPatch) {
    RequestTeapots();
    const JsonObject quality = JsonValue::Parse(R"({"quality": {"rare": {
        "value": 2, "friendly_name": "^Rare^", "friendly_description": "^Rare^", "color": "#b07ae0",
        "sticker_donate_quantity": 5}}})")
                                   .As<JsonObject>();
    const JsonArray files{JsonObject{{"name", "more"}, {"hash", "moreD"}, {"content", JsonValue(quality).ToJson()}}};
    GameService::Call("AddData", {GameClient::cContent.data(), "D", JsonValue(files).ToJson(), ""});
    town.ClientOf("42").AddPatch("D", {{"more", quality}});
    town.StartSession("42", {{"dynamic_hash", "D"}});
    const JsonValue given = town.Send("42", New<FillGuildCollectableRequestCmd>("1", 5));
    EXPECT_EQ(Teapots("42")->Current(), 0);
    // A server process that lacks the patch refuses the operation.
    JsonValue operation = given["actions"]["modify_shared_state"].As<JsonArray>()[0];
    EXPECT_EQ(operation["dynamic_hash"], "D");
    operation.Edit<JsonObject>().Set("dynamic_hash", "E");
    const JsonValue refused = GameService::Call("ExecuteSharedStateOperation", {operation.ToJson(), "{}", "{}"});
    EXPECT_EQ(refused["error_code"], "InvalidDCCVersion");
    EXPECT_EQ(refused["data"], "S-E");
    town.Perform("42", given);
    EXPECT_THAT(town.Document("guild:requests:"), HasSubstr(R"("amount":5)"));
}

TEST_F(ClubsTest, PlayersWhoLeaveKeepDonatedStickers) {
    RequestTeapots();
    const auto give = New<FillGuildCollectableRequestCmd>("1", 1);
    town.Do("42", give);
    const JsonValue left = town.Send("43", New<LeaveGuildCmd>());
    town.Do("44", give); // at the same time as 43 leaves
    town.Perform("43", left);
    EXPECT_EQ(Teapots("43")->Current(), 1);

    Join("43"); // 43 returns to the club to claim the sticker from 44
    town.Do("43", New<ClaimGuildCollectableRequestCmd>("1"));
    EXPECT_EQ(Teapots("43")->Current(), 2);
    town.Do("43", New<LeaveGuildCmd>());
    town.Do("42", give);
    EXPECT_EQ(Teapots("42")->Current(), 4) << "leaving the club must end 43's request";
}

// Players who received stickers must wait before their next request. Otherwise, two players could pass a sticker back
// and forth, and get a reward each time.
TEST_F(ClubsTest, CancellingEndsTheCooldownOnlyIfNothingWasDonated) {
    CreateClub("Aces", Guild::Privacy::Public);
    Join("43");
    GiveTeapots("42", 5);
    const auto mayRequest = [&] {
        const MetaSimulation& sim = town.ClientOf("43").Sim();
        return sim.StickerRequestCooldownEnd() <= sim.Now().ToDateTime();
    };
    town.Do("43", New<RequestCollectableFromGuildCmd>(teapot));
    EXPECT_FALSE(mayRequest());
    town.Do("43", New<CancelGuildCollectableRequestCmd>("1"));
    EXPECT_TRUE(mayRequest());
    town.Do("43", New<RequestCollectableFromGuildCmd>(teapot));
    town.Do("42", New<FillGuildCollectableRequestCmd>("2", 1));
    town.Do("43", New<ClaimGuildCollectableRequestCmd>("2"));
    for (const char* request : {"1", "2", "3"}) town.Do("43", New<CancelGuildCollectableRequestCmd>(request));
    EXPECT_FALSE(mayRequest());
}

TEST_F(ClubsTest, LeavingPassesOnTheLeadershipOrDisbandsTheClub) {
    CreateClub("Aces", Guild::Privacy::Private);
    Join("43");
    const std::string club = ClubOf("42").Descriptor.GroupId;
    // 43 had only asked to join, so the club doesn't become empty.
    const JsonValue withdrawn = town.Send("43", New<LeaveGuildCmd>());
    EXPECT_TRUE(withdrawn["dependent_action"]["data"]["options"].IsNull());
    town.Perform("43", withdrawn);
    EXPECT_EQ(ClubOf("43").PreviousGroupId, club);
    EXPECT_EQ(town.lastChat, "Player 43 won't be joining.");

    for (const char* player : {"43", "44"}) Join(player);
    town.Do("42", New<FetchGuildCmd>());
    town.Do("42", New<RemoveGuildMemberCmd>(43));
    EXPECT_EQ(town.lastChat, "Player 43 won't be joining.") << "43 was never a member";
    town.Do("42", New<PromoteGuildMemberCmd>(44));
    town.Do("42", New<FetchGuildCmd>());
    const JsonValue left = town.Send("42", New<LeaveGuildCmd>());
    EXPECT_TRUE(left["dependent_action"]["data"]["options"].IsNull());
    town.Perform("42", left);
    EXPECT_EQ(town.ClubOf("44")["properties"]["leader_id"], 44);
    EXPECT_EQ(town.lastChat, "Player 42 has left.");
    town.Do("44", New<FetchGuildCmd>());
    const JsonValue last = town.Send("44", New<LeaveGuildCmd>());
    EXPECT_EQ(last["dependent_action"]["data"]["options"]["delete_on_empty"], "true");
    EXPECT_THAT(last["actions"]["publish_sample"].ToJson(), HasSubstr(R"("leader_name":"Disbanded")"));
}

TEST_F(ClubsTest, TheSearchLearnsOfRemovedMembers) {
    CreateClub("Aces", Guild::Privacy::Public);
    for (const char* player : {"43", "44"}) Join(player);
    town.Do("42", New<FetchGuildCmd>());
    const JsonValue removed = town.Send("42", New<RemoveGuildMemberCmd>(43));
    EXPECT_THAT(removed["actions"]["publish_sample"].ToJson(), HasSubstr(R"("member_count":2)"));
}

TEST_F(ClubsTest, ExpiredClubsDisappearFromTheSearch) {
    CreateClub("Aces", Guild::Privacy::Public);
    town.EndClubs();
    const JsonValue returned = town.Send("42", New<FetchGuildCmd>(true));
    EXPECT_THAT(returned["actions"]["publish_sample"].ToJson(), HasSubstr(R"("ttl":10000)"));
    EXPECT_THAT(returned["actions"]["publish_sample"].ToJson(), HasSubstr(R"("group_name":"")"))
        << "42's profile must not show a club";
    EXPECT_FALSE(ClubOf("42").IsValid());
}

TEST_F(ClubsTest, OnlyCurrentLeadersAndOfficersManageMembers) {
    CreateClub("Aces", Guild::Privacy::Public);
    for (const char* player : {"43", "44"}) Join(player);
    const auto rankOf = [&](const char* id) { return town.ClubOf("42")["members"][id]["rank"]; };
    town.Do("42", New<FetchGuildCmd>());
    town.Do("42", New<PromoteGuildMemberCmd>(43));
    ASSERT_EQ(rankOf("43"), "Officer");
    town.Do("43", New<FetchGuildCmd>());
    town.Do("43", New<PromoteGuildMemberCmd>(43)); // refused: 43 would become the leader
    town.Do("43", New<DemoteGuildMemberCmd>(42));
    town.Do("43", New<RemoveGuildMemberCmd>(42));
    town.Do("43", New<SetGuildLeaderCmd>(43));
    EXPECT_EQ(ClubOf("43").Descriptor.LeaderId, 42);
    EXPECT_EQ(rankOf("43"), "Officer");
    EXPECT_EQ(rankOf("42"), "Leader");

    town.Do("42", New<RemoveGuildMemberCmd>(43));
    ASSERT_TRUE(rankOf("43").IsNull());
    town.Do("43", New<RemoveGuildMemberCmd>(44)); // 43's game doesn't know yet that 43 was removed
    EXPECT_EQ(rankOf("44"), "Member");

    for (int32_t steps = 0; steps < 2; ++steps) {
        town.Do("42", New<FetchGuildCmd>());
        town.Do("42", New<PromoteGuildMemberCmd>(44));
    }
    EXPECT_EQ(rankOf("44"), "Leader");
    EXPECT_EQ(rankOf("42"), "Officer") << "a club must have only one leader";
}

// The ranks in a player's game may be outdated. If the backend trusted them, a player could stop their game from
// updating the club, and restore the former ranks of friends.
TEST_F(ClubsTest, RanksComeFromTheBackendNotFromTheGame) {
    CreateClub("Aces", Guild::Privacy::Public);
    for (const char* player : {"43", "44"}) Join(player);
    town.Do("42", New<FetchGuildCmd>());
    for (const int64_t player : {43, 44}) town.Do("42", New<PromoteGuildMemberCmd>(player));
    town.Do("43", New<FetchGuildCmd>());
    town.Do("44", New<LeaveGuildCmd>());
    Join("44");
    town.Do("43", New<PromoteGuildMemberCmd>(44)); // 44 was an officer when 43's game fetched the club
    town.Do("43", New<RemoveGuildMemberCmd>(44));
    EXPECT_EQ(town.ClubOf("42")["members"]["44"]["rank"], "Member");

    town.Do("42", New<FetchGuildCmd>());
    town.Do("42", New<PromoteGuildMemberCmd>(43));
    town.Do("42", New<UpdateGuildInfoCmd>()); // 42's game still considers 42 the leader
    town.Do("42", New<LeaveGuildCmd>());
    EXPECT_EQ(town.ClubOf("43")["properties"]["leader_id"], 43);
    EXPECT_EQ(town.ClubOf("43")["members"]["44"]["rank"], "Member");
}

TEST_F(ClubsTest, ClubsGetABucketForEachLeagueEvent) {
    CreateClub("Aces", Guild::Privacy::Public);
    const int64_t now = SystemClock().UtcNow().ToUnixMilliseconds();
    const auto plan = [&](const char* event, const char* id) {
        return JsonObject{
            {"event", event},
            {"times", JsonArray{JsonObject{{"id", id}, {"start", now - 1000}, {"end", now + 3'600'000}}}}};
    };
    town.StartSession("42", {{"schedule", JsonArray{plan("scheduled_events.cup_season", "season"),
                                                    plan("scheduled_events.weekend_cup", "cup")}}});
    town.Do("42", New<RequestLeagueEventBucketCmd>(town.ClientOf("42").Sim().Leagues()->Events().At("cup")));
    EXPECT_EQ(ClubOf("42").LeagueEvents.At("cup").BucketId, ClubTown::cBucket);
}

TEST_F(ClubsTest, LeadersStayLeadersAfterAReset) {
    CreateClub("Aces", Guild::Privacy::Public);
    Join("43");
    town.Reset("42");
    EXPECT_TRUE(ClubOf("42").IsGroupIdSet()) << "a reset must keep the club's id";
    town.Do("42", New<FetchGuildCmd>());
    EXPECT_TRUE(ClubOf("42").IsEditingAllowed());
}

TEST_F(ClubsTest, ErasingTheLeaderPassesOnOrEndsTheClub) {
    CreateClub("Aces", Guild::Privacy::Public);
    const JsonValue alone = town.Erase("42");
    JsonObject clubs{{town.ClubOf("42")["id"].As<std::string>(), town.ClubOf("42")}};
    EXPECT_EQ(UpdateGroup(clubs, alone["update_group"].As<JsonArray>()[0]), "");
    EXPECT_TRUE(clubs.IsEmpty());
    EXPECT_THAT(alone["remove_sample"].ToJson(), HasSubstr(R"("type":"guilds")"));
    Join("43"); // 42's game doesn't know about the new member yet
    EXPECT_THAT(town.Erase("42")["update_group"].ToJson(), HasSubstr(R"("leader_id":43)"));
    EXPECT_TRUE(town.Erase("44")["update_group"].IsNull());
}

TEST_F(ClubsTest, PlayBingoTogether) {
    CreateClub("Aces", Guild::Privacy::Public);
    Join("43");
    for (const char* player : {"42", "43"}) town.Do(player, New<ClubZidorGenerateNewCardCmd>());
    town.Do("42", New<FetchGuildCmd>());
    town.Do("42", New<DEBUG_ClubZidorClubmateCallBallsCmd>());
    const ClubZidorSharedView game(JsonValue::Parse(town.Document("guild:club_zidor:")));
    EXPECT_TRUE(game.ClubMemberData.At(42).ZidorCard->HasBlackedOut());
    EXPECT_EQ(game.ClubMemberData.At(43).Contribution, 24);
    EXPECT_EQ(game.BallCalls.size(), 24u);

    const auto chips = [&] { return town.ClientOf("42").Sim().Resources()->Chips()->Current(); };
    const int32_t before = chips();
    town.Do("42", New<DisbandGuildCmd>()); // without a club, the game can't record that the card was rewarded
    town.Do("42", New<ClubZidorGrantWeeklyRewardsCmd>());
    EXPECT_EQ(chips(), before);
    town.Do("42", New<FetchGuildCmd>());
    for (int32_t times = 0; times < 2; ++times) town.Do("42", New<ClubZidorGrantWeeklyRewardsCmd>());
    EXPECT_EQ(chips(), before + 2000) << "each card must be rewarded only once";
    const auto update = New<ClubZidorUpdateSharedDocCmd>();
    update->Blackouts = 9;
    update->QzidToDelete = 43;
    town.Do("42", update);
    const auto members = [&] {
        return ClubZidorSharedView(JsonValue::Parse(town.Document("guild:club_zidor:"))).ClubMemberData;
    };
    EXPECT_EQ(members().At(42).Blackouts, 1);
    EXPECT_TRUE(members().Contains(43));

    // Players must be removed from the club's bingo game, no matter how they leave the club.
    town.Perform("43", JsonObject{{"actions", town.Erase("43")}});
    EXPECT_FALSE(members().Contains(43));
    Join("44");
    town.Do("44", New<ClubZidorGenerateNewCardCmd>());
    town.Do("42", New<FetchGuildCmd>());
    EXPECT_TRUE(members().Contains(44));
    town.Do("42", New<RemoveGuildMemberCmd>(44));
    EXPECT_FALSE(members().Contains(44));
    town.Do("42", New<LeaveGuildCmd>());
    EXPECT_FALSE(members().Contains(42));
}

TEST_F(ClubsTest, ABallThatHelpsAClubmatePaysOnce) {
    CreateClub("Aces", Guild::Privacy::Public);
    Join("43");
    for (const char* player : {"42", "43"}) town.Do(player, New<ClubZidorGenerateNewCardCmd>());
    const auto give = New<DEBUG_GiveClubZidorBallsForBlackoutCmd>();
    give->Card =
        ClubZidorSharedView(JsonValue::Parse(town.Document("guild:club_zidor:"))).ClubMemberData.At(43).ZidorCard;
    town.Do("42", give);
    EXPECT_TRUE(ClaimHelpReward(43, 0));
    EXPECT_FALSE(ClaimHelpReward(43, 0) || ClaimHelpReward(42, 1) || ClaimHelpReward(43, -1) ||
                 ClaimHelpReward(43, 25));
    EXPECT_TRUE(ClaimHelpReward(43, 1));
    town.Do("42", New<FetchGuildCmd>());
    EXPECT_FALSE(ClaimHelpReward(0, 1)) << "0 stands for all members, but this one was helped already";
    EXPECT_TRUE(ClaimHelpReward(0, 3));
    EXPECT_FALSE(ClaimHelpReward(0, 3) || ClaimHelpReward(43, 3));
    town.Do("42", New<ClubZidorCallBallCmd>(Array<ClubZidorBall>{{1, 42}}));
    EXPECT_FALSE(ClaimHelpReward(43, 0)); // this ball was the second one before the call, and has already been rewarded
    EXPECT_TRUE(ClaimHelpReward(43, 1));
    town.Do("42", New<ClubZidorCallBallCmd>(Array<ClubZidorBall>(24)));
    town.Do("42", give);
    EXPECT_FALSE(ClaimHelpReward(43, 0)) << "helping with a full card mustn't be rewarded";
}

TEST_F(ClubsTest, AnUncalledBallPaysInOneClubOnly) {
    CreateClub("Aces", Guild::Privacy::Public);
    for (const char* player : {"43", "44"}) Join(player);
    for (const char* player : {"42", "43", "44"}) town.Do(player, New<ClubZidorGenerateNewCardCmd>());
    const ClubZidorSharedView club(JsonValue::Parse(town.Document("guild:club_zidor:")));
    const auto give = New<DEBUG_GiveClubZidorBallsForBlackoutCmd>();
    give->Card = club.ClubMemberData.At(43).ZidorCard;
    town.Do("42", give);
    const auto isOpen = [&](int64_t member, int32_t number) {
        return std::ranges::any_of(club.ClubMemberData.At(member).ZidorCard->ClubZidorCells, [&](const auto& cell) {
            return cell.CellValue == number && cell.CellState == ZidorCardCellState::uncalled;
        });
    };
    std::vector<int32_t> both; // indexes of balls that help both 43 and 44
    for (int32_t ball = 0; ball < 25; ++ball)
        if (const int32_t number = give->Card->ClubZidorCells[static_cast<size_t>(ball)].CellValue;
            isOpen(43, number) && isOpen(44, number))
            both.push_back(ball);
    ASSERT_GE(both.size(), 2u);
    EXPECT_TRUE(ClaimHelpReward(43, both[0]) && ClaimHelpReward(44, both[0]) && ClaimHelpReward(43, both[1]));
    town.Do("43", New<LeaveGuildCmd>());
    EXPECT_FALSE(ClaimHelpReward(44, both[1]))
        << "a ball that was rewarded for helping 43 mustn't be rewarded again after 43 has left the club";
}

} // namespace
} // namespace Brackwen::Server
