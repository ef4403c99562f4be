// Tests the clubs' league, in which two clubs compete for the cup.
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

    static std::vector<Ref<ISimCommand>> CmdsToFoundClub(const char* name) {
        return {New<ReserveGuildNameCmd>(name), New<InitializeGuildCmd>(Guild::GuildDescriptor()),
                New<FetchGuildCmd>(true)};
    }
    static Ref<Sim::Meta::LeagueEvent> CupOf(const MetaSimulation& player) {
        return player.Leagues()->Events().begin()->second;
    }
    static Ref<DEBUG_AddLeagueEventScoreCmd> ScoreCmd(const MetaSimulation& player, int32_t points) {
        auto win = New<DEBUG_AddLeagueEventScoreCmd>(CupOf(player));
        win->Amount = points;
        return win;
    }
    // Founds a club for Ann and another for Ben, and scores points for both.
    void Compete() {
        ChooseName();
        for (const auto& command : CmdsToFoundClub("Axis")) Do(command);
        ben.emplace(services, clock, "Ben", [this] { Frame(); });
        for (const auto& command : CmdsToFoundClub("Axes")) ben->Do(command);
        ben->Ask([](HeadlessClient& other) {
            const bool isIn =
                other.Do(New<RequestLeagueEventBucketCmd>(CupOf(*other.sim))) && other.Do(ScoreCmd(*other.sim, 4000));
            other.Await(other.game.Batch->FlushPendingBatchAsync());
            return isIn;
        });
        OpenChat();
        WaitUntil([&] { return Pages()->IsLeagueEventAvailable->Value(); });
        Do(ScoreCmd(*Sim(), 12000));
        Get<CommandBatch>()->FlushPendingBatch();
        WaitUntil([&] {
            Trigger("guild_sync_league_events");
            Play(0.2);
            return Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId())->Score == 12000;
        });
    }
    void FinishSync() {
        const Task<> sync = Pages()->SyncLeagueEvents();
        WaitUntil([&] { return sync.HasEnded(); });
    }
    void Wait(TimeSpan time) {
        for (ManualClock* each : {&game->Clock, &clock}) each->Advance(time + TimeSpan::FromMinutes(1));
    }
    // Ends the cup, and waits for the letter with its result.
    void EndCup() {
        FinishSync(); // before the clocks advance, because the server rejects outdated commands
        Wait(CupOf(*Sim())->TimeRemaining());
        WaitUntil([&] { return CupOf(*Sim())->RewardsGranted; });
        Get<CommandBatch>()->FlushPendingBatch(); // stores the letter on the server
        Trigger("show_mailbox");                  // without a tap, because popups cover the button
        WaitUntil([&] { return !Mailbox()._isLoadingMail->Value() && Letter(); });
    }
    Ref<Sim::Mail::Message> Letter() {
        for (const auto& letter : Sim()->Mailbox().Messages())
            if (letter->Content().As<Sim::Mail::LeagueEventMessageContent>()) return letter;
        return nullptr;
    }
    MailboxDataModel& Mailbox() { return *Get<IDataProvidingService>()->GetDataProvider<MailDataProvider>()->Mailbox; }
    void TriggerOnLetter(const char* action = "league_event_show_results") {
        for (const Ref<ModelBase>& row : *Mailbox()._messages)
            if (row.Cast<MailMessageModel>()->Message == Letter()) return Trigger(action, ActionParams{row});
        FAIL() << "the mailbox must contain the letter";
    }
};

} // namespace

TEST_F(LeagueTest, TheLetterPaysOnceAndShowsTheResults) {
    Compete();
    EndCup();
    const int32_t before = Chips();
    TriggerOnLetter("Collect"); // the button in the list of letters
    TriggerOnLetter();
    const std::string report = "UI/LocalPopupLayer3/LeagueEventEndReportDialog/Card/";
    WaitUntil([&] { return Sees(report + "Places") && !Letter(); });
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
    EXPECT_TRUE(hasCup()) << "the cup's result must be available until the next cup";
    Trigger("guild_show_league_event_page");
    const auto canCollect = [&] { return Pages()->LeagueEventModel->ScoreThresholdRewardReadyToCollect->Value(); };
    EXPECT_FALSE(canCollect()) << "a reward that the letter has paid mustn't be paid again";
    const auto cup = CupOf(*Sim());
    Wait(cup->CooldownTimeRemaining());
    WaitUntil([&] { return !Pages()->LeagueEventModel->Shows(cup); }); // until the page shows the next cup
    Play(1);
    EXPECT_FALSE(canCollect());
}

TEST_F(LeagueTest, TheReportShowsTheClubForWhichThePlayerWonPoints) {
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
    moveTo(axis); // leaves her club and joins it again
    WaitUntil([&] {
        Trigger("guild_sync_league_events");
        Play(0.2);
        const auto* standing = Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId());
        return standing && standing->Score == 12000;
    });
    Do(ScoreCmd(*Sim(), 50));
    Do(New<FetchGuildCmd>()); // also sends the points to the server
    const auto& league = Pages()->LeagueEventModel;
    Trigger("guild_show_league_event_page");
    WaitUntil([&] { return league->LeagueScoreboardEntries->Count() == 2 && !league->IsLoading->Value(); });
    league->TryDefaultActionHandling("show_tab", {New<IntModel>(1)});
    WaitUntil([&] { return league->MyClubScoreboardEntries->Count() > 0 && !league->IsLoading->Value(); });
    EXPECT_EQ(league->MyClubScoreboardEntries->At<ScoreboardEntryModel>(0)->Score->Value(), 12050);

    EndCup();
    moveTo(axes);
    const auto lobby = Get<IDataProvidingService>()->GetDataProvider<PopupManagerDataProvider>()->Lobby();
    lobby->IsInRound = [] { return true; };
    std::atomic<bool> hasAnswered = false;
    services.OnAnswered = [&](const std::string& path, const std::string&) {
        hasAnswered = hasAnswered || path == "/game/scoreboard"; // the last request that the report needs
    };
    TriggerOnLetter();
    const auto isReportOpen = [&] { return Sees("UI/LocalPopupLayer3/LeagueEventEndReportDialog/Card/Places"); };
    WaitUntil([&] { return hasAnswered.load(); });
    services.OnAnswered = nullptr;
    Play(1);
    EXPECT_FALSE(isReportOpen()) << "the report mustn't cover the cards of her round";
    lobby->IsInRound = [] { return false; };
    WaitUntil(isReportOpen);
    const auto shown = Get<IDataProvidingService>()->GetDataProvider<LeagueEventEndReportDataProvider>()->EndReport;
    EXPECT_EQ(shown->MyClubLeaderboardEntry->Name->Value(), "Axis");
    for (const int32_t place : {0, 1})
        EXPECT_EQ(shown->LeaderboardEntries->At<LeaderboardGuildModel>(place)->IsMyGuild->Value(), place == 0);
    EXPECT_TRUE(shown->MyClubContributorEntries->At<LeaderboardContributorModel>(0)->IsPlayer->Value());

    const auto chips = [this] { return game->Get<Label>("UI/HUDLayer/MetaHUD/Top/Chips/Amount")._text; };
    EXPECT_NE(chips(), Format("{0:N0}", Chips()));
    game->Run("back"); // closes the report before it shows the prizes
    Play(0.5);
    EXPECT_EQ(chips(), Format("{0:N0}", Chips()));
}

TEST_F(LeagueTest, MembersWithoutANameGetTheirPrizes) {
    for (const auto& command : CmdsToFoundClub("Axis")) Do(command);
    const Task<bool> visit = Pages()->Sync();
    WaitUntil([&] { return visit.HasEnded(); });
    EXPECT_TRUE(visit.Result()) << "visits of members without a name must keep the club alive";
    const auto standing = [this] { return Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId()); };
    const auto sync = [this] {
        Trigger("guild_sync_league_events");
        Play(0.2);
    };
    WaitUntil([&] {
        sync();
        return standing() && !standing()->BucketId.empty();
    });
    Do(ScoreCmd(*Sim(), 12000));
    Get<CommandBatch>()->FlushPendingBatch();
    WaitUntil([&] {
        sync();
        return standing()->Score == 12000;
    });
    FinishSync();
    Wait(CupOf(*Sim())->PostCooldownTime().ToDateTime() - Sim()->Now().ToDateTime());
    game->Played.Client().RestartApp();
    WaitUntil([&] { return !IsInLobby(); });
    WaitUntil([&] { return IsInLobby() && Sim(); });
    WaitUntil([&] { return static_cast<bool>(Letter()); });
}

TEST_F(LeagueTest, PrizesAreShownEvenIfTheScoreboardIsDown) {
    Compete();
    FinishSync();
    std::atomic<bool> hasCounted = false;
    services.OnAnswered = [&](const std::string& path, const std::string&) {
        if (path == "/game/scoreboard/group") hasCounted = true;
    };
    FinishSync();
    EXPECT_FALSE(hasCounted) << "the club's entry includes the group's size";
    services.OnAnswered = nullptr;
    EndCup();
    const int32_t before = Chips();
    services.FailingPath = std::string("/game/scoreboard/group");
    TriggerOnLetter();
    WaitUntil([&] { return Sees("UI/LocalPopupLayer3/SimpleRewardsDialog"); });
    EXPECT_EQ(Chips(), before + 10000);

    FinishSync();
    EXPECT_EQ(Sim()->Guild()->GetLeagueEventData(CupOf(*Sim())->EventId())->GroupSize, 2)
        << "the last known size must be kept";
}

TEST_F(LeagueTest, TheLeaguePagesShowScoresAndPrizes) {
    const std::string pages = cPages, chat = cChat;
    Compete();
    Tap(chat + "Club/Menu");
    Tap(pages + "Menu/Card/League");
    for (int32_t times = 0; times < 2; ++times) Trigger("guild_show_league_event_page"); // without waiting in between
    const auto& league = *Pages()->LeagueEventModel;
    WaitUntil([&] { return league.LeagueScoreboardEntries->Count() == 2 && !league.IsLoading->Value(); });
    Play(1);
    EXPECT_TRUE(Shows("league"));
    EXPECT_EQ(league.PromotedScoreboardEntries->Count(), 1);
    EXPECT_EQ(league.DemotedScoreboardEntries->Count(), 0) << "if there are only two clubs, none may be demoted";
    game->Find(pages + "League/Card/Tabs").Children().back()->Name = "Members";
    Tap(pages + "League/Card/Tabs/Members");
    WaitUntil([&] { return league.MyClubScoreboardEntries->Count() == 1 && !league.IsLoading->Value(); });
    EXPECT_EQ(league.MyClubScoreboardEntries->At<ScoreboardEntryModel>(0)->Score->Value(), 12000);
    Play(0.5);
    EXPECT_TRUE(Shows("league-members"));
    Tap(pages + "League/Card/Prize/Collect");
    WaitUntil([&] { return Sees("UI/LocalPopupLayer6/SimpleRewardsDialog"); });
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
    WaitUntil([&] {
        return !Get<IDataProvidingService>()
                    ->GetDataProvider<LeagueEventSeasonProgressDataProvider>()
                    ->SeasonScoreboardIsLoading->Value();
    });
    Play(0.5);
    EXPECT_TRUE(Shows("league-season"));
    Trigger("close_league_event_season_progress");

    Do(ScoreCmd(*Sim(), 300)); // as if a clubmate won points while the page is open
    Do(New<FetchGuildCmd>());  // also sends the points to the server
    Trigger("guild_show_league_event_page");
    WaitUntil([&] { return league.LeagueScoreboardEntries->Count() == 2 && !league.IsLoading->Value(); });
    EXPECT_EQ(league.LeagueScoreboardEntries->At<GuildScoreboardEntryModel>(0)->Score->Value(), 12300);
    WaitUntil([&] { return league.ScoreThresholdRewardProgress->Current->AsInt() == 12300; });
    Do(ScoreCmd(*Sim(), 200));
    Trigger("guild_league_event_contribute"); // fetches the standings again
    WaitUntil([&] {
        return league.LeagueScoreboardEntries->Count() == 2 &&
               league.LeagueScoreboardEntries->At<GuildScoreboardEntryModel>(0)->Score->Value() == 12500;
    });
    EXPECT_EQ(league.ScoreThresholdRewardProgress->Current->AsInt(), 12500);

    Tap(pages + "League/Card/Close");
    Tap("UI/NavHUDLayer/NavigationHUD/Foot/City/Button");
    Trigger("meta_game_force_reload_hud_events");
    const std::string cards = "UI/NavHUDLayer/NavigationHUD/Carousel/Pages";
    WaitUntil([&] { return Sees(cards + "/Row/LeagueCard"); });
    const auto& row = game->Find(cards + "/Row").Children();
    const auto place = std::ranges::find(row, "LeagueCard", [](const auto& card) { return card->Name; });
    game->Find(cards).Get<Engine::ScrollView>()->GoToPage(static_cast<int32_t>(place - row.begin()), true);
    Play(1);
    EXPECT_TRUE(Shows("league-card"));
    ben->Do(New<LeaveGuildCmd>()); // dissolves his club, because he was its only member
    Tap(cards + "/Row/LeagueCard/Frame");
    WaitUntil([&] { return Sees(pages + "League/Card"); });
    WaitUntil([&] { return league.LeagueScoreboardEntries->Count() == 1 && !league.IsLoading->Value(); });
    EXPECT_EQ(league.PromotedScoreboardEntries->Count(), 1);
    Sim()->Guild()->LeagueEvents.At(CupOf(*Sim())->EventId()).LeagueIndex = 2; // the Gold League
    Trigger("guild_show_league_event_page");
    WaitUntil([&] { return league.LeagueScoreboardEntries->Count() == 1 && !league.IsLoading->Value(); });
    EXPECT_EQ(league.PromotedScoreboardEntries->Count(), 0) << "no club may rise from the highest league";
}

} // namespace Brackwen::Client
