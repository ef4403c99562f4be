#include "features/clubbingo/ClubZidorDataProvider.h"

#include "features/ModelParam.h"
#include "features/clubbingo/ClubZidorPayTableDataProvider.h"
#include "features/clubbingo/ClubZidorRows.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/PlayerEvents.h"
#include "game/zidor/content/ProtoZidorPattern.h"
#include "screens/frame/TaskExtensions.h"

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

void ClubZidorDataProvider::Describe(DescriptionOf<ClubZidorDataProvider>& type) {
    using Self = ClubZidorDataProvider;
    type.Base<MetaDataProvider>();
    type.Constructor<>();
    QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, _clubCardModel, _availableBalls, _ballCurrency, _currentCalledBallValue,
                      _currentCalledValueLetter, _zidorBallColorSprite, _isCallButtonEnabled, _isAutoCalling,
                      _assistedClubMembers, _topContributors, _leaderboardList, _localPlayerName, _leaderboardsShowing,
                      _rewardsShowing, _rewards, _blackOutLootContainer, _blackouts, _isGivingBlackoutRewards,
                      _isSwappingForNewCardAfterBlackout, _nextRewardTimeleft, _hasClubmateCallsToResolve,
                      _additionalClubCallsToResolve, _meteorLootVomitModel))
    QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, _isInEndWeekFlow, _weekResults_CurrentPage,
                      _weekResults_playerResults_playerPortrait, _weekResults_playerResults_playerContribution,
                      _weekResults_playerResults_playerBlackouts, _weekResults_clubResults_clubContributions,
                      _weekResults_clubResults_clubBlackouts, _weekResults_clubResults_clubPortraits,
                      _weekResults_topThree_players))
}

void ClubZidorDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto clubIntent = intent.As<ClubZidorIntent>();
    if (!clubIntent) return;
    _manager = clubIntent->Manager;
    _columns = Services().Content<ProtoZidorColumnCollection>(HardCodedProtoIDs::DefaultZidorColumns);
    _localPlayerName->Set(_manager->Player()->Name());
    _nextRewardTimeleft = New<TimerModel>(Services().Time);
}

void ClubZidorDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    if (!_manager) return;
    _manager->Init();
    const std::string* ball = _manager->Proto() ? _manager->Proto()->ZidorBallSpriteIds.Find("B") : nullptr;
    if (ball) _zidorBallColorSprite->Set(*ball); // shown until the first call
    Listen();
}

void ClubZidorDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    ++_endedVisits;
    if (_manager) _manager->Clean();
    MetaDataProvider::OnRemove();
}

void ClubZidorDataProvider::Listen() {
    using Self = ClubZidorDataProvider;
    const auto on = [this](const char* action, auto handler) {
        _actions.On(Services().Actions, action, this, handler);
    };
    const auto sequenced = [on](const char* action, Task<> (Self::*show)()) {
        on(action, [show](Self& self) {
            ForgetTask(self.Services().Sequencer->SequencePresentation(
                [shown = RefTo(&self), show] { return (*shown.*show)(); }));
        });
    };
    on("club_zidor_available_balls_updated", [](Self& self) {
        self.PopulateAvailableBalls();
        self.OnCallNextBall(); // automatic calls may be waiting for new balls
    });
    on("club_zidor_data_updated", &Self::RefreshBoard);
    on("club_zidor_fetch_latest", [](Self& self) { self._manager->FlushAndFetch(); });
    on("hide_club_zidor", &Self::OnExitClubZidor);

    on("club_zidor_call_ball", &Self::OnCallBall);
    on("club_zidor_autocall", &Self::OnAutoCall);
    on("club_zidor_call_next_ball", &Self::OnCallNextBall);
    on("club_zidor_end_autocall", &Self::OnEndAutoCall);
    on("club_zidor_pause_autocall", &Self::OnPauseAutoCall);
    _actions.On(Services().Actions, "club_zidor_pop_assisted_player_floater", this, [](Self&, const Value& param) {
        if (const auto bubble = ModelParam<AssistedClubMemberModel>(param)) bubble->TriggerVomit();
    });

    on("club_zidor_toggle_leaderboard",
       [](Self& self) { self._leaderboardsShowing->Set(!self._leaderboardsShowing->Value()); });
    on("club_zidor_toggle_rewards", &Self::ToggleRewards);
    on("club_zidor_toggle_help", &Self::ShowHelp);

    on("club_zidor_setup_complete", &Self::HandleClubZidorReady);

    sequenced("club_zidor_show_blackout_reward_items", &Self::RevealRewardItems);
    sequenced("claim_held_rewards", &Self::ClaimRewardItems);
    on("club_zidor_blackout_rewards_finished", &Self::DoNewCardSequence);
    on("club_zidor_blackout_fade_chips", &Self::FadeChipsAfterBlackout);
    on("club_zidor_blackout_reveal_new_card", [](Self& self) { self.RevealNewCard(true); });
    on("club_zidor_blackout_daub_center_on_new_card", &Self::DaubCenterOnNewCardAfterBlackout);

    on("club_zidor_week_end_start", &Self::HandleGameEnded);
    on("club_zidor_week_end_advance_summary_page", &Self::OnAdvanceEndWeekSummaryPage);

    const auto dispatcher = Services().Player->EventDispatcher();
    _subscriber.SubscribeGlobal(dispatcher, {this, &Self::OnBlackout});
    _subscriber.SubscribeGlobal(
        dispatcher, {this, [](Self& self, const ClubZidorGenerateZidorCardEvent&) { self.OnNewCardGenerated(); }});
    _subscriber.SubscribeGlobal(
        dispatcher, {this, [](Self& self, const PlayerNamedEvent& named) { self._localPlayerName->Set(named.Name); }});
}

Task<bool> ClubZidorDataProvider::WaitUnlessLeft(int32_t milliseconds) const {
    const int32_t visit = _endedVisits;
    co_await Delay(milliseconds);
    co_return (visit == _endedVisits) && _dialogIsActive;
}

// Rewards that are still flying to the HUD are added there immediately, because the page is no longer visible.
void ClubZidorDataProvider::OnExitClubZidor() {
    ++_endedVisits;
    _dialogIsActive = false;
    _isAutoCalling->Set(false);
    _leaderboardsShowing->Set(false);
    _rewardsShowing->Set(false);
    _assistedClubMembers->Clear();
    _nextAssistedBubblePosition = 0;
    EndBlackout();
    Trigger("update_hud_resources_instant");
    _isInEndWeekFlow->Set(false);
    if (_weekResults_CurrentPage->Set(static_cast<int32_t>(WeekResultPages::None)))
        Trigger("presentation_sequence_complete");
}

void ClubZidorDataProvider::ToggleRewards() {
    if (!_rewardsShowing->Value()) PlaySound("Play_ui_dialog_open");
    _rewardsShowing->Set(!_rewardsShowing->Value());
}

void ClubZidorDataProvider::ShowHelp() const {
    Services().Panels().Open<ClubZidorPayTableDataProvider>(New<ClubZidorPayTableIntent>(_manager->Proto()));
}

// The board.

void ClubZidorDataProvider::RefreshBoard() {
    if (!_manager->SharedView()) return;
    _isRefreshDue = IsBoardHeld();
    if (_isRefreshDue) return;
    PopulateAvailableBalls();
    _clubCardModel->UpdateCellData(*_manager, Services());
    PopulateTopPlayers();
    PopulateLeaderboard();
    UpdateRewardPreviews();
    _ballCurrency->Set(_manager->BallCurrency);
    _hasClubmateCallsToResolve->Set(_manager->UnseenBallCalls > 0);
    _blackouts->Set(_manager->Blackouts());
    if (const DateTime weekEnds = Services().Player->ClubZidorScheduledResetTime; weekEnds != DateTime())
        _nextRewardTimeleft->Set(Services().Player->Now().ToDateTime(), weekEnds);
    UpdateCallButton();
    if (_resumeAutoCallAfterBlackout) Trigger("club_zidor_autocall"); // automatic calls were waiting for the new card
}

void ClubZidorDataProvider::PopulateAvailableBalls() {
    _availableBalls->Clear();
    for (const ClubZidorBall& ball : _manager->AvailableBalls)
        _availableBalls->Add(New<ClubZidorBallModel>(ball.Value));
    UpdateCallButton();
}

void ClubZidorDataProvider::PopulateTopPlayers() {
    _topContributors->Clear();
    for (const ClubZidorMember& member : _manager->DetermineTopContributors())
        _topContributors->Add(New<ClubZidorPlayerModel>(member, *_manager, Services()));
}

void ClubZidorDataProvider::PopulateLeaderboard() {
    _leaderboardList->Clear();
    const auto& club = Services().Player->Guild()->Members();
    for (const ClubZidorMember& member : _manager->DetermineTopContributors())
        if (const Guild::Member* clubMember = club.Find(member.Qzid))
            _leaderboardList->Add(
                New<LeaderboardDataModel>(_leaderboardList->Count() + 1, member, *clubMember, *_manager, Services()));
}

void ClubZidorDataProvider::UpdateRewardPreviews() {
    _rewards->Clear();
    const auto* next = _manager->RewardData();
    if (!next) return;
    const auto context = New<Sim::Meta::ClubRewardLootContext>(Services().Player);
    for (const auto& tier : next->TierRewards)
        for (const PotentialLoot& loot : PreviewLoot(*tier->LootTable, context))
            _rewards->Add(New<RewardDataModel>(loot));
}

void ClubZidorDataProvider::UpdateCallButton() { _isCallButtonEnabled->Set(CanCallBall()); }

} // namespace Brackwen::Client
