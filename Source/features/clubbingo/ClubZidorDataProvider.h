#pragma once
// Provides the data of the club bingo page (UI/Guild/ClubZidorDialog), and controls the pace of its animations. The
// manager contains the game itself, and exists as long as this provider. The page's timelines and buttons start the
// next steps by triggering actions.
//
//     panels->AddDataProvider(TypeOf<ClubZidorDataProvider>(), New<ClubZidorIntent>(New<ClubZidorManager>(services)));
//     actions->TriggerAction("club_zidor_call_ball");
//
// While the page animates an event, such as a ball flying to its cell, the board isn't updated, and no balls can be
// called. Players who leave during the animation lose nothing, because the event has already happened in the game.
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
    void Initialize(const Ref<IIntent>& intent) override; // expects a ClubZidorIntent
    void OnAdd() override;
    void OnRemove() override;

    const Ref<ClubZidorManager>& Manager() const noexcept { return _manager; }

    Own<ClubZidorCardModel> _clubCardModel;

    // The player's balls, and the ball that is being called.
    Own<ArrayModel> _availableBalls; // ClubZidorBallModel
    Own<IntModel> _ballCurrency, _currentCalledBallValue;
    Own<StringModel> _currentCalledValueLetter;
    Own<SpriteModel> _zidorBallColorSprite;
    Own<BoolModel> _isCallButtonEnabled, _isAutoCalling;

    // The club.
    Own<ArrayModel> _assistedClubMembers; // AssistedClubMemberModel: members helped by the player's last balls
    Own<ArrayModel> _topContributors;     // ClubZidorPlayerModel, highest contribution first
    Own<ArrayModel> _leaderboardList;     // LeaderboardDataModel: members who are still in the club
    Own<StringModel> _localPlayerName;
    Own<BoolModel> _leaderboardsShowing, _rewardsShowing;

    // Full cards.
    Own<ArrayModel> _rewards;               // RewardDataModel: rewards for the next full card
    Own<ArrayModel> _blackOutLootContainer; // BlackoutPrizeModel: prizes for the last full card
    Own<IntModel> _blackouts;
    Own<BoolModel> _isGivingBlackoutRewards, _isSwappingForNewCardAfterBlackout;
    Ref<TimerModel> _nextRewardTimeleft; // time until the week ends

    // Balls that clubmates called while the player was away.
    Own<BoolModel> _hasClubmateCallsToResolve;
    Own<IntModel> _additionalClubCallsToResolve; // calls that aren't shown one by one
    Own<LootVomitModel> _meteorLootVomitModel;

    // The results of the previous week.
    Own<BoolModel> _isInEndWeekFlow;
    Own<IntModel> _weekResults_CurrentPage; // a WeekResultPages value
    Own<PlayerPortraitModel> _weekResults_playerResults_playerPortrait;
    Own<IntModel> _weekResults_playerResults_playerContribution, _weekResults_playerResults_playerBlackouts,
        _weekResults_clubResults_clubContributions, _weekResults_clubResults_clubBlackouts;
    Own<ArrayModel> _weekResults_clubResults_clubPortraits; // PlayerPortraitModel
    Own<ArrayModel> _weekResults_topThree_players;          // LeaderBoardPlayerModel

private:
    using CellsByNumber = Dictionary<int32_t, int32_t>;
    class Hold; // prevents updates of the board

    void Listen();
    void Trigger(const char* action, const Value& param = {}) const {
        Services().Actions->TryTriggerAction(action, param);
    }
    void PlaySound(const std::string& sound) const { Services().Audio->PostEvent(sound); }
    Task<> Delay(int32_t milliseconds) const { return Services().Sequencer->ScaledDelay(milliseconds); }
    Task<bool> WaitUnlessLeft(int32_t milliseconds) const; // returns false if the player has left in the meantime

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

    int32_t _endedVisits = 0;
    bool _dialogIsActive = true;
    int32_t _holds = 0;
    bool _isRefreshDue = false; // whether the board must be refreshed once it is no longer held
    int32_t _ballsCalled = 0;   // number of calls since the player entered the lobby
    int32_t _nextAssistedBubblePosition = 0;
    bool _blackoutSequencePending = false; // whether the celebration of a full card is playing or about to start
    bool _hasBlackoutRewards = false;
    bool _resumeAutoCallAfterBlackout = false;

    ActionSubscriber _actions;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
