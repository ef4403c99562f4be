#include "game/clubs/Guild.h"
#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/clubs/BotProfiles.h"
#include "game/clubs/GuildCollectableOperations.h"
#include "game/clubs/GuildCollectableRequests.h"
#include "game/clubs/GuildCommands.h"
#include "game/clubs/GuildEvents.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/telemetry/PlayerFields.h"
#include "game/zidor/GameContent.h"
#include "simulation/commands/FailureHandlers.h"
#include "simulation/random/LCGRandomAdapter.h"

namespace Brackwen::Sim::MetaTest {
namespace {

using Rank = Guild::MemberRank;

struct GuildTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(7);
    Guild& club = *sim->Guild();

    GuildTest() { world.player->SetSim(sim); }
    void Load(const char* json) { club.InitFromPayload(JsonValue::Parse(json).As<JsonObject>()); }
    void LoadMembers(std::initializer_list<Guild::Member> members) {
        Load(R"({"id": "c", "chat_channel": "x", "properties": {"nationality": 1, "leader_id": 7}})");
        sim->Process([&] {
            for (const Guild::Member& member : members) club.AddMember(member);
        });
    }
};

TEST_F(GuildTest, ReadsTheBackendsData) {
    Load(R"({"id": "c", "chat_channel": "x", "name": "Aces", "properties": {"leader_id": 7, "privacy": "private",
             "nationality": 5, "league": "99", "motd": 3}, "members": {
             "a": {"id": 7, "name": "Ann", "level": 4, "rank": "officer"}, "b": {"id": 7, "name": "Bob"}, "c": 1,
             "d": {"id": 8, "rank": "Pending"}}})");
    EXPECT_TRUE(club.IsValid());
    EXPECT_EQ(club.Descriptor.Privacy, Guild::Privacy::Private);
    EXPECT_EQ(club.Descriptor.Nationality, "5");
    EXPECT_EQ(club.Descriptor.MOTD, "");
    EXPECT_EQ(club.Descriptor.LeagueIndex, 0); // there is no league 99
    EXPECT_EQ(club.Descriptor.MemberCount, 1); // the other player has only asked to join
    EXPECT_EQ(club.Members().At(7).Name, "Ann");
    EXPECT_TRUE(club.IsEditingAllowed());
    EXPECT_TRUE(club.PlayerHasGuildActionItems()); // a player has asked to join
    EXPECT_EQ(sim->SharedExternalIDs().GuildID, "c");
    Load(R"({"properties": {"leader_id": 7, "leader_name": "Player 7"},
             "members": {"a": {"id": 7, "name": "Ann", "rank": "Leader"}}})");
    EXPECT_EQ(club.Descriptor.LeaderName, "Ann") << "the leader's current name must replace the stored one";
    Load(R"({"properties": {}})"); // missing properties must be read as empty
    EXPECT_EQ(club.Descriptor.Nationality, "");
    Load(R"({"properties": {"leader_id": 7}, "members": {"a": {"id": 8, "rank": "Leader"}}})"); // player 7 has left
    EXPECT_EQ(club.Descriptor.LeaderId, 8);
    Load(R"({"properties": {"leader_id": 7}, "members": {
             "a": {"id": 7, "rank": "Officer"}, "b": {"id": 8, "name": "Bob", "rank": "Leader"},
             "c": {"id": 9, "rank": "Leader"}}})"); // player 7 has handed over the leadership
    EXPECT_EQ(club.Descriptor.LeaderId, 8);
    EXPECT_EQ(club.Descriptor.LeaderName, "Bob");
    EXPECT_EQ(club.Members().At(9).Rank, Rank::Officer) << "a club must have only one leader";
}

// Clubs must also work in releases without the club's bingo, where the content has no resource for its balls.
TEST_F(GuildTest, WorksWithoutTheClubsBingo) {
    const auto resources = New<ProtoCollection<ProtoResource>>();
    for (const auto& resource : *GameContent<ProtoCollection<ProtoResource>>("resources"))
        if (resource->ProtoID() != IDs::Resources::ClubZidorBall) resources->Add(resource);
    sim->Resources()->BuildIndex(*resources);
    club.Descriptor.GroupId = "c";
    EXPECT_FALSE(club.PlayerHasGuildActionItems());
    JsonObject record;
    PlayerFields::Bundle02(*sim, record);
    EXPECT_EQ(record["guild_currency_01"], JsonValue(0));
}

// If a player continues from another saved state, the reservation of a club in that state is dropped. The club may have
// been founded since, and may have another leader by now.
TEST_F(GuildTest, DropsTheReservationOfAnotherSavedState) {
    club.ReservedGroupId = "c";
    club.ResetToUnknownClub();
    EXPECT_EQ(club.ReservedGroupId, "");
}

// Players who were removed from a club may join another, even if the backend's response contains no chat channel.
TEST_F(GuildTest, RemovedPlayersCanJoinAnotherClub) {
    const auto mayJoin = [&] {
        return New<JoinGuildRequestCmd>()->CheckAdditionalPreconditions(*sim,
                                                                        *NullFailedPreconditionHandler::Singleton());
    };
    Load(R"({"id": "c", "members": {"a": {"id": 7}, "b": {"id": 8}}})");
    EXPECT_FALSE(mayJoin());
    Load(R"({"id": "c", "chat_channel": "x", "members": {"b": {"id": 8}}})");
    sim->Process([&] { sim->Resources()->At(IDs::Resources::ClubZidorBall)->Credit(1); });
    EXPECT_FALSE(club.PlayerHasGuildActionItems()) << "only members can call the ball";
    Load(R"({"id": "c", "members": {"b": {"id": 8}}})");
    EXPECT_TRUE(mayJoin());
    sim->Process([&] {
        New<ReserveGuildNameCmd>("Kings")->Apply(*sim);
        New<InitializeGuildCmd>()->Apply(*sim);
    });
    EXPECT_FALSE(mayJoin()) << "the new club's leader mustn't join another club";
}

TEST_F(GuildTest, MembersArePromotedAndDemotedStepByStep) {
    LoadMembers({{7, "Ann", Rank::Leader, 5}, {8, "Bob", Rank::Pending, 3}});
    std::string published;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const GuildMemberPromotedEvent& event) {
        published +=
            event.Rank + (event.LeaderChanged ? " instead of " + std::to_string(event.PreviousLeaderId) : ", ");
    });
    subscriber.SubscribeGlobal(sim->EventDispatcher(),
                               [&](const GuildMemberDemotedEvent& event) { published += ", " + event.Rank; });
    sim->Process([&] {
        for (int32_t times = 0; times < 4; ++times) club.PromoteMember(8);
        for (int32_t times = 0; times < 3; ++times) club.DemoteMember(8);
        club.PromoteMember(99);
    });
    EXPECT_EQ(published, "Member, Officer, Leader instead of 7, Officer, Member");
}

TEST_F(GuildTest, ChangesOfThePlayersRankArePublished) {
    const auto fetch = [&](const std::string& members) {
        const JsonValue payload = JsonValue::Parse(
            members.empty() ? "{}"
                            : R"({"id": "c", "chat_channel": "x", "name": "Aces", "properties": {}, "members": {)" +
                                  members + "}}");
        const auto command = New<FetchGuildCmd>();
        const SharedViews views{{&MetaSharedKeys::Guild, New<GuildSharedView>(payload)}};
        sim->Process([&] { command->Apply(*command->CreateContext(sim, views)); });
    };
    const std::string ann = R"("7": {"id": 7, "name": "Ann", "rank": ")", bob = R"(, "8": {"id": 8, "rank": "Leader"})";
    const struct {
        std::string before, now, published;
    } cCases[] = {
        {ann + "Pending\"}" + bob, ann + "Member\"}" + bob, "Pending Member"},
        {ann + "Pending\"}" + bob, ann + "Pending\"}" + bob, ""},
        {ann + "Pending\"}" + bob, bob.substr(2), "Pending out"},
        {ann + "Pending\"}" + bob, ann + "Pending\"}", "Pending Pending, gone"}, // the other members have left
        {ann + "Member\"}" + bob, ann + "Officer\"}" + bob, "Member Officer"},
        {bob.substr(2), ann + "Member\"}" + bob, ""}, // the player has just joined
    };
    std::string published;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const GuildStandingChangedEvent& event) {
        published =
            TextOf(event.Before) + " " + (event.Now ? TextOf(*event.Now) : "out") + (event.IsGuildGone ? ", gone" : "");
        EXPECT_EQ(event.GuildName, "Aces");
    });
    for (const auto& [before, now, expected] : cCases) {
        club.Leave();
        fetch(before);
        published.clear();
        fetch(now);
        EXPECT_EQ(published, expected);
    }
    club.LeagueEvents["cup"].BucketId = "theirs";
    club.LeagueSeasons["season"].Rank = 1;
    fetch(""); // the club no longer exists
    EXPECT_TRUE(club.LeagueEvents.IsEmpty()) << "the next club mustn't inherit the cup";
    EXPECT_TRUE(club.LeagueSeasons.IsEmpty());
}

TEST_F(GuildTest, OnlyVisitsOfMembersKeepAClubAlive) {
    int32_t refreshes = 0;
    Subscriber subscriber;
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const GuildPublishSampleEvent&) { ++refreshes; });
    subscriber.SubscribeGlobal(sim->EventDispatcher(), [&](const GuildRefreshTTLEvent&) { ++refreshes; });
    const struct {
        int32_t member;
        const char* rank;
        int32_t expected;
    } cVisits[] = {
        {7, "Pending", 0},
        {7, "Member", 2},
        {8, "Leader", 3}, // the player has left, so the club's published copy is updated once more
    };
    for (const auto& [member, rank, expected] : cVisits) {
        const JsonObject club{{"id", "c"},
                              {"chat_channel", member == 7 ? "x" : ""}, // may be empty for non-members
                              {"members", JsonObject{{"1", JsonObject{{"id", member}, {"rank", rank}}}}}};
        const auto fetch = New<FetchGuildCmd>(true);
        const SharedViews views{{&MetaSharedKeys::Guild, New<GuildSharedView>(JsonValue(club))}};
        sim->Process([&] {
            fetch->Apply(*fetch->CreateContext(sim, views));
            New<RefreshGuildTTLCmd>()->Apply(*sim);
        });
        EXPECT_EQ(refreshes, expected);
    }
}

TEST_F(GuildTest, TheNewLeaderHasTheHighestRankAndLevel) {
    const Guild::Member leader{7, "Ann", Rank::Leader, 50};
    const struct {
        std::vector<Guild::Member> others;
        int64_t leader; // the new leader's ID, or 0 if there is none
    } cCases[] = {
        {{{8, "a", Rank::Officer, 10}, {9, "b", Rank::Officer, 12}, {10, "c", Rank::Member, 40}}, 9},
        {{{8, "a", Rank::Officer, 12}, {9, "b", Rank::Officer, 12}}, 8},
        {{{8, "a", Rank::Member, 1}, {9, "b", Rank::Pending, 60}}, 8},
        {{{9, "b", Rank::Pending, 60}}, 0},
    };
    for (const auto& [others, expected] : cCases) {
        LoadMembers({leader});
        sim->Process([&] {
            for (const Guild::Member& other : others) club.AddMember(other);
        });
        const Guild::Member* found = club.FindNewLeader();
        EXPECT_EQ(found ? found->MemberId : 0, expected);
        EXPECT_EQ(club.IsLastMember(), expected == 0);
    }
}

TEST_F(GuildTest, OnlyManagersCanChangeAClub) {
    LoadMembers({{7, "Ann", Rank::Member, 5}, {8, "Bob", Rank::Leader, 3}});
    const auto tryChanges = [&] {
        world.Handle(New<RenameGuildCmd>("Mine"));
        world.Handle(New<RemoveGuildMemberCmd>(8));
        world.Handle(New<DemoteGuildMemberCmd>(8));
        world.Handle(New<SetGuildLeaderCmd>(7));
        world.Handle(New<SetGuildNationalityCmd>("Mine"));
        world.Handle(New<UpdateGuildInfoCmd>());
    };
    const Guild::GuildDescriptor before = club.Descriptor;
    tryChanges();
    EXPECT_EQ(club.Descriptor.Name, before.Name);
    EXPECT_EQ(club.Descriptor.LeaderId, before.LeaderId);
    EXPECT_EQ(club.Descriptor.Nationality, before.Nationality);
    EXPECT_TRUE(club.Members().At(8).IsLeader());

    Guild::GuildDescriptor changed = club.Descriptor;
    changed.Name = "Theirs", changed.Description = "Ours", changed.Privacy = Guild::Privacy::Private;
    changed.LevelRequirement = "9";
    const auto update = New<UpdateGuildInfoCmd>(changed);
    sim->Process([&] { update->Apply(*update->CreateContext(sim, {})); });
    EXPECT_EQ(club.Descriptor.Description, "Ours");
    EXPECT_EQ(club.Descriptor.Privacy, Guild::Privacy::Private);
    EXPECT_EQ(club.Descriptor.LevelRequirement, "9");
    EXPECT_EQ(club.Descriptor.Name, before.Name) << "only RenameGuildCmd may change the name";
}

TEST_F(GuildTest, BotProfilesAreReproducible) {
    const Ref<IProtoResolver> content = CompiledGameContent().root;
    FixedPointNumber& pictureRatio =
        content->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->BotProfileConfig->BotPicRatio;
    const FixedPointNumber shipped = std::exchange(pictureRatio, FixedPointNumber(1) / FixedPointNumber(3));
    BotProfileGenerator bots(content, 3);
    LCGRandomAdapter random(New<LCGRandom>(5)), same(New<LCGRandom>(5));
    const DateTime now({2021, 3, 4}, DateTimeKind::Utc);
    int32_t pictures = 0;
    for (int64_t id = 0; id < 40; ++id) {
        const auto bot = bots.CreateFakeProfile(id, random, now), again = bots.CreateFakeProfile(id, same, now);
        EXPECT_FALSE(bot->Name.empty());
        EXPECT_EQ(bot->FacebookPortraitUrl, again->FacebookPortraitUrl);
        EXPECT_EQ(bot->PortraitKey, again->PortraitKey);
        pictures += !bot->FacebookPortraitUrl.empty();
        same = LCGRandomAdapter(New<LCGRandom>(random.PeekCurrent()));
    }
    pictureRatio = shipped;
    EXPECT_GT(pictures, 0);
    EXPECT_LT(pictures, 25);
}

TEST_F(GuildTest, ANewRequestReplacesTheMembersExpiredOne) {
    SharedOperationHandlerRegistry operations;
    RegisterGuildCollectableOperations(operations, world.clock);
    const auto requests = New<GuildCollectableRequestsSharedView>();
    const auto ask = [&](int64_t member) {
        const auto create = New<CreateGuildCollectableRequestOpCmd>(member, GameContent<ProtoSticker>("stickers.bus"),
                                                                    world.clock.UtcNow() + TimeSpan::FromHours(8));
        operations.TryGetHandler(*create)->Handle(*create, {{&MetaSharedKeys::GuildCollectableRequests, requests}}, {});
    };
    for (const int64_t member : {7, 8, 9}) ask(member);
    requests->AddContribution("2", 7, 1);
    world.clock.Advance(TimeSpan::FromDays(2));
    for (const int64_t member : {7, 8}) ask(member);
    std::string left;
    for (const auto& [id, request] : requests->Requests()) left += id + " ";
    EXPECT_EQ(left, "2 3 4 5 ") << "requests with unclaimed gifts, and those without a successor, must be kept";
}

TEST_F(GuildTest, ProfilesAreReadFromJson) {
    const Ref<IProtoResolver> content = CompiledGameContent().root;
    const auto json = JsonValue::Parse(
        R"({"id": 5, "name": "Ann", "level": "12", "timestamp": 0, "stats": {"a": 5, "b": {"proto_path": "?"}}})");
    const auto profile = SocialPlayerProfile::CreateFromDictionary(json.As<JsonObject>(), *content);
    EXPECT_EQ(profile->Qzid(), 5);
    EXPECT_EQ(profile->Level, 12);
    EXPECT_EQ(profile->LastLogin, DateTime::UnixEpoch);
    EXPECT_TRUE(profile->Stats.IsEmpty());
    EXPECT_EQ(profile->CompareTo(New<SocialPlayerBase>(6).Get()), -1);
    EXPECT_TRUE(New<SocialPlayerBase>()->IsFake());
    // A profile may have no title, or a title that was removed from the content.
    EXPECT_FALSE(SocialPlayerProfile::CreateFromDictionary({{"pre_title", 0}, {"post_title", 3}}, *content)->PostTitle);
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
