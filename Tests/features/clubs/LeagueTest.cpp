// The clubs' league: two clubs play for the weekend cup, and the better one gets its prizes.
#include "engine/ui/ScrollView.h"
#include "features/clubs/ClubsStage.h"
#include "features/leagues/LeagueDialogs.h"
#include "features/leagues/LeagueEndReports.h"
#include "features/mail/MailDataProvider.h"
#include "features/popups/PopupManagerDataProvider.h"
#include "game/leagues/LeagueCommands.h"
#include "game/mail/Mailbox.h"

namespace Brackwen::Client {
namespace {

struct LeagueTest : ClubsStage {
    std::optional<OnlinePlayer> ben;

    static std::vector<Ref<ISimCommand>> FoundClub(const char* name) {
        return {New<ReserveGuildNameCmd>(name), New<InitializeGuildCmd>(Guild::GuildDescriptor()),
                New<FetchGuildCmd>(true)};
    }
    static Ref<Sim::Meta::LeagueEvent> CupOf(const MetaSimulation& player) {
        return player.Leagues()->Events().begin()->second;
    }
    static Ref<DEBUG_AddLeagueEventScoreCmd> Win(const MetaSimulation& player, int32_t points) {
        auto win = New<DEBUG_AddLeagueEventScoreCmd>(CupOf(player));
        win->Amount = points;
        return win;
    }
    // Founds a club for Ann and one for Ben, and wins points for both.
    void Compete() {
        TakeName();
        for (const auto& command : FoundClub("Axis")) Do(command);
        ben.emplace(services, clock, "Ben", [this] { Frame(); });
        for (const auto& command : FoundClub("Axes")) ben->Do(command);
        ben->Ask([](HeadlessClient& other) {
            const bool isIn =
                other.Do(New<RequestLeagueEventBucketCmd>(CupOf(*other.sim))) && other.Do(Win(*other.sim, 4000));
            other.Await(other.game.Batch->FlushPendingBatchAsync());
            return isIn;
        });
        OpenChat();
        Reach([&] { return Pages()->IsLeagueEventAvailable->Value(); });
        Do(Win(*Sim(), 12000));
        Get<CommandBatch>()->FlushPendingBatch();
        Reach([&] {
            Trigger("guild_sync_league_events");
            Play(0.2);
            return Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId())->Score == 12000;
        });
    }
    void FinishSync() {
        const Task<> sync = Pages()->SyncLeagueEvents();
        Reach([&] { return sync.HasEnded(); });
    }
    void Wait(TimeSpan time) {
        for (ManualClock* each : {&game->Clock, &clock}) each->Advance(time + TimeSpan::FromMinutes(1));
    }
    // The cup ends, and each member gets a letter.
    void EndCup() {
        FinishSync(); // the server refuses a command that has been on its way for days
        Wait(CupOf(*Sim())->TimeRemaining());
        Reach([&] { return CupOf(*Sim())->RewardsGranted; });
        Get<CommandBatch>()->FlushPendingBatch(); // the server has the letters
        Trigger("show_mailbox");                  // not from the street, where news of the new day waits for her
        Reach([&] { return !Mailbox()._isLoadingMail->Value() && Letter(); });
    }
    Ref<Sim::Mail::Message> Letter() {
        for (const auto& letter : Sim()->Mailbox().Messages())
            if (letter->Content().As<Sim::Mail::LeagueEventMessageContent>()) return letter;
        return nullptr;
    }
    MailboxDataModel& Mailbox() { return *Get<IDataProvidingService>()->GetDataProvider<MailDataProvider>()->Mailbox; }
    void AskForPrizes(const char* action = "league_event_show_results") {
        for (const Ref<ModelBase>& row : *Mailbox()._messages)
            if (row.Cast<MailMessageModel>()->Message == Letter()) return Trigger(action, ActionParams{row});
        FAIL() << "no such letter";
    }
};

} // namespace

TEST_F(LeagueTest, TheLetterPaysOnceAndTellsThePlaces) {
    Compete();
    EndCup();
    const int32_t before = Chips();
    AskForPrizes("Collect"); // with the button in the list of letters
    AskForPrizes();
    const std::string report = "UI/LocalPopupLayer3/LeagueEventEndReportDialog/Card/";
    Reach([&] { return Sees(report + "Places") && !Letter(); });
    Play(1);
    EXPECT_EQ(Chips(), before + 10000);
    const auto shown = Get<IDataProvidingService>()->GetDataProvider<LeagueEventEndReportDataProvider>()->EndReport;
    ASSERT_EQ(shown->LeaderboardEntries->Count(), 3);
    EXPECT_FALSE(shown->LeaderboardEntries->At<LeaderboardGuildModel>(2)->IsShowing->Value());
    EXPECT_TRUE(Shows("league-report"));
    Tap(report + "Places/On");
    Play(2);
    EXPECT_TRUE(Shows("league-rewards"));
    Tap(report + "Prizes/On");
    EXPECT_TRUE(shown->WasPromoted->Value());
    EXPECT_TRUE(Shows("league-promoted"));
    Tap(report + "League/Okay");
    EXPECT_FALSE(Sees(report + "League"));

    const auto hasCup = [&] { return Pages()->IsLeagueEventAvailable->Value(); };
    EXPECT_TRUE(hasCup()) << "its places are still to be seen";
    Trigger("guild_show_league_event_page");
    const auto canCollect = [&] { return Pages()->LeagueEventModel->ScoreThresholdRewardReadyToCollect->Value(); };
    EXPECT_FALSE(canCollect()) << "the letter has brought it";
    const std::string cup = CupOf(*Sim())->EventId();
    Wait(CupOf(*Sim())->CooldownTimeRemaining());
    Reach([&] { return hasCup() && CupOf(*Sim())->EventId() != cup; }); // until the page shows the next cup
    Play(1);
    EXPECT_FALSE(canCollect());
}

TEST_F(LeagueTest, APlayerWhoChangesClubsIsToldOfTheOneThatTheyPlayedFor) {
    Compete();
    const auto join = [](const std::string& club) {
        auto join = New<JoinGuildRequestCmd>();
        join->GroupId = club;
        return join;
    };
    const auto moveTo = [&](const std::string& club) {
        for (const Ref<ISimCommand>& command :
             std::vector<Ref<ISimCommand>>{New<LeaveGuildCmd>(), join(club), New<FetchGuildCmd>()})
            Do(command);
    };
    const std::string axis = Sim()->Guild()->Descriptor.GroupId,
                      axes = services.Backend().ClubOf(ben->ID())["id"].As<std::string>();
    OnlinePlayer cat(services, clock, "Cat", [this] { Frame(); });
    cat.Do(join(axis));
    moveTo(axis); // she leaves her club, and comes back
    Reach([&] {
        Trigger("guild_sync_league_events");
        Play(0.2);
        const auto* standing = Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId());
        return standing && standing->Score == 12000;
    });
    Do(Win(*Sim(), 50));
    Do(New<FetchGuildCmd>()); // by now, the server has the points
    const auto& league = Pages()->LeagueEventModel;
    Trigger("guild_show_league_event_page");
    Reach([&] { return league->LeagueScoreboardEntries->Count() == 2 && !league->IsLoading->Value(); });
    league->TryDefaultActionHandling("show_tab", {New<IntModel>(1)});
    Reach([&] { return league->MyClubScoreboardEntries->Count() > 0 && !league->IsLoading->Value(); });
    EXPECT_EQ(league->MyClubScoreboardEntries->At<ScoreboardEntryModel>(0)->Score->Value(), 12050);

    EndCup();
    moveTo(axes);
    const auto lobby = Get<IDataProvidingService>()->GetDataProvider<PopupManagerDataProvider>()->Lobby();
    lobby->IsInRound = [] { return true; };
    std::atomic<bool> hasAnswered = false;
    services.Heard = [&](const std::string& path, const std::string&) {
        hasAnswered = hasAnswered || path == "/game/scoreboard"; // the last request that the report needs
    };
    AskForPrizes();
    const auto isReported = [&] { return Sees("UI/LocalPopupLayer3/LeagueEventEndReportDialog/Card/Places"); };
    Reach([&] { return hasAnswered.load(); });
    services.Heard = nullptr;
    Play(1);
    EXPECT_FALSE(isReported()) << "the report would cover the cards of her round";
    lobby->IsInRound = [] { return false; };
    Reach(isReported);
    const auto shown = Get<IDataProvidingService>()->GetDataProvider<LeagueEventEndReportDataProvider>()->EndReport;
    EXPECT_EQ(shown->MyClubLeaderboardEntry->Name->Value(), "Axis");
    for (const int32_t place : {0, 1})
        EXPECT_EQ(shown->LeaderboardEntries->At<LeaderboardGuildModel>(place)->IsMyGuild->Value(), place == 0);
    EXPECT_TRUE(shown->MyClubContributorEntries->At<LeaderboardContributorModel>(0)->IsPlayer->Value());

    const auto chips = [this] { return game->Get<Label>("UI/HUDLayer/MetaHUD/Top/Chips/Amount")._text; };
    EXPECT_NE(chips(), Format("{0:N0}", Chips()));
    game->Run("back"); // before the page with the prizes
    Play(0.5);
    EXPECT_EQ(chips(), Format("{0:N0}", Chips()));
}

TEST_F(LeagueTest, MembersWithoutANameGetTheirPrizes) {
    for (const auto& command : FoundClub("Axis")) Do(command);
    const Task<bool> visit = Pages()->Sync();
    Reach([&] { return visit.HasEnded(); });
    EXPECT_TRUE(visit.Result()) << "their visits keep the club alive";
    const auto standing = [this] { return Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId()); };
    const auto sync = [this] {
        Trigger("guild_sync_league_events");
        Play(0.2);
    };
    Reach([&] {
        sync();
        return standing() && !standing()->BucketId.empty();
    });
    Do(Win(*Sim(), 12000));
    Get<CommandBatch>()->FlushPendingBatch();
    Reach([&] {
        sync();
        return standing()->Score == 12000;
    });
    FinishSync();
    Wait(CupOf(*Sim())->PostCooldownTime().ToDateTime() - Sim()->Now().ToDateTime());
    game->Played.Client().RestartApp();
    Reach([&] { return !IsInLobby(); });
    Reach([&] { return IsInLobby() && Sim(); });
    Reach([&] { return static_cast<bool>(Letter()); });
}

TEST_F(LeagueTest, ThePrizesAreSeenWithoutTheScoreboard) {
    Compete();
    EndCup();
    const int32_t before = Chips();
    services.Down = std::string("/game/scoreboard/group");
    AskForPrizes();
    Reach([&] { return Sees("UI/LocalPopupLayer3/SimpleRewardsDialog"); });
    EXPECT_EQ(Chips(), before + 10000);

    FinishSync();
    EXPECT_EQ(Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId())->GroupSize, 2) << "it stays as it was";
}

TEST_F(LeagueTest, TheBetterOfTwoClubsWinsTheCup) {
    const std::string pages = cPages, chat = cChat;
    Compete();
    Tap(chat + "Club/Menu");
    Tap(pages + "Menu/Card/League");
    for (int32_t times = 0; times < 2; ++times) Trigger("guild_show_league_event_page"); // before the answer has come
    const auto& league = *Pages()->LeagueEventModel;
    Reach([&] { return league.LeagueScoreboardEntries->Count() == 2 && !league.IsLoading->Value(); });
    Play(1);
    EXPECT_TRUE(Shows("league"));
    EXPECT_EQ(league.PromotedScoreboardEntries->Count(), 1);
    EXPECT_EQ(league.DemotedScoreboardEntries->Count(), 0) << "with only two clubs, none is demoted";
    game->Find(pages + "League/Card/Tabs").Children().back()->Name = "Members";
    Tap(pages + "League/Card/Tabs/Members");
    Reach([&] { return league.MyClubScoreboardEntries->Count() == 1 && !league.IsLoading->Value(); });
    EXPECT_EQ(league.MyClubScoreboardEntries->At<ScoreboardEntryModel>(0)->Score->Value(), 12000);
    Play(0.5);
    EXPECT_TRUE(Shows("league-members"));
    Tap(pages + "League/Card/Prize/Collect");
    Reach([&] { return Sees("UI/LocalPopupLayer6/SimpleRewardsDialog"); });
    EXPECT_EQ(league.ScoreThresholdName->Value(), "100,000 chips");
    Get<UIManager>()->StackPanelManager->DeactivateAllPanels();
    Play(1);
    Tap(pages + "League/Card/Foot/Prizes");
    EXPECT_TRUE(Shows("league-prizes"));
    Trigger("close_league_event_payouts");
    Tap(pages + "League/Card/Foot/Info");
    EXPECT_TRUE(Shows("league-info"));
    Trigger("close_league_event_info");
    Tap(pages + "League/Card/Foot/Season");
    Reach([&] {
        return !Get<IDataProvidingService>()
                    ->GetDataProvider<LeagueEventSeasonProgressDataProvider>()
                    ->SeasonScoreboardIsLoading->Value();
    });
    Play(0.5);
    EXPECT_TRUE(Shows("league-season"));
    Trigger("close_league_event_season_progress");

    Do(Win(*Sim(), 500));     // or a clubmate does, while she is here
    Do(New<FetchGuildCmd>()); // by now, the server has the points
    Trigger("guild_show_league_event_page");
    Reach([&] { return league.LeagueScoreboardEntries->Count() == 2 && !league.IsLoading->Value(); });
    EXPECT_EQ(league.LeagueScoreboardEntries->At<GuildScoreboardEntryModel>(0)->Score->Value(), 12500);

    Tap(pages + "League/Card/Close");
    Tap("UI/NavHUDLayer/NavigationHUD/Foot/City/Button");
    Trigger("meta_game_force_reload_hud_events");
    const std::string cards = "UI/NavHUDLayer/NavigationHUD/Carousel/Pages";
    Reach([&] { return Sees(cards + "/Row/LeagueCard"); });
    const auto& row = game->Find(cards + "/Row").Children();
    const auto place = std::ranges::find(row, "LeagueCard", [](const auto& card) { return card->Name; });
    game->Find(cards).Get<Engine::ScrollView>()->GoToPage(static_cast<int32_t>(place - row.begin()), true);
    Play(1);
    EXPECT_TRUE(Shows("league-card"));
    ben->Do(New<LeaveGuildCmd>()); // and his club ends
    Tap(cards + "/Row/LeagueCard/Frame");
    Reach([&] { return Sees(pages + "League/Card"); });
    Reach([&] { return league.LeagueScoreboardEntries->Count() == 1 && !league.IsLoading->Value(); });
}

} // namespace Brackwen::Client
