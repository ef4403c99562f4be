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

// ---- the report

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

// The report only shows resources. Everything else is in the player's inventory.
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

// If the player closes the report before it shows the rewards, the HUD still has to count them.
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

// ---- fetching the standings, and opening the dialog

static constexpr int32_t TOP_GUILDS_SIZE = 3, TOP_CONTRIBUTORS_SIZE = 3;

// Returns the row of the club that the letter is about, or null. The letter doesn't contain that club's id. The player
// may be in another club by now, so the score has to match, too.
static const GuildScoreboardEntry* FindOwnRow(const std::vector<GuildScoreboardEntry>& rows,
                                              const GuildScoreboardEntry& own) {
    const auto find = [&](const auto member) -> const GuildScoreboardEntry* {
        const auto row = std::ranges::find_if(
            rows, [&](const auto& each) { return each.Score == own.Score && each.*member == own.*member; });
        return row == rows.end() ? nullptr : &*row;
    };
    const GuildScoreboardEntry* const row = find(&GuildScoreboardEntry::Id);
    return row || own.Score == 0 ? row : find(&GuildScoreboardEntry::Rank); // clubs without points may share a rank
}

// If the server has no standings, returns nothing. But players who aren't in a club any more, or play offline, then get
// their club's result, as the letter states it.
static Task<std::optional<LeagueStandings>> AskStandings(Ref<Container> services, GuildScoreboardEntry own,
                                                         std::string scoreboard, std::string bucket, bool isInClub) {
    const auto client = services->Resolve<ScoreboardsClient>();
    LeagueStandings standings{.MyGuildScoreboardEntry = own}; // stays if the server's table has no row for the club
    standings.TopGuilds = co_await client->GetLeagueEventScoreboard(
        {.ScoreboardName = scoreboard, .Count = TOP_GUILDS_SIZE, .AlwaysIncludeEntryId = own.Id, .Bucket = bucket});
    if (standings.TopGuilds.empty()) {
        if (isInClub) co_return std::nullopt;
        standings.TopGuilds = {own};
        co_return standings;
    }
    std::ranges::stable_sort(standings.TopGuilds, {}, &GuildScoreboardEntry::Rank);
    const GuildScoreboardEntry* const row = FindOwnRow(standings.TopGuilds, own);
    standings.MyGuildScoreboardEntry.Id.clear(); // unless a row matches, this is the id of a different club
    if (row) standings.MyGuildScoreboardEntry = *row;
    standings.TopGuilds.resize(std::min<size_t>(standings.TopGuilds.size(), TOP_GUILDS_SIZE));
    const std::string club = standings.MyGuildScoreboardEntry.Id;
    if (club.empty()) co_return standings;
    standings.TopContributors = co_await client->GetIndividualScoreboard(
        {.ScoreboardName = scoreboard, .Count = TOP_CONTRIBUTORS_SIZE, .Bucket = club});
    std::ranges::stable_sort(standings.TopContributors, {}, &ScoreboardEntry::Rank);
    co_return standings;
}

template<class TReport>
static Task<> Show(Ref<Container> services, TReport report, std::vector<GeneratedLoot> rewards, std::string bucket,
                   const char* dialog, const Type& provider) {
    const MetaServices game(*services);
    const Guild& club = *game.Player->Guild();
    const GuildScoreboardEntry own{.Id = club.Descriptor.GroupId,
                                   .Rank = report.Rank,
                                   .Score = static_cast<int32_t>(report.Score),
                                   .GuildName = Translated("Your club")};
    const auto asked = AskStandings(services, own, report.ScoreboardName, bucket, club.IsValid());
    co_await asked.End();
    if (asked.HasFailed())
        services->Resolve<ExceptionManager>()->HandleException(asked.Failure(), ExceptionPresentation::Minor);
    co_await WaitForRoundEnd(services); // the player may have begun one by now
    if (asked.HasFailed() || !asked.Result()) co_return ShowRewards(game, rewards, UILayerId::LocalPopupLayer3);
    const auto intent = New<LeagueReportIntent<TReport>>();
    static_cast<LeagueStandings&>(*intent) = *asked.Result();
    intent->Report = report;
    intent->Rewards = rewards;
    game.Panels().ActivatePanel(dialog, UILayerId::LocalPopupLayer3, {{&provider, intent}});
}

Task<> ShowLeagueReport(Ref<Container> services, LeagueEventEndReport report, std::vector<GeneratedLoot> rewards) {
    return Show(services, report, rewards, report.BucketID, "LeagueEvents/LeagueEventEndReportDialog",
                TypeOf<LeagueEventEndReportDataProvider>());
}

Task<> ShowLeagueReport(Ref<Container> services, LeagueEventSeasonEndReport report,
                        std::vector<GeneratedLoot> rewards) {
    return Show(services, report, rewards, "", "LeagueEvents/LeagueEventSeasonEndReportDialog",
                TypeOf<LeagueEventSeasonEndReportDataProvider>());
}

} // namespace Brackwen::Client
