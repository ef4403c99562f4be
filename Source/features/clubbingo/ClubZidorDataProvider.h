#pragma once
// The data of the club bingo page (UI/Guild/ClubZidorDialog), and the pace at which the page shows it. The game itself
// is in the manager, which exists as long as this provider. The page's timelines and buttons lead from step to step by
// named actions.
//
//     panels->AddDataProvider(TypeOf<ClubZidorDataProvider>(), New<ClubZidorIntent>(New<ClubZidorManager>(services)));
//     actions->TriggerAction("club_zidor_call_ball");
//
// While the page still shows something that has already happened in the game, such as a ball flying to its cell, the
// board stays as it is, and no ball can be called. Players who leave in the meantime don't see the rest, but lose
// nothing.
#include "features/MetaDataProvider.h"
#include "features/clubbingo/ClubZidorCardModel.h"
#include "features/clubbingo/ClubZidorManager.h"
#include "screens/navigation/Intents.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

struct ClubZidorIntent final : IntentRecord {
    explicit ClubZidorIntent(Ref<ClubZidorManager> manager) : Manager(std::move(manager)) {}
    const Ref<ClubZidorManager> Manager;
};

class ClubZidorDataProvider final : public MetaDataProvider {
public:
    enum class WeekResultPages : int32_t { None, Intro, PlayerResults, ClubResults, TopThree, Outro };

    static void Describe(DescriptionOf<ClubZidorDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a ClubZidorIntent
    void OnAdd() override;
    void OnRemove() override;

    const Ref<ClubZidorManager>& Manager() const noexcept { return _manager; }

    Own<ClubZidorCardModel> _clubCardModel;

    // The player's balls, and the one that is being called.
    Own<ArrayModel> _availableBalls; // ClubZidorBallModel
    Own<IntModel> _ballCurrency, _currentCalledBallValue;
    Own<StringModel> _currentCalledValueLetter;
    Own<SpriteModel> _zidorBallColorSprite;
    Own<BoolModel> _isCallButtonEnabled, _isAutoCalling;

    // The club.
    Own<ArrayModel> _assistedClubMembers; // AssistedClubMemberModel: those helped by the player's last balls
    Own<ArrayModel> _topContributors;     // ClubZidorPlayerModel, the best first
    Own<ArrayModel> _leaderboardList;     // LeaderboardDataModel: members who are still in the club
    Own<StringModel> _localPlayerName;
    Own<BoolModel> _leaderboardsShowing, _rewardsShowing;

    // Full cards.
    Own<ArrayModel> _rewards;               // RewardDataModel: for the next full card
    Own<ArrayModel> _blackOutLootContainer; // BlackoutPrizeModel: for the last full card
    Own<IntModel> _blackouts;
    Own<BoolModel> _isGivingBlackoutRewards, _isSwappingForNewCardAfterBlackout;
    Ref<TimerModel> _nextRewardTimeleft; // until the week ends

    // Balls that clubmates have called while the player was away.
    Own<BoolModel> _hasClubmateCallsToResolve;
    Own<IntModel> _additionalClubCallsToResolve; // calls that aren't shown one by one
    Own<LootVomitModel> _meteorLootVomitModel;

    // The last week.
    Own<BoolModel> _isInEndWeekFlow;
    Own<IntModel> _weekResults_CurrentPage; // a WeekResultPages
    Own<PlayerPortraitModel> _weekResults_playerResults_playerPortrait;
    Own<IntModel> _weekResults_playerResults_playerContribution, _weekResults_playerResults_playerBlackouts,
        _weekResults_clubResults_clubContributions, _weekResults_clubResults_clubBlackouts;
    Own<ArrayModel> _weekResults_clubResults_clubPortraits; // PlayerPortraitModel
    Own<ArrayModel> _weekResults_topThree_players;          // LeaderBoardPlayerModel

private:
    using CellsByNumber = Dictionary<int32_t, int32_t>;
    class Hold; // keeps the board as it is

    void Listen();
    void Trigger(const char* action, const Value& param = {}) const {
        Services().Actions->TryTriggerAction(action, param);
    }
    void Play(const std::string& sound) const { Services().Audio->PostEvent(sound); }
    Task<> Delay(int32_t milliseconds) const { return Services().Sequencer->ScaledDelay(milliseconds); }
    Task<bool> Wait(int32_t milliseconds) const; // false if the player has left by then

    void OnExitClubZidor();
    void ToggleRewards();
    void ShowHelp() const;

    bool IsBoardHeld() const { return _holds > 0 || _blackoutSequencePending; }
    void RefreshBoard();
    void PopulateAvailableBalls();
    void PopulateTopPlayers();
    void PopulateLeaderboard();
    void UpdateRewardPreviews();
    void UpdateCallButton();

    // ClubZidorBallCalls.cpp
    bool CanCallBall() const { return !IsBoardHeld() && _manager->CanCallBall(); }
    void OnCallBall();
    void OnAutoCall();
    void OnCallNextBall();
    void OnEndAutoCall();
    void OnPauseAutoCall();
    Task<> CallZidorBall();
    Task<> PresentCall(int32_t number);
    void DoPostCallUpdates(int32_t number);
    Task<> FlushAfterIdleTime(int32_t call);
    Task<> PopAndReplace(std::vector<ClubZidorMember> assisted);

    // ClubmateCalls.cpp
    void HandleClubZidorReady();
    Task<> HandleUnresolvedClubmateBalls();
    Task<> ShowClubmateCalls(std::vector<int32_t> tray, CellsByNumber daubables);
    Task<bool> ResolveTray(std::vector<int32_t> tray, CellsByNumber daubables);
    Task<bool> CountDown(CellsByNumber daubables);
    Ref<LootVomitData> FlyToCell(int32_t cell, LootVomitType type);
    CellsByNumber GetDaubableCells() const;

    // ClubZidorBlackout.cpp
    Task<> BeginBlackout();
    Task<> DoBlackoutSequence();
    void OnBlackout(const ClubZidorNotifyBlackOutEvent& blackout);
    void OnNewCardGenerated();
    Task<> RevealRewardItems();
    Task<> ClaimRewardItems();
    void DoNewCardSequence();
    void FadeChipsAfterBlackout();
    void RevealNewCard(bool leaveCenterUndaubed);
    void DaubCenterOnNewCardAfterBlackout();
    Task<> ResumeAutoCall();
    void EndBlackout();

    // ClubZidorWeekEnd.cpp
    void HandleGameEnded();
    void OnAdvanceEndWeekSummaryPage();
    Task<> ShowPlayersOfWeek(std::vector<int64_t> best, std::vector<int64_t> members);

    Ref<ClubZidorManager> _manager;
    Ref<ProtoZidorColumnCollection> _columns;

    int32_t _visits = 0; // visits that have ended
    bool _dialogIsActive = true;
    int32_t _holds = 0;
    bool _isRefreshDue = false; // the board changed while it was held, so it is refreshed afterwards
    int32_t _ballsCalled = 0;   // since the player came to the lobby
    int32_t _nextAssistedBubblePosition = 0;
    bool _blackoutSequencePending = false; // the full card is being celebrated, or is about to be
    bool _hasBlackoutRewards = false;
    bool _resumeAutoCallAfterBlackout = false;

    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
