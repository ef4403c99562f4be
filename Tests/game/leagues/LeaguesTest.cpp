#include "core/events/Subscriber.h"
#include "game/MetaWorld.h"
#include "game/clubs/GuildCommands.h"
#include "game/clubs/GuildEvents.h"
#include "game/clubs/ProtoGuild.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/LeagueReports.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/RewardsReport.h"
#include "game/mail/Mailbox.h"
#include "game/player/Player.h"
#include "game/shared/SessionData.h"
#include "game/zidor/GameContent.h"
#include "runtime/text/Culture.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Sim::MetaTest {
namespace {

TEST(LeagueEventTest, PromotesAndDemotesAThirdOfTheClubs) {
    const struct {
        int32_t clubs, promotedTo, demotedFrom; // the last two are ranks; 99 means that no club is demoted
    } cases[] = {{0, 1, 99}, {1, 1, 99}, {3, 1, 99}, {4, 1, 4}, {5, 2, 4}, {7, 2, 6}, {8, 3, 6}, {10, 3, 8}};
    for (const auto& [clubs, promotedTo, demotedFrom] : cases)
        for (int32_t rank = 1; rank <= std::max(clubs, 1); ++rank) {
            EXPECT_EQ(LeagueEvent::WouldBePromoted(rank, clubs), rank <= promotedTo) << clubs << ' ' << rank;
            EXPECT_EQ(LeagueEvent::WouldBeDemoted(rank, clubs), rank >= demotedFrom) << clubs << ' ' << rank;
        }
}

// Simulates a member of a club. Each test begins with a new cup. The cup lasts for two days, and ends with a cooldown
// of six hours.
struct LeaguesTest : testing::Test {
    MetaWorld world{CompiledGameContent().root};
    const Ref<MetaSimulation> sim = world.NewPlayer(42);
    Guild& club = *sim->Guild();
    Subscriber listener;
    std::vector<RequestScoreboardUpdate> updates;
    std::string moves;
    Ref<LeagueEvent> cup;

    LeaguesTest() {
        world.player->SetSim(sim);
        listener.SubscribeGlobal(sim->EventDispatcher(),
                                 [this](const RequestScoreboardUpdate& update) { updates.push_back(update); });
        listener.SubscribeGlobal(sim->EventDispatcher(), [this](const GuildLeagueChangedEvent& change) {
            moves += Format("{0}>{1} ", change.PreviousLeague, change.NewLeague);
        });
        const DateTime now = world.clock.UtcNow();
        sim->UpdateTo(now);
        sim->Mailbox().StartSession(*sim, now, 42);
        club.Descriptor = {.GroupId = "12", .Name = "Owls", .ChatChannel = "chat"};
        for (const int64_t member : {1, 2, 3, 4, 5, 6, 42}) club.AddMember({.MemberId = member});
        const auto plan = [&](const char* event, const char* id, int32_t days) {
            return JsonObject{
                {"event", event},
                {"times", JsonArray{JsonObject{{"id", id},
                                               {"start", now.ToUnixMilliseconds()},
                                               {"end", (now + TimeSpan::FromDays(days)).ToUnixMilliseconds()}}}}};
        };
        sim->Process([&] {
            sim->EventScheduler()->LoadEventSchedule(
                TimelineSchedule::FromJson(*world.content, JsonArray{plan("scheduled_events.cup_season", "s", 28),
                                                                     plan("scheduled_events.weekend_cup", "c", 2)}));
        });
        cup = sim->Leagues()->Events().At("c");
    }
    void WaitHours(double hours) {
        world.clock.Advance(TimeSpan::FromHours(hours));
        sim->UpdateTo(world.clock.UtcNow());
    }
    bool Do(const Ref<ISimCommand>& command) {
        const auto handler = world.HandlerOf(*command);
        if (!handler->CanExecuteCommand(*command, *NullFailedPreconditionHandler::Singleton())) return false;
        handler->Handle(*command);
        return true;
    }
    void SetDocument(const ISharedKey& key, const JsonValue& document) {
        SessionData::ReplaceDocument(*world.store, key.PersistenceID(), document);
    }
    // Sets the club's standing on the server.
    void SetStanding(int32_t rank, int64_t score, int32_t clubs = 0) {
        SetDocument(MetaSharedKeys::GroupScoreboardEntry, JsonObject{{"id", club.Descriptor.GroupId},
                                                                     {"bucket", "bucket 5"},
                                                                     {"rank", rank},
                                                                     {"score", score},
                                                                     {"bucket_size", clubs}});
    }
    void EnterCup(int32_t rank, int64_t score, int32_t clubs) {
        SetDocument(MetaSharedKeys::GuildSeasonTournamentBucket, "bucket 5");
        Do(New<RequestLeagueEventBucketCmd>(cup));
        SetStanding(rank, score);
        Do(New<FetchLeagueEventScoreboardEntryCmd>(cup));
        Do(New<UpdateLeagueEventGroupSizeCmd>(cup, clubs));
    }
    void WinChips(int32_t chips) {
        RewardsReportGenerated report;
        const auto resource = world.content->GetByID<ProtoResource>(IDs::Resources::Chips);
        for (int32_t amount : {chips - 1, 1})
            report.AllZidorLoot.push_back(
                {.Type = LootType::Resource, .Proto = resource, .Amount = FixedPointNumber(amount)});
        report.AllZidorLoot.push_back({.Type = LootType::PlayerExperience, .Amount = FixedPointNumber(99)});
        sim->Process([&] { sim->Publish(report); });
    }
};

TEST_F(LeaguesTest, ChipsThatMembersWinAreTheClubsScore) {
    WinChips(100);
    EXPECT_TRUE(updates.empty()); // the club has no opponents yet
    const auto request = JsonValue(*New<RequestLeagueEventBucketCmd>(cup)->MakeFetchRequests(sim).at(0)->ToJson());
    EXPECT_EQ(request.ToJson(), R"({"league_id":"0","sb_name":"spring_c","max_size":10,"min_member_count":2,)"
                                R"("max_member_count":12,"create_new_bucket":true})");
    EnterCup(2, 5000, 10);
    updates.clear();
    WinChips(100);
    EXPECT_EQ(club.LeagueEvents.At("c").MyContribution, 100);
    ASSERT_EQ(updates.size(), 2u);
    EXPECT_EQ(updates[0].ScoreboardName + updates[0].EntryId + updates[0].GroupBucket, "spring_c42_12bucket 5");
    EXPECT_EQ(updates[0].Delta, 100);
    EXPECT_EQ(updates[0].CreateParams->CloseScoreboardTime, TimeSpan::FromDays(2)); // counted from the last midnight
    EXPECT_EQ(updates[1].ScoreboardName, "season_spring");
    WaitHours(42);
    EXPECT_TRUE(cup->InCooldown());
    WinChips(100);
    EXPECT_EQ(club.LeagueEvents.At("c").MyContribution, 100);
}

TEST_F(LeaguesTest, ContributionsAreOnlyPossibleDuringTheCup) {
    const auto canGive = [&] { return Do(New<ContributeLeagueEventResourceCmd>(cup)); };
    EXPECT_FALSE(canGive()); // the club has no opponents yet
    EnterCup(2, 5000, 10);
    EXPECT_TRUE(canGive());
    WaitHours(42);
    EXPECT_FALSE(canGive());
}

TEST_F(LeaguesTest, RenamingAClubUpdatesTheScoreboards) {
    EnterCup(2, 5000, 10);
    WinChips(100); // also enters the club in the season
    updates.clear();
    club.AddMember({.MemberId = 42, .Rank = Guild::MemberRank::Leader});
    const JsonObject leader{{"id", 42}, {"rank", "Leader"}};
    SetDocument(MetaSharedKeys::Guild, JsonObject{{"id", "12"}, {"members", JsonObject{{"42", leader}}}});
    EXPECT_TRUE(Do(New<RenameGuildCmd>("Eagles")));
    ASSERT_EQ(updates.size(), 2u);
    for (const RequestScoreboardUpdate& update : updates) {
        EXPECT_EQ(update.Delta, 0);
        EXPECT_EQ(update.GroupHashMods.At("group_name").SetValue, "Eagles");
    }
}

TEST_F(LeaguesTest, OnlyTheFirstMemberWhoEndsTheCupPromotesTheClub) {
    EnterCup(2, 5000, 10);
    EXPECT_FALSE(Do(New<EndLeagueEventCmd>(cup))); // the cup is still running
    WaitHours(42);
    EXPECT_TRUE(Do(New<EndLeagueEventCmd>(cup)));
    EXPECT_FALSE(Do(New<EndLeagueEventCmd>(cup)));
    EXPECT_EQ(moves, "0>1 ");
    // Another member ends the cup. Their game doesn't know yet that the club was promoted.
    cup->RewardsGranted = false;
    club.Descriptor.LeagueIndex = 0;
    SetDocument(MetaSharedKeys::Guild, JsonObject{{"id", "12"},
                                                  {"chat_channel", "chat"},
                                                  {"properties", JsonObject{{"league", 1}}},
                                                  {"members", JsonObject{{"42", JsonObject{{"id", 42}}}}}});
    EXPECT_TRUE(Do(New<EndLeagueEventCmd>(cup)));
    EXPECT_EQ(moves, "0>1 ");
    EXPECT_EQ(club.Descriptor.LeagueIndex, 1);

    const Ref<Mail::Message> mail = sim->Mailbox().Messages().at(0);
    EXPECT_EQ(mail->Content()->Text("title"), "Place 2 in the cup");
    EXPECT_EQ(mail->Content()->Text("body"), "Your club now plays in the Silver League.");
    const CultureScope german(FindCulture("de-DE"));
    EXPECT_EQ(mail->Content()->Text("date"), "05.03.2021");
    EXPECT_EQ(New<Proto::LeagueEventContext>()->EndDateText(), "01/01/0001") << "rewards are the same in all languages";
    Do(New<SeenEndLeagueEventCmd>(cup));
    EXPECT_EQ(sim->Leagues()->Events().Count(), 1);
    WaitHours(6);
    EXPECT_EQ(sim->Leagues()->Events().Count() + club.LeagueEvents.Count(), 0);
}

TEST_F(LeaguesTest, EndingAnOldCupDoesntMoveTheClub) {
    EnterCup(2, 5000, 10);
    WaitHours(42);
    const int64_t end = cup->EndTime().ToDateTime().ToUnixMilliseconds();
    for (const auto& [last, expected] : {std::pair(end + 1, ""), std::pair(end - 1, "0>1 ")}) {
        cup->RewardsGranted = false;
        // In the first case, a later cup has already moved the club to another league, so this cup mustn't move it.
        SetDocument(MetaSharedKeys::Guild, JsonObject{{"id", "12"},
                                                      {"chat_channel", "chat"},
                                                      {"properties", JsonObject{{"league", 0}, {"last_cup", last}}},
                                                      {"members", JsonObject{{"42", JsonObject{{"id", 42}}}}}});
        EXPECT_TRUE(Do(New<EndLeagueEventCmd>(cup)));
        EXPECT_EQ(moves, expected);
    }
    EXPECT_EQ(sim->Mailbox().Messages().size(), 2u) << "the player must get the prize in both cases";
}

TEST_F(LeaguesTest, ClubsMoveByRankWithinTheExistingLeagues) {
    const struct {
        int32_t league, rank;
        int64_t score;
        int32_t expected;
        int32_t clubs = 0; // the group's size on the server, or 0 to use the stored size of 10
    } cases[] = {{0, 10, 5, 0}, {1, 10, 5, 0}, {1, 5, 5, 1}, {1, 1, 0, 1}, {2, 1, 5, 2}, {1, 5, 5, 0, 5}};
    EnterCup(1, 1, 10);
    WaitHours(42);
    for (const auto& [league, rank, score, expected, clubs] : cases) {
        club.Descriptor.LeagueIndex = league;
        club.LeagueEvents["c"] = {.GroupSize = 10, .Rank = 1, .Score = 1, .LeagueIndex = league}; // outdated
        SetStanding(rank, score, clubs);
        cup->RewardsGranted = false;
        Do(New<EndLeagueEventCmd>(cup));
        EXPECT_EQ(club.Descriptor.LeagueIndex, expected) << league << ' ' << rank;
    }
}

TEST_F(LeaguesTest, PendingMembersDontTakePart) {
    club.AddMember({.MemberId = 42, .Rank = Guild::MemberRank::Pending});
    EnterCup(1, 100'000, 10);
    EXPECT_FALSE(club.GetLeagueEventData("c"));
    club.LeagueEvents["c"] = {.BucketId = "bucket 5", .Score = 100'000};
    WinChips(100);
    EXPECT_TRUE(updates.empty());
    EXPECT_FALSE(Do(New<ClaimLeagueEventScoreThresholdRewardCmd>(cup)));
    WaitHours(42);
    Do(New<EndLeagueEventCmd>(cup));
    EXPECT_EQ(moves, "");
    EXPECT_TRUE(sim->Mailbox().Messages().empty());
}

TEST_F(LeaguesTest, PlayersWhoJoinAClubAfterwardsGetNoPrizes) {
    EnterCup(9, 5000, 10);
    WaitHours(28 * 24);
    club.Leave();
    club.Descriptor = {.GroupId = "13", .ChatChannel = "chat"};
    club.AddMember({.MemberId = 42});
    EnterCup(1, 100'000, 10);
    Do(New<EndLeagueEventCmd>(cup));
    EXPECT_EQ(moves, "");
    EXPECT_TRUE(sim->Mailbox().Messages().empty());
    EXPECT_TRUE(sim->Leagues()->Seasons().IsEmpty());
}

TEST_F(LeaguesTest, LeavingAClubPaysTheScoreRewardsOnce) {
    const auto diamonds = [&] { return sim->Resources()->At(IDs::Resources::Diamonds)->Current(); };
    const int32_t before = diamonds();
    for (const char* group : {"12", "13"}) { // the cup pays only once, not once per club
        club.Descriptor = {.GroupId = group, .ChatChannel = "chat"};
        club.AddMember({.MemberId = 42});
        EnterCup(1, 12'000, 10);
        EXPECT_TRUE(Do(New<LeaveGuildCmd>()));
        EXPECT_EQ(diamonds(), before + 3);
    }
}

TEST_F(LeaguesTest, AClubThatHasEndedPaysTheScoreRewards) { // all its members were away for a month
    EnterCup(1, 12'000, 10);
    const Ref<Resource> diamonds = sim->Resources()->At(IDs::Resources::Diamonds);
    const int32_t before = diamonds->Current();
    SetDocument(MetaSharedKeys::Guild, JsonObject());
    for (int32_t times = 0; times < 2; ++times) EXPECT_TRUE(Do(New<FetchGuildCmd>()));
    EXPECT_FALSE(club.IsGroupIdSet());
    EXPECT_EQ(diamonds->Current(), before + 3);
}

TEST_F(LeaguesTest, GroupSizesAreLimitedByTheEvent) {
    SetStanding(2, 5000, 8);
    EXPECT_TRUE(Do(New<FetchLeagueEventScoreboardEntryCmd>(cup)));
    EXPECT_EQ(club.LeagueEvents.At("c").GroupSize, 8) << "players who join the club during the cup know the size, too";
    EnterCup(4, 5000, 10);
    EXPECT_FALSE(Do(New<UpdateLeagueEventGroupSizeCmd>(cup, 11)));
    EXPECT_EQ(club.LeagueEvents.At("c").GroupSize, 10);
}

TEST_F(LeaguesTest, PrizesArePaidOnceAndOnlyByMail) {
    EnterCup(1, 5000, 10);
    WaitHours(42);
    Do(New<EndLeagueEventCmd>(cup));
    const auto report = sim->Mailbox().Messages().at(0)->Content().Cast<LeagueEventMessageContent>()->Report();
    LeagueEventEndReport better = report;
    better.Rank = 0;
    EXPECT_FALSE(Do(New<GrantLeagueEventRewardsCmd>(better)));
    const int32_t chips = sim->Resources()->Chips()->Current();
    EXPECT_TRUE(Do(New<GrantLeagueEventRewardsCmd>(report)));
    EXPECT_FALSE(Do(New<GrantLeagueEventRewardsCmd>(report)));
    EXPECT_EQ(sim->Resources()->Chips()->Current(), chips + 10'000);
}

TEST_F(LeaguesTest, ScoreRewardsArePaidStepByStep) {
    EnterCup(1, 9'999, 10);
    EXPECT_FALSE(Do(New<ClaimLeagueEventScoreThresholdRewardCmd>(cup)));
    club.LeagueEvents["c"].Score = 100'000;
    EXPECT_EQ(cup->GetNextThresholdRewardProgress().Max, 10'000);
    const Ref<Resource> diamonds = sim->Resources()->At(IDs::Resources::Diamonds);
    const int32_t before = diamonds->Current();
    EXPECT_TRUE(Do(New<ClaimLeagueEventScoreThresholdRewardCmd>(cup)));
    EXPECT_EQ(diamonds->Current(), before + 3);
    SetStanding(1, 100'000);
    WaitHours(42);
    Do(New<EndLeagueEventCmd>(cup));
    EXPECT_FALSE(Do(New<ClaimLeagueEventScoreThresholdRewardCmd>(cup)));
    const auto mail = sim->Mailbox().Messages().at(0)->Content().Cast<LeagueEventMessageContent>();
    Do(New<GrantLeagueEventRewardsCmd>(mail->Report()));
    EXPECT_EQ(diamonds->Current(), before + 18) << "the letter must pay the unclaimed rewards";
}

TEST_F(LeaguesTest, SeasonsEndOnceTheServerHasTheResult) {
    const Ref<LeagueEventSeason> season = sim->Leagues()->Seasons().At("spring");
    EXPECT_FALSE(Do(New<EndLeagueEventSeasonCmd>(season)));
    WaitHours(28 * 24);
    EXPECT_FALSE(season->IsActive);
    Do(New<EndLeagueEventSeasonCmd>(season)); // the club has no scoreboard entry yet
    EXPECT_TRUE(season->Sim());
    SetDocument(MetaSharedKeys::GroupScoreboardEntry, JsonObject{{"id", "12"}, {"rank", 2}, {"score", 7}});
    Do(New<EndLeagueEventSeasonCmd>(season));
    EXPECT_FALSE(season->Sim() || club.GetLeagueSeasonData("spring"));
    EXPECT_EQ(sim->Mailbox().Messages().at(0)->Content()->Text("title"), "Place 2 of the season");
    const auto mail = sim->Mailbox().Messages().at(0)->Content().Cast<LeagueEventSeasonMessageContent>();
    const auto claim = New<GrantLeagueEventSeasonRewardsCmd>(mail->Report());
    EXPECT_TRUE(Do(claim));
    EXPECT_FALSE(Do(claim));
}

TEST_F(LeaguesTest, SeasonsWithoutAResultAreRemovedAfterAWeek) {
    const Ref<LeagueEventSeason> season = sim->Leagues()->Seasons().At("spring");
    WaitHours((28 + 7) * 24 - 1);
    Do(New<EndLeagueEventSeasonCmd>(season));
    EXPECT_TRUE(season->Sim());
    WaitHours(1);
    Do(New<EndLeagueEventSeasonCmd>(season));
    EXPECT_FALSE(season->Sim());
    EXPECT_TRUE(sim->Mailbox().Messages().empty());
}

} // namespace
} // namespace Brackwen::Sim::MetaTest
