#pragma once
// Data for the dialog before a round, in which the player chooses the bet and the number of cards.
//
//     panels->ActivatePanel(room->PreZidorDialogTemplate, UILayerId::LocalPopupLayer2,
//                           {{&TypeOf<PreZidorDataProvider>(), preZidorIntent}});
//
// Choosing cards triggers "start_zidor_game", usually after the dialog with the powerup rolls. If the cards are locked
// or too expensive, it triggers "pre_zidor_not_enough_chips" instead. Both actions pass a StartZidorGameParam.
#include "features/prebingo/BetBarModels.h"
#include "features/prebingo/CardSelectionModel.h"
#include "features/prebingo/CasinoDataProvider.h"
#include "features/prebingo/PrebingoEvents.h"
#include "features/room/RoomModels.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionSubscriber.h"

namespace Brackwen::Client {

class PreZidorDataProvider final : public CasinoDataProvider {
public:
    static constexpr float CURRENT_GLOBAL_POSITION = 1455; // the y position of the global powerups

    static void Describe(DescriptionOf<PreZidorDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override; // a PreZidorIntent
    void OnAdd() override;
    void OnRemove() override;

    ShowPreZidorPlacement Placement() const noexcept { return _placement; } // where the dialog was opened from

    // Called by the dialog when it is shown and during its celebrations.
    void SendShowEvent();  // on the first visit, the event is delayed until the player closes the paytable
    void MarkRoomAsSeen(); // call after the dialog has opened, so that the paytable opens above it and closes first
    void ShowBetLevelUnlock();
    void InitRankUpSequence();
    void FinishRankUpSequence();

    Own<StringModel> RoomName;
    Own<SpriteModel> HostImg, BackgroundImg;
    Own<CardSelectionModel> CardSelection;
    Own<IntModel> BetLevel; // index into _unlockedBetLevels
    Own<StringModel> BetString, RewardString;
    Own<StringModel> NextBetOpens; // such as "Reach level 8 to bet more."; empty below the highest unlocked bet
    Own<BoolModel> AddBetInteractive, SubtractBetInteractive;
    Own<BoolModel> FoldoutOutAnimation, FoldoutInAnimation, ShowOpenBetElements{true};
    Own<BoolModel> IsMaxBet, ShowMaxBetTooltip, ShowPaytableCTA;
    Own<BetLevelInfo> CurrentBetLevelInfo;
    Own<BoolModel> RankUpSequenceActive, RoomAwardsGoldTickets, PanelIsInteractive{true};
    Own<Vector3Model> GlobalPowerupPosition{0.0f, CURRENT_GLOBAL_POSITION, 0.0f};

    // Jackpots of the current bet and of the room.
    Own<BoolModel> JackpotEnabled, RoomJackpotEnabled, HasMultipleJackpotTiers;
    Own<StringModel> JackpotAmount, RoomJackpotAmount;
    Own<JackpotPatternModel> JackpotPattern, RoomJackpotPattern;
    Own<BoolModel> PlayMaxBetAnimation, PlayJackpotAnimation_MaxBet, PlayJackpotAnimation_NonMaxBet,
        PlayJackpotAnimation_Marquee;

private:
    const Ref<ProtoZidorBetLevel>& CurrentBet() const {
        return _unlockedBetLevels.at(static_cast<size_t>(BetLevel->Value()));
    }
    int32_t HighestBet() const { return static_cast<int32_t>(_unlockedBetLevels.size()) - 1; }
    bool HasFinishedTutorial() const { return !_choices || _choices->FTUEComplete(); }
    std::string BetPreference() const { return "last_bet_level_" + _adventurePoint->Proto()->Name(); }
    std::vector<SpendableAndAmount> GetBetOnCards(int32_t numCards) const;
    void Trigger(const char* action, const Value& param = {}) { _actionRegistry->TryTriggerAction(action, param); }

    // Choosing the bet.
    int32_t InitialBet() const;
    void SetBet(int32_t betLevel, const char* sound);
    void ShowBet();
    std::string NextBetRequirement() const; // empty if all bets are unlocked
    void ShowBetRewards() { CurrentBetLevelInfo->SetRewards(CurrentBet(), _room, Player()); }
    void UpdateInteractivity();
    void UpdateJackpots();
    void OnBetLevelChanged(ModelBase&, const std::string&);
    void OnIncreaseBet(const std::string&, const Value&);
    void OnDecreaseBet(const std::string&, const Value&);
    void OnSetMaxBet(const std::string&, const Value&);
    void OnEditBet(const std::string&, const Value&);
    void OnFinishBet(const std::string&, const Value&);
    void OnShowBetRewardTapTip(const std::string&, const Value& reward);
    Task<> AnimateInitialBet();
    bool ShouldShowMaxBetTooltip() const;
    Task<> ShowMaxBetTooltipWhenIdle();
    void OnHideMaxBetTapTip() { ShowMaxBetTooltip->Set(false); }

    void PublishDialogShown() const;

    // Choosing cards, closing the dialog and opening other dialogs.
    void OnCardOptionChosen(const Value& param);
    Task<> ChooseCards(Ref<CardSelectionOptionModel> option);
    void ShowPowerupRollDialog(int32_t numCards, const Ref<ProtoZidorBetLevel>& betLevel);
    void OnShowPowerupRollRecovery();
    void OnClose(const Value& cameraMove);
    void OnGoElsewhere() { Trigger("close_pre_zidor_room_quickly"); }
    void OnShowScoreboard();
    void OnShowPaytable();
    void OnPaytableClosed();
    void OnSetInteractive(bool isInteractive);
    void OnUpdatePips() { UpdateCollectionProgress(); }
    void OnRefreshStarInfoCTA() { UpdateStarsInfoCTA(); }
    void OnSetGlobalPowerupPosition() { GlobalPowerupPosition->Set(0, 0, 0); }
    void OnStarUpEventComplete(const StickerBookClosedOnStarUpEvent&);
    void OnContentChanged();
    Task<> CelebrateNewRooms();

    Ref<ProtoZidorRoom> _room;
    ShowPreZidorPlacement _placement = ShowPreZidorPlacement::Normal;
    std::vector<Ref<ProtoZidorBetLevel>> _unlockedBetLevels;
    int64_t _jackpotAmount = 999'999'999'999; // a placeholder until the amount is known
    std::optional<std::pair<int32_t, Ref<ProtoZidorBetLevel>>>
        _powerUpRollRecovery; // number of cards and bet of the last powerup roll
    TimeSpan _lastBetChange;
    bool _isFirstVisit = false;                     // true on the player's first visit, until the paytable is closed
    bool _hasMaxBetTooltip = false;                 // the tooltip was shown or will be shown soon
    bool _isLocked = false, _isCelebrating = false; // either one disables the panel
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
