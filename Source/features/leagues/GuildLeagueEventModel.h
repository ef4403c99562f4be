#pragma once
// The data of a league event's page: the remaining time, the standings of the competing clubs, and the rewards for the
// score of the player's club.
//
//     LeagueEventModel->InitFrom(event);                          // fetches the standings from the server
//
//     guild_show_league_event_info, guild_show_league_event_payouts, guild_show_league_event_season_progress
//                                                                 open the dialogs in LeagueDialogs.h
//     guild_league_event_contribute                               contributes the player's entire stock of the resource
//     guild_league_event_collect_threshold_reward                 claims the reward for the club's score
#include "features/clubs/GuildModelBase.h"
#include "features/leagues/GuildScoreboardEntryModel.h"
#include "features/prebingo/scoreboard/ScoreboardDataProvider.h"
#include "game/leagues/LeagueEvent.h"

namespace Brackwen::Client {

class GuildLeagueEventModel final : public GuildModelBase, public IPerFrameDataModelUpdate {
public:
    using Event = Ref<Sim::Meta::LeagueEvent>;

    GuildLeagueEventModel(const ClubSystems& systems, Ref<ScoreboardsClient> scoreboards);
    static void Describe(DescriptionOf<GuildLeagueEventModel>& type);
    void OnAdd() override;
    void Update() override;
    bool TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) override; // "show_tab"

    void InitFrom(const Event& event); // shows the event; it must be valid
    void SetTab(int32_t index);        // fetches the tab's list unless it is loaded; an invalid index selects no tab
    bool Shows(const Event& event) const { return event == _leagueEvent; }

    Own<StringModel> LeagueEventName, TimeRemaining, NextEventStartTimeRemaining;
    Own<BoolModel> InCooldown; // the event is over, and the next one hasn't begun
    Own<StringModel> ScoreThresholdName;
    Own<BoundedNumberModel> ScoreThresholdRewardProgress{0, 1, 0};
    Own<BoolModel> ScoreThresholdRewardReadyToCollect, AllScoreThresholdRewardsCollected;
    Own<BoolModel> ShowContributeButton;
    Own<ArrayModel> Tabs; // TabModels
    Own<IntModel> CurrentTab{-1};
    Own<BoolModel> IsLoading;
    Own<ArrayModel> LeagueScoreboardEntries; // GuildScoreboardEntryModels; the next three lists split them by result
    Own<ArrayModel> PromotedScoreboardEntries, NeutralScoreboardEntries, DemotedScoreboardEntries;
    Own<ArrayModel> MyClubScoreboardEntries; // ScoreboardEntryModels: the members of the player's club
    Own<BoolModel> IsPartOfSeason;
    Own<LeagueModel> CurrentLeague;

private:
    using Standing = Guild::LeagueEventData;
    using AddRows = Task<> (GuildLeagueEventModel::*)(Standing standing, int32_t fetch);

    void UpdateTimeRemaining();
    void UpdateScoreThresholdRewards();
    void ReloadStandings(int32_t tab);
    Task<> Fetch(AddRows addRows);
    Task<> AddClubs(Standing standing, int32_t fetch);
    Task<> FetchScore(Event event);
    Task<> AddMembers(Standing standing, int32_t fetch);
    Task<> Contribute();
    Task<> CollectThresholdReward();
    void Open(const char* dialog, const Type& provider, const Ref<IIntent>& intent) const;
    void LogFailure(const char* message) const;

    const Ref<ScoreboardsClient> _scoreboards;
    Event _leagueEvent;                                   // null until InitFrom() is called
    Ref<Sim::Meta::LeagueEventSeason> _leagueEventSeason; // null if the event isn't part of a season
    int32_t _lastFetch = 0; // the number of the latest fetch; only this fetch may add rows
    Task<> _lastClaim;      // initially null
    TimeSpan _nextUpdate;
};

} // namespace Brackwen::Client
