#pragma once
// The report that opens from the letter about the club's result in a league event or season. It shows the top clubs,
// the player's rewards, and the club's new league. Events and seasons use the same report with different names.
//
//     DeferredClient::ForgetTask(ShowLeagueReport(container, granted.Report, granted.Rewards));
//
// The dialog first shows the standings. Its buttons trigger "league_event_end_report_show_rewards" and
// "league_event_end_report_show_end_league". For seasons, these actions start with "league_event_season_end_report_".
#include "features/MetaDataProvider.h"
#include "features/awards/AwardItemModel.h"
#include "features/people/People.h"
#include "game/leagues/LeagueReports.h"
#include "game/loot/GeneratedLoot.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "session/Scoreboards.h"

namespace Brackwen::Client {

using Sim::Meta::LeagueEventEndReport;
using Sim::Meta::LeagueEventSeasonEndReport;

// Opens the report once the standings have been fetched. If the server has no standings, only the rewards are shown.
Task<> ShowLeagueReport(Ref<Container> services, LeagueEventEndReport report, std::vector<GeneratedLoot> rewards);
Task<> ShowLeagueReport(Ref<Container> services, LeagueEventSeasonEndReport report, std::vector<GeneratedLoot> rewards);

struct LeagueStandings {
    std::vector<GuildScoreboardEntry> TopGuilds; // best club first
    GuildScoreboardEntry MyGuildScoreboardEntry;
    std::vector<ScoreboardEntry> TopContributors; // members of the player's club
};
template<class TReport> struct LeagueReportIntent final : IntentRecord, LeagueStandings {
    TReport Report;
    std::vector<GeneratedLoot> Rewards;
};
using LeagueEventEndReportIntent = LeagueReportIntent<LeagueEventEndReport>;
using LeagueEventSeasonEndReportIntent = LeagueReportIntent<LeagueEventSeasonEndReport>;

// A row for one of the top clubs. Empty rows aren't shown.
class LeaderboardGuildModel final : public NamedModelCollection {
public:
    LeaderboardGuildModel() = default;
    LeaderboardGuildModel(const GuildScoreboardEntry& entry, bool isMyGuild);
    static void Describe(DescriptionOf<LeaderboardGuildModel>& type);

    Own<BoolModel> IsShowing;
    Own<IntModel> Place;
    Own<StringModel> PlaceText; // "1st"
    Own<BoolModel> IsMyGuild;
    Own<StringModel> Name;
    Own<IntModel> Score;
};

class LeaderboardContributorModel final : public NamedModelCollection {
public:
    LeaderboardContributorModel(const ScoreboardEntry& entry, bool isPlayer, IProtoResolver& content);
    static void Describe(DescriptionOf<LeaderboardContributorModel>& type);

    Own<StringModel> Name;
    Own<IntModel> Score;
    Own<PlayerPortraitModel> Portrait;
    Own<BoolModel> IsPlayer;
};

class ReportDataModel final : public NamedModelCollection {
public:
    static constexpr size_t MIN_TOP_GUILDS_LENGTH = 3;
    static constexpr float RESOURCE_TWEEN_TIME = 1.5f;

    ReportDataModel(const MetaServices& services, const LeagueEventEndReportIntent& intent);
    ReportDataModel(const MetaServices& services, const LeagueEventSeasonEndReportIntent& intent);
    static void Describe(DescriptionOf<ReportDataModel>& type);
    void OnAdd() override;
    void OnRemove() override;

    Own<StringModel> LeagueEventName, LeagueEventSeasonName; // only one of them is set
    Own<ArrayModel> LeaderboardEntries;                      // LeaderboardGuildModels: at least three
    Ref<LeaderboardGuildModel> MyClubLeaderboardEntry;
    Own<ArrayModel> MyClubContributorEntries;    // LeaderboardContributorModels
    Own<LeagueModel> LeagueAtStart, LeagueAtEnd; // a season only sets LeagueAtEnd
    Own<BoolModel> WasPromoted, WasDemoted;
    Own<ArrayModel> Rewards; // AwardItemModels, one for each resource except chips
    Ref<AwardItemModel> TotalChipsLoot;
    Own<BoolModel> ShowLeaderboard{true}, ShowRewards, ShowEndLeague; // exactly one of these is true

private:
    ReportDataModel(const MetaServices& services, const LeagueStandings& standings,
                    const std::vector<GeneratedLoot>& rewards, std::string actions);
    void AggregateLoot(const GeneratedLoot& loot);
    void ShowPage(const Ref<BoolModel>& page);
    void OnShowRewards();

    const MetaServices _services;
    const std::string _pageActions; // prefix of the actions that open the report's pages
    ActionSubscriber _actions;
};

class LeagueReportDataProvider : public MetaDataProvider {
public:
    static void Describe(DescriptionOf<LeagueReportDataProvider>& type);

    Ref<ReportDataModel> EndReport;
};

class LeagueEventEndReportDataProvider final : public LeagueReportDataProvider {
public:
    static void Describe(DescriptionOf<LeagueEventEndReportDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a LeagueEventEndReportIntent
};

class LeagueEventSeasonEndReportDataProvider final : public LeagueReportDataProvider {
public:
    static void Describe(DescriptionOf<LeagueEventSeasonEndReportDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // expects a LeagueEventSeasonEndReportIntent
};

} // namespace Brackwen::Client
