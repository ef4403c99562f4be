#include "features/leagues/LeagueEndReports.h"

#include "features/popups/PopupManagerDataProvider.h"
#include "features/prebingo/scoreboard/ScoreboardDataProvider.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/clubs/Guild.h"
#include "game/clubs/ProtoGuild.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "game/player/Player.h"
#include "screens/ui/GuiHelper.h"
#include "screens/ui/actions/ActionParams.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

namespace Resources = HardCodedProtoIDs::Resources;

QZ_SCREEN_DATA(LeaderboardGuildModel, NamedModelCollection, IsShowing, Place, PlaceText, IsMyGuild, Name, Score)
QZ_SCREEN_DATA(LeaderboardContributorModel, NamedModelCollection, Name, Score, Portrait, IsPlayer)
QZ_SCREEN_DATA(ReportDataModel, NamedModelCollection, LeagueEventName, LeagueEventSeasonName, LeaderboardEntries,
               MyClubLeaderboardEntry, MyClubContributorEntries, LeagueAtStart, LeagueAtEnd, WasPromoted, WasDemoted,
               Rewards, TotalChipsLoot, ShowLeaderboard, ShowRewards, ShowEndLeague)

void LeagueReportDataProvider::Describe(DescriptionOf<LeagueReportDataProvider>& type) {
    type.Base<MetaDataProvider>();
    type.Field("EndReport", &LeagueReportDataProvider::EndReport);
}
void LeagueEventEndReportDataProvider::Describe(DescriptionOf<LeagueEventEndReportDataProvider>& type) {
    type.Base<LeagueReportDataProvider>();
    type.Constructor<>();
}
void LeagueEventSeasonEndReportDataProvider::Describe(DescriptionOf<LeagueEventSeasonEndReportDataProvider>& type) {
    type.Base<LeagueReportDataProvider>();
    type.Constructor<>();
}

void LeagueEventEndReportDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto report = intent.As<LeagueEventEndReportIntent>())
        EndReport = New<ReportDataModel>(Services(), *report);
}
void LeagueEventSeasonEndReportDataProvider::Initialize(const Ref<IIntent>& intent) {
    if (const auto report = intent.As<LeagueEventSeasonEndReportIntent>())
        EndReport = New<ReportDataModel>(Services(), *report);
}

LeaderboardGuildModel::LeaderboardGuildModel(const GuildScoreboardEntry& entry, bool isMyGuild)
    : IsShowing(true), Place(entry.Rank), PlaceText(UI::GuiHelper::GetOrdinalNumberString(entry.Rank)),
      IsMyGuild(isMyGuild), Name(entry.GuildName), Score(entry.Score) {}

LeaderboardContributorModel::LeaderboardContributorModel(const ScoreboardEntry& entry, bool isPlayer,
                                                         IProtoResolver& content)
    : Name(ScoreboardEntryModel::NameOf(entry, content)), Score(entry.Score), IsPlayer(isPlayer) {
    Portrait->Set(PlayerPortraitModel::PictureOf(content, entry.PortraitKey),
                  PlayerPortraitModel::PictureOf(content, entry.BadgeKey),
                  PlayerPortraitModel::PictureOf(content, entry.FrameKey), false);
}

// The report.

ReportDataModel::ReportDataModel(const MetaServices& services, const LeagueStandings& standings,
                                 const std::vector<GeneratedLoot>& rewards, std::string actions)
    : MyClubLeaderboardEntry(New<LeaderboardGuildModel>(standings.MyGuildScoreboardEntry, true)),
      TotalChipsLoot(New<AwardItemModel>(services.Content<ProtoResource>(Resources::Chips), 0, services, true)),
      _services(services), _pageActions(std::move(actions)) {
    for (const GuildScoreboardEntry& club : standings.TopGuilds)
        LeaderboardEntries->Add(New<LeaderboardGuildModel>(club, club.Id == standings.MyGuildScoreboardEntry.Id));
    while (LeaderboardEntries->Items().size() < MIN_TOP_GUILDS_LENGTH)
        LeaderboardEntries->Add(New<LeaderboardGuildModel>());
    const int64_t player = services.Player->Player()->QzID();
    for (const ScoreboardEntry& member : standings.TopContributors)
        MyClubContributorEntries->Add(New<LeaderboardContributorModel>(
            member, member.Qzid == player || member.Id == std::to_string(player), *services.Resolver));
    for (const GeneratedLoot& loot : rewards) AggregateLoot(loot);
    for (const Ref<ModelBase>& reward : *Rewards) reward.Cast<AwardItemModel>()->UpdateDisplayQuantity(0);
}

static Ref<Sim::Proto::ProtoLeague> LeagueAt(const MetaServices& services, int32_t index) {
    return services.Content<Sim::Proto::ProtoGuild>(HardCodedProtoIDs::Guilds::Collection)->GetProtoLeague(index);
}

ReportDataModel::ReportDataModel(const MetaServices& services, const LeagueEventEndReportIntent& intent)
    : ReportDataModel(services, intent, intent.Rewards, "league_event_end_report_") {
    const LeagueEventEndReport& report = intent.Report;
    if (const auto event = report.Proto.Proto()) LeagueEventName->Set(TextOf(event->Name));
    LeagueAtStart->Set(LeagueAt(services, report.League));
    LeagueAtEnd->Set(LeagueAt(services, report.LeagueAtEnd));
    WasPromoted->Set(report.League < report.LeagueAtEnd);
    WasDemoted->Set(report.LeagueAtEnd < report.League);
}

ReportDataModel::ReportDataModel(const MetaServices& services, const LeagueEventSeasonEndReportIntent& intent)
    : ReportDataModel(services, intent, intent.Rewards, "league_event_season_end_report_") {
    if (const auto season = intent.Report.Proto.Proto()) LeagueEventSeasonName->Set(TextOf(season->Name));
    LeagueAtEnd->Set(LeagueAt(services, intent.Report.LeagueReached));
}

// Adds up the rewards by resource. The report only shows resources; players find other rewards in their inventory.
void ReportDataModel::AggregateLoot(const GeneratedLoot& loot) {
    const auto resource = loot.Type == LootType::Resource ? loot.ProtoAs<ProtoResource>() : nullptr;
    if (!resource) return;
    if (resource->ProtoID() == Resources::Chips) return TotalChipsLoot->Aggregate(loot.WholeAmount());
    for (const Ref<ModelBase>& each : *Rewards)
        if (const auto row = each.Cast<AwardItemModel>(); row->Proto == resource)
            return row->Aggregate(loot.WholeAmount());
    Rewards->Add(New<AwardItemModel>(resource, loot.WholeAmount(), _services, true));
}

void ReportDataModel::OnAdd() {
    NamedModelCollection::OnAdd();
    _actions.On(_services.Actions, _pageActions + "show_rewards", this, &ReportDataModel::OnShowRewards);
    _actions.On(_services.Actions, _pageActions + "show_end_league", this,
                [](ReportDataModel& self) { self.ShowPage(self.ShowEndLeague); });
}

// Updates the HUD, in case the player closes the report before the rewards are shown.
void ReportDataModel::OnRemove() {
    _actions.UnsubscribeAll();
    _services.Actions->TryTriggerAction("update_hud_resources_instant");
    NamedModelCollection::OnRemove();
}

void ReportDataModel::ShowPage(const Ref<BoolModel>& page) {
    for (const auto& each : {ShowLeaderboard, ShowRewards, ShowEndLeague}) each->Set(each == page);
}

void ReportDataModel::OnShowRewards() {
    ShowPage(ShowRewards);
    TotalChipsLoot->UpdateDisplayQuantity(RESOURCE_TWEEN_TIME);
    for (const char* counter : {"increment_HUD_chips", "increment_HUD_diamonds", "increment_HUD_xp"})
        _services.Actions->TryTriggerAction(counter, IncrementHUDParam{RESOURCE_TWEEN_TIME});
}

// Fetching the standings, and opening the dialog.

static constexpr int32_t TOP_GUILDS_SIZE = 3, TOP_CONTRIBUTORS_SIZE = 3;

// Returns the row of the club that the letter is about, or null if there is none. The letter doesn't contain the club's
// id, and the player may have joined another club since then, so the score must match as well.
static const GuildScoreboardEntry* FindOwnRow(const std::vector<GuildScoreboardEntry>& rows,
                                              const GuildScoreboardEntry& ownClub) {
    const auto find = [&](const auto member) -> const GuildScoreboardEntry* {
        const auto row = std::ranges::find_if(
            rows, [&](const auto& each) { return each.Score == ownClub.Score && each.*member == ownClub.*member; });
        return row == rows.end() ? nullptr : &*row;
    };
    const GuildScoreboardEntry* const row = find(&GuildScoreboardEntry::Id);
    return row || ownClub.Score == 0 ? row : find(&GuildScoreboardEntry::Rank); // clubs without scores may share a rank
}

// If the server has no standings, the result is empty for club members. For players who have left their club or play
// offline, it contains only the club's result from the letter.
static Task<std::optional<LeagueStandings>> FetchStandings(Ref<Container> services, GuildScoreboardEntry ownClub,
                                                           std::string scoreboard, std::string bucket, bool isInClub) {
    const auto client = services->Resolve<ScoreboardsClient>();
    LeagueStandings standings{.MyGuildScoreboardEntry = ownClub}; // kept if the server has no row for the club
    standings.TopGuilds = co_await client->GetLeagueEventScoreboard(
        {.ScoreboardName = scoreboard, .Count = TOP_GUILDS_SIZE, .AlwaysIncludeEntryId = ownClub.Id, .Bucket = bucket});
    if (standings.TopGuilds.empty()) {
        if (isInClub) co_return std::nullopt;
        standings.TopGuilds = {ownClub};
        co_return standings;
    }
    std::ranges::stable_sort(standings.TopGuilds, {}, &GuildScoreboardEntry::Rank);
    const GuildScoreboardEntry* const row = FindOwnRow(standings.TopGuilds, ownClub);
    standings.MyGuildScoreboardEntry.Id.clear(); // only a matching row proves that the letter is about this club
    if (row) standings.MyGuildScoreboardEntry = *row;
    standings.TopGuilds.resize(std::min<size_t>(standings.TopGuilds.size(), TOP_GUILDS_SIZE));
    const std::string club = standings.MyGuildScoreboardEntry.Id;
    if (club.empty()) co_return standings;
    standings.TopContributors = co_await client->GetIndividualScoreboard(
        {.ScoreboardName = scoreboard, .Count = TOP_CONTRIBUTORS_SIZE, .Bucket = club});
    std::ranges::stable_sort(standings.TopContributors, {}, &ScoreboardEntry::Rank);
    // The list is longer if the league page has just fetched it.
    standings.TopContributors.resize(std::min<size_t>(standings.TopContributors.size(), TOP_CONTRIBUTORS_SIZE));
    co_return standings;
}

template<class TReport>
static Task<> ShowReport(Ref<Container> services, TReport report, std::vector<GeneratedLoot> rewards,
                         std::string bucket, const char* dialog, const Type& provider) {
    const MetaServices game(*services);
    const Guild& club = *game.Player->Guild();
    const GuildScoreboardEntry ownClub{.Id = club.Descriptor.GroupId,
                                       .Rank = report.Rank,
                                       .Score = static_cast<int32_t>(report.Score),
                                       .GuildName = Translated("Your club")};
    const auto fetch = FetchStandings(services, ownClub, report.ScoreboardName, bucket, club.IsValid());
    co_await fetch.End();
    if (fetch.HasFailed())
        services->Resolve<ExceptionManager>()->HandleException(fetch.Failure(), ExceptionPresentation::Minor);
    co_await WaitForRoundEnd(services); // the player may have started a round in the meantime
    if (fetch.HasFailed() || !fetch.Result()) co_return ShowRewards(game, rewards, UILayerId::LocalPopupLayer3);
    const auto intent = New<LeagueReportIntent<TReport>>();
    static_cast<LeagueStandings&>(*intent) = *fetch.Result();
    intent->Report = report;
    intent->Rewards = rewards;
    game.Panels().ActivatePanel(dialog, UILayerId::LocalPopupLayer3, {{&provider, intent}});
}

Task<> ShowLeagueReport(Ref<Container> services, LeagueEventEndReport report, std::vector<GeneratedLoot> rewards) {
    return ShowReport(services, report, rewards, report.BucketID, "LeagueEvents/LeagueEventEndReportDialog",
                      TypeOf<LeagueEventEndReportDataProvider>());
}

Task<> ShowLeagueReport(Ref<Container> services, LeagueEventSeasonEndReport report,
                        std::vector<GeneratedLoot> rewards) {
    return ShowReport(services, report, rewards, "", "LeagueEvents/LeagueEventSeasonEndReportDialog",
                      TypeOf<LeagueEventSeasonEndReportDataProvider>());
}

} // namespace Brackwen::Client
