#include "features/leagues/GuildLeagueEventModel.h"

#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/leagues/LeagueDialogs.h"
#include "features/rewards/RewardFlights.h"
#include "features/rewards/SimpleRewardsDataProvider.h"
#include "game/HardCodedStrings.h"
#include "game/leagues/LeagueCommands.h"
#include "game/leagues/ProtoLeagueEvent.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/GuiHelper.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;
using Sim::Meta::LeagueEvent;

QZ_SCREEN_DATA(GuildLeagueEventModel, GuildModelBase, LeagueEventName, TimeRemaining, NextEventStartTimeRemaining,
               InCooldown, ScoreThresholdName, ScoreThresholdRewardProgress, ScoreThresholdRewardReadyToCollect,
               AllScoreThresholdRewardsCollected, ShowContributeButton, Tabs, CurrentTab, IsLoading,
               LeagueScoreboardEntries, PromotedScoreboardEntries, NeutralScoreboardEntries, DemotedScoreboardEntries,
               MyClubScoreboardEntries, IsPartOfSeason, CurrentLeague)

static constexpr int32_t cLeagueTab = 0, cMyClubTab = 1;

GuildLeagueEventModel::GuildLeagueEventModel(const ClubSystems& systems, Ref<ScoreboardsClient> scoreboards)
    : GuildModelBase(systems, HardCodedProtoIDs::Strings::GuildGenericError), _scoreboards(std::move(scoreboards)) {
    Tabs->Add(New<TabModel>(cLeagueTab, Translated("League"), false, true, false));
    Tabs->Add(New<TabModel>(cMyClubTab, Translated("My Club"), false, false, true));
}

void GuildLeagueEventModel::OnAdd() {
    GuildModelBase::OnAdd();
    using Self = GuildLeagueEventModel;
    const auto on = [this](const char* action, auto act) {
        _actions.On(_systems.Actions, action, this, [act](Self& self) {
            if (self._leagueEvent) act(self);
        });
    };
    on("guild_show_league_event_info", [](Self& self) {
        const auto intent = New<LeagueEventInfoIntent>();
        intent->LeagueEvent = self._leagueEvent;
        self.Open("LeagueEvents/LeagueEventInfo", TypeOf<LeagueEventInfoDataProvider>(), intent);
    });
    on("guild_show_league_event_season_progress", [](Self& self) {
        if (!self._leagueEventSeason || !self._leagueEvent->Sim()) return; // the event may have been removed
        const auto intent = New<LeagueEventSeasonProgressIntent>();
        intent->LeagueEventSeason = self._leagueEventSeason;
        intent->CurrentLeagueEvent = self._leagueEvent;
        self.Open("LeagueEvents/LeagueEventSeasonProgressDialog", TypeOf<LeagueEventSeasonProgressDataProvider>(),
                  intent);
    });
    on("guild_show_league_event_payouts", [](Self& self) {
        const auto intent = New<LeagueEventPayoutsIntent>();
        intent->ProtoLeagueEvent = self._leagueEvent->Proto();
        self.Open("LeagueEvents/Payout/LeagueEventPayoutsDialog", TypeOf<LeagueEventPayoutsDataProvider>(), intent);
    });
    on("guild_league_event_contribute", [](Self& self) { ForgetTask(self.Contribute()); });
    on("guild_league_event_collect_threshold_reward",
       [](Self& self) { ForgetTask(self._lastClaim = self.CollectThresholdReward()); });
}

void GuildLeagueEventModel::Open(const char* dialog, const Type& provider, const Ref<IIntent>& intent) const {
    _systems.Panels().ActivatePanel(dialog, UILayerId::LocalPopupLayer6, {{&provider, intent}});
}

void GuildLeagueEventModel::InitFrom(const Event& event) {
    _leagueEvent = event;
    _leagueEventSeason = event->Season();
    const auto proto = event->Proto();
    CurrentLeague->Set(_systems.Club()->League());
    IsPartOfSeason->Set(static_cast<bool>(_leagueEventSeason));
    LeagueEventName->Set(proto ? TextOf(proto->Name) : "");
    UpdateTimeRemaining();
    UpdateScoreThresholdRewards();
    ReloadStandings(cLeagueTab);
}

// Remaining times and score rewards.

void GuildLeagueEventModel::Update() {
    const TimeSpan now = _systems.Clock->Elapsed();
    if (now < _nextUpdate) return;
    _nextUpdate = now + TimeSpan::FromMilliseconds(500);
    UpdateTimeRemaining();
}

void GuildLeagueEventModel::UpdateTimeRemaining() {
    const bool isKnown = _leagueEvent && _leagueEvent->Sim();
    const bool isInCooldown = !isKnown || _leagueEvent->InCooldown();
    const auto show = [](const Ref<StringModel>& text, TimeSpan time) {
        text->Set(UI::GuiHelper::GetFriendlyTimeString(time, true, 2));
    };
    InCooldown->Set(isInCooldown);
    // The event may end while the page is open. Unclaimed rewards are then sent with the letter about the result.
    const Standing* const standing = isKnown ? _systems.Club()->GetLeagueEventData(_leagueEvent->EventId()) : nullptr;
    if (!standing || !_leagueEvent->CanClaimScoreThresholdReward(standing->Score))
        ScoreThresholdRewardReadyToCollect->Set(false);
    const auto proto = isKnown ? _leagueEvent->Proto() : nullptr;
    ShowContributeButton->Set(proto && proto->Type == ProtoLeagueEvent::ScoreType::ByContribution &&
                              _leagueEvent->IsPlayed() && _leagueEvent->IsClubTakingPart());
    show(NextEventStartTimeRemaining, isKnown && isInCooldown ? _leagueEvent->CooldownTimeRemaining() : TimeSpan());
    show(TimeRemaining, !isInCooldown && _leagueEvent->IsActive ? _leagueEvent->TimeRemaining() : TimeSpan());
}

void GuildLeagueEventModel::UpdateScoreThresholdRewards() {
    const auto show = [this](int64_t goal, int64_t score) {
        ScoreThresholdRewardProgress->Max->SetUntyped(static_cast<int32_t>(std::min<int64_t>(goal, INT32_MAX)));
        ScoreThresholdRewardProgress->Current->SetUntyped(static_cast<int32_t>(std::min(score, goal)));
    };
    show(1, 0);
    if (!_leagueEvent || !_leagueEvent->IsActive) return;
    const Standing* const standing = _systems.Club()->GetLeagueEventData(_leagueEvent->EventId());
    const auto proto = _leagueEvent->Proto();
    const int32_t next = standing && proto ? _leagueEvent->NextAvailableThresholdRewardIndex() : -1;
    const auto reward = next >= 0 ? proto->ScoreThresholdRewards.at(static_cast<size_t>(next)) : nullptr;
    AllScoreThresholdRewardsCollected->Set(!reward);
    ScoreThresholdName->Set(reward ? TextOf(reward->Name) : "");
    ScoreThresholdRewardReadyToCollect->Set(reward && standing->Score >= reward->Score);
    if (reward) show(reward->Score, standing->Score);
}

Task<> GuildLeagueEventModel::Contribute() {
    const Event event = _leagueEvent;
    if (!co_await _systems.Commands->CheckAndDispatchAsync(New<ContributeLeagueEventResourceCmd>(event),
                                                           _systems.Messages()))
        co_return LogFailure("Failed to contribute score for league event {0}");
    co_await FetchScore(event);
    if (Shows(event)) ReloadStandings(CurrentTab->Value());
}

Task<> GuildLeagueEventModel::CollectThresholdReward() {
    ScoreThresholdRewardReadyToCollect->Set(false); // prevents a second tap from claiming the next reward
    std::vector<GeneratedLoot> loot;
    if (!co_await DispatchForLoot(_systems, New<ClaimLeagueEventScoreThresholdRewardCmd>(_leagueEvent), loot))
        LogFailure("Failed to claim score threshold reward for league event {0}");
    ShowRewards(_systems, loot, UILayerId::LocalPopupLayer6);
    UpdateScoreThresholdRewards();
}

void GuildLeagueEventModel::LogFailure(const char* message) const {
    QzLogger::LogError("GuildLeagueEventModel", message, LeagueEventName->Value());
}

// The standings.

bool GuildLeagueEventModel::TryDefaultActionHandling(const std::string& actionName, const ActionParams& params) {
    if (actionName == "show_tab")
        if (const auto index = ModelParam<IntModel>(Value(params)); index && !IsLoading->Value())
            SetTab(index->Value());
    return actionName == "show_tab" || actionName == "Select";
}

void GuildLeagueEventModel::SetTab(int32_t index) {
    CurrentTab->Set(index >= 0 && index < Tabs->Count() ? index : -1);
    for (int32_t i = 0; i < Tabs->Count(); ++i) Tabs->At<TabModel>(i)->IsActive->Set(i == index);
    if (index == cLeagueTab && LeagueScoreboardEntries->Count() == 0)
        ForgetTask(Fetch(&GuildLeagueEventModel::AddClubs));
    if (index == cMyClubTab && MyClubScoreboardEntries->Count() == 0)
        ForgetTask(Fetch(&GuildLeagueEventModel::AddMembers));
}

void GuildLeagueEventModel::ReloadStandings(int32_t tab) {
    for (const auto& list : {LeagueScoreboardEntries, PromotedScoreboardEntries, NeutralScoreboardEntries,
                             DemotedScoreboardEntries, MyClubScoreboardEntries})
        list->Clear();
    SetTab(tab);
}

// The page may be opened again before the server has answered. Only the latest request may add rows.
Task<> GuildLeagueEventModel::Fetch(AddRows addRows) {
    const int32_t fetch = ++_lastFetch;
    IsLoading->Set(true);
    if (const Standing* const standing = _systems.Club()->GetLeagueEventData(_leagueEvent->EventId())) {
        const Task<> rows = (this->*addRows)(*standing, fetch);
        co_await rows.End();
        if (rows.HasFailed()) _systems.Exceptions->HandleException(rows.Failure(), ExceptionPresentation::Minor);
    }
    if (fetch == _lastFetch) IsLoading->Set(false);
}

// For the player's own club, the higher of the local score and the server's score is shown. Either of them can be
// outdated, but scores never decrease.
Task<> GuildLeagueEventModel::AddClubs(Standing standing, int32_t fetch) {
    const std::string ownId = _systems.Club()->Descriptor.GroupId;
    const Event event = _leagueEvent;
    std::vector<GuildScoreboardEntry> rows =
        co_await _scoreboards->GetLeagueEventScoreboard({.ScoreboardName = event->EventScoreboardName(),
                                                         .Count = event->GroupSize(),
                                                         .AlwaysIncludeEntryId = ownId,
                                                         .Bucket = standing.BucketId});
    const auto proto = event->Proto();
    if (fetch != _lastFetch || !proto) co_return;
    const auto count = static_cast<int32_t>(rows.size());
    // Clubs can't rise from the highest league or without points, and can't fall from the lowest league.
    const bool canRise = _systems.Rules->GetProtoLeague(standing.LeagueIndex + 1) != nullptr;
    const bool canFall = _systems.Rules->GetProtoLeague(standing.LeagueIndex - 1) != nullptr;
    for (GuildScoreboardEntry& row : rows) {
        if (row.Id == ownId) row.Score = std::max(row.Score, static_cast<int32_t>(standing.Score));
        const auto model = New<GuildScoreboardEntryModel>(_systems.Resolver, _systems.Rules);
        model->Set(row, proto->ScoreIcon, row.Id == ownId);
        LeagueScoreboardEntries->Add(model);
        const bool rises = canRise && row.Score > 0 && LeagueEvent::WouldBePromoted(row.Rank, count);
        const bool falls = canFall && LeagueEvent::WouldBeDemoted(row.Rank, count);
        const Ref<ArrayModel>& list = rises   ? PromotedScoreboardEntries
                                      : falls ? DemotedScoreboardEntries
                                              : NeutralScoreboardEntries;
        list->Add(model);
        if (row.Id == ownId && row.Score > standing.Score) ForgetTask(FetchScore(event));
    }
}

// Called if the club has won points since the last sync, because it may have earned the next reward.
Task<> GuildLeagueEventModel::FetchScore(Event event) {
    co_await _systems.Commands->CheckAndDispatchAsync(New<FetchLeagueEventScoreboardEntryCmd>(event));
    if (_lastClaim) co_await _lastClaim.End(); // a reward that is being claimed mustn't be offered again
    if (Shows(event)) UpdateScoreThresholdRewards();
}

Task<> GuildLeagueEventModel::AddMembers(Standing standing, int32_t fetch) {
    const std::string player = std::to_string(_systems.PlayerID()), club = _systems.Club()->Descriptor.GroupId;
    std::vector<ScoreboardEntry> rows =
        co_await _scoreboards->GetIndividualScoreboard({.ScoreboardName = _leagueEvent->EventScoreboardName(),
                                                        .Count = LeagueEvent::MY_CLUB_SCOREBOARD_TOP_SIZE,
                                                        .AlwaysIncludeEntryId = player + "_" + club,
                                                        .Bucket = club});
    std::vector<int64_t> members;
    for (const ScoreboardEntry& row : rows) members.push_back(row.Qzid);
    Dictionary<int64_t, Ref<SocialPlayerProfile>> profiles;
    for (const auto& profile : co_await _systems.People->FindProfiles(members)) profiles[profile->Qzid()] = profile;
    if (fetch != _lastFetch) co_return;
    for (ScoreboardEntry& row : rows) {
        const bool isSelf = row.Qzid == _systems.PlayerID() || row.Id == player;
        // Shows the higher of the local score and the server's score. The server's score may be outdated, and the local
        // score only includes contributions since the player joined the club.
        if (isSelf) row.Score = std::max(row.Score, static_cast<int32_t>(standing.MyContribution));
        // The name is empty if the member chose it after scoring, because the server only updates it with the next
        // score.
        const Guild::Member* const member = _systems.Club()->Members().Find(row.Qzid);
        if (member && row.Name.empty()) row.Name = member->Name;
        const auto* const found = profiles.Find(row.Qzid);
        const auto profile = found ? *found : New<SocialPlayerProfile>(row.Qzid);
        MyClubScoreboardEntries->Add(New<ScoreboardEntryModel>(row, *profile, isSelf, *_systems.Resolver));
    }
}

} // namespace Brackwen::Client
