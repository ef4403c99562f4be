#include "features/prebingo/PreZidorDataProvider.h"

#include "core/events/Publish.h"
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/prebingo/PrebingoPanel.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/downloads/DCCUpdateLocalEvent.h"
#include "game/liveevents/ScheduledEvent.h"
#include "game/zidor/ZidorRoom.h"
#include "game/zidor/content/ProtoPowerup.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/ui/actions/ActionParams.h"

namespace Brackwen::Client {

static constexpr int32_t ROOM_UNLOCK_CHECK_DELAY = 2000; // milliseconds

void PreZidorDataProvider::Describe(DescriptionOf<PreZidorDataProvider>& type) {
    using Self = PreZidorDataProvider;
    type.Base<CasinoDataProvider>();
    type.Constructor<>();
    QZ_EXPAND(QZ_EACH(QZ_RECORD_FIELD, RoomName, HostImg, BackgroundImg, CardSelection, BetLevel, BetString,
                      RewardString, NextBetOpens, AddBetInteractive, SubtractBetInteractive, FoldoutOutAnimation,
                      FoldoutInAnimation, ShowOpenBetElements, IsMaxBet, ShowMaxBetTooltip, ShowPaytableCTA,
                      CurrentBetLevelInfo, RankUpSequenceActive, RoomAwardsGoldTickets, PanelIsInteractive,
                      GlobalPowerupPosition, JackpotEnabled, RoomJackpotEnabled, HasMultipleJackpotTiers, JackpotAmount,
                      RoomJackpotAmount, JackpotPattern, RoomJackpotPattern, PlayMaxBetAnimation,
                      PlayJackpotAnimation_MaxBet, PlayJackpotAnimation_NonMaxBet, PlayJackpotAnimation_Marquee))
}

void PreZidorDataProvider::Initialize(const Ref<IIntent>& intent) {
    const auto opened = intent.As<PreZidorIntent>();
    if (!opened) return;
    const ProtoRef<ProtoZidorRoom> room = opened->ZidorRoomProto; // the room may have been patched since the last round
    _room = room ? room.Proto() : opened->ZidorRoomProto;
    _placement = opened->Placement;
    SetCasino(opened->AdventurePoint);
    _unlockedBetLevels = _adventurePoint->GetUnlockedBetLevels(_room);
    RoomName->Set(Translated(_room->FriendlyName));
    HostImg->Set(_room->HostImage);
    BackgroundImg->Set(_adventurePoint->Proto()->Background);
    BetLevel->Set(InitialBet());
    CardSelection->Init(_room, _adventurePoint, CurrentBet(), {Player(), _protoResolver, _panels});

    if (const auto& jackpot = _room->RoomJackpot; jackpot && jackpot->JackpotPattern)
        if (const auto amount = JackpotAmountOf(*jackpot, Player())) {
            RoomJackpotEnabled->Set(true);
            RoomJackpotAmount->Set(Format(DeviceCulture(), "{0:N0}", *amount));
            RoomJackpotPattern->SetPattern(jackpot->JackpotPattern.Proto());
        }
    HasMultipleJackpotTiers->Set(
        std::ranges::count_if(_room->BetLevels, [](const auto& level) { return !level->Jackpots.empty(); }) > 1);
    JackpotAmount->Set(Format(DeviceCulture(), "{0:N0}", _jackpotAmount));
    RoomAwardsGoldTickets->Set(std::ranges::any_of(_room->AvailablePowerups(), [](const auto& powerup) {
        return powerup.ProtoID() == HardCodedProtoIDs::Powerups::GoldTicket;
    }));
    ShowPaytableCTA->Set(_preferences->GetInt("has_seen_prebingo_paytable") != 1);
    ShowBet();
    UpdateInteractivity();
    Trigger("show_strip_scene");
    DeferredClient::ForgetTask(AnimateInitialBet());
}

void PreZidorDataProvider::OnAdd() {
    CasinoDataProvider::OnAdd();
    if (!_room) return;
    _actions.On(_actionRegistry, this,
                {{"card_select_option_chosen", &PreZidorDataProvider::OnCardOptionChosen},
                 {"Close", &PreZidorDataProvider::OnClose},
                 {"pre_zidor_show_scoreboard", &PreZidorDataProvider::OnShowScoreboard},
                 {"show_paytable", &PreZidorDataProvider::OnShowPaytable},
                 {"close_paytable", &PreZidorDataProvider::OnPaytableClosed},
                 {"set_pre_zidor_interactive", &PreZidorDataProvider::OnSetInteractive},
                 {"increase_bet", &PreZidorDataProvider::OnIncreaseBet},
                 {"decrease_bet", &PreZidorDataProvider::OnDecreaseBet},
                 {"set_max_bet", &PreZidorDataProvider::OnSetMaxBet},
                 {"edit_bet", &PreZidorDataProvider::OnEditBet},
                 {"finish_bet", &PreZidorDataProvider::OnFinishBet},
                 {"update_pips", &PreZidorDataProvider::OnUpdatePips},
                 {"show_bet_reward_tap_tip", &PreZidorDataProvider::OnShowBetRewardTapTip},
                 {"hide_max_bet_tap_tip", &PreZidorDataProvider::OnHideMaxBetTapTip},
                 {"refresh_star_info_cta", &PreZidorDataProvider::OnRefreshStarInfoCTA},
                 {"room_unlock_goto", &PreZidorDataProvider::OnGoElsewhere},
                 {"casino_unlock_goto", &PreZidorDataProvider::OnGoElsewhere},
                 {"SHOW_POWERUP_ROLL_RECOVERY_DIALOG", &PreZidorDataProvider::OnShowPowerupRollRecovery},
                 {"set_global_powerup_position", &PreZidorDataProvider::OnSetGlobalPowerupPosition}});
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, &PreZidorDataProvider::OnStarUpEventComplete});
    // Live events change the rewards of a bet, and may start or end while the dialog is open.
    _subscriber.SubscribeGlobal(
        Player()->EventDispatcher(),
        {this, [](PreZidorDataProvider& self, const ScheduledEventStartedEvent&) { self.ShowBetRewards(); }});
    _subscriber.SubscribeGlobal(
        Player()->EventDispatcher(),
        {this, [](PreZidorDataProvider& self, const ScheduledEventEndedEvent&) { self.ShowBetRewards(); }});
    _subscriber.SubscribeGlobal(
        Player()->EventDispatcher(),
        {this, [](PreZidorDataProvider& self, const DCC::Shared::DCCUpdateLocalEvent&) { self.OnContentChanged(); }});
    BetLevel->PropertyChanged.Add(WeakDelegate(this, &PreZidorDataProvider::OnBetLevelChanged));
    DeferredClient::ForgetTask(ShowMaxBetTooltipWhenIdle());
}

void PreZidorDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    BetLevel->PropertyChanged.RemoveAllOf(RefTo(this));
    CasinoDataProvider::OnRemove();
}

// Reloads the room after a content patch, because its prices may have changed. Keeps the player's bet.
void PreZidorDataProvider::OnContentChanged() {
    const auto room = _protoResolver->GetOrDefaultByID<ProtoZidorRoom>(_room->ProtoID());
    if (!room) return;
    _room = room;
    ShowBetLevelUnlock();
    CardSelection->Init(_room, _adventurePoint, CurrentBet(), {Player(), _protoResolver, _panels});
    ShowBet();
}

// On the player's first visit, marks the room as seen and opens the paytable.
void PreZidorDataProvider::MarkRoomAsSeen() {
    if (!_isFirstVisit) return;
    const auto seen = New<SeenRoomUnlockCmd>();
    seen->AdventurePointRef = _adventurePoint;
    seen->ZidorRoom = _room;
    seen->HasSeenCardSelectRoom = true;
    _commandDispatcher->Dispatch(seen);
    Trigger("show_paytable");
}

// On the first visit, OnPaytableClosed publishes the event instead, because the paytable would cover the tutorial's
// hints.
void PreZidorDataProvider::SendShowEvent() {
    const auto* state = _adventurePoint->ActiveZidorRooms.Find(_room);
    _isFirstVisit = state && !(*state)->HasSeenCardSelectRoom && !_room->SuppressUnlockCelebration;
    if (!_isFirstVisit) PublishDialogShown();
    _preferences->SetInt(RoomPreference(), _room->ProtoID());
}

void PreZidorDataProvider::OnPaytableClosed() {
    if (std::exchange(_isFirstVisit, false)) PublishDialogShown();
}

void PreZidorDataProvider::PublishDialogShown() const {
    PublishGlobal(Sim::ClientEventDomains::Presentation(), PreZidorDialogShown{_adventurePoint, _room});
}

std::vector<SpendableAndAmount> PreZidorDataProvider::GetBetOnCards(int32_t numCards) const {
    return _room->CostToPlay->GetCosts(New<ZidorCostContext>(numCards, CurrentBet(), Player()));
}

void PreZidorDataProvider::OnCardOptionChosen(const Value& param) {
    if (_dialogs && _dialogs->IsBlockingChoice()) return;
    if (const auto option = ModelParam<CardSelectionOptionModel>(param))
        DeferredClient::ForgetTask(ChooseCards(option));
    else
        QzLogger::LogError("PreZidorDataProvider", "Failed to determine the number of cards to play");
}

Task<> PreZidorDataProvider::ChooseCards(Ref<CardSelectionOptionModel> option) {
    _powerUpRollRecovery.reset();
    const int32_t cards = option->NumCards->Value();
    const StartZidorGameParam game{_adventurePoint, _room, cards, CurrentBet(), {}, GetBetOnCards(cards)};
    if (!option->Unlocked->Value() || !option->CanAfford->Value()) {
        Trigger("pre_zidor_not_enough_chips", game);
        co_return;
    }
    if (!_dialogs || Misc().IsMet(Misc().SkipPowerupRollExp, Player()))
        Trigger("start_zidor_game", game);
    else
        ShowPowerupRollDialog(cards, CurrentBet());
    if (_choices)
        co_await _choices->ReportCards(
            {std::string(_room->ProtoName()), cards, game.BetLevel, IsMaxBet->Value(), _jackpotAmount});
}

void PreZidorDataProvider::ShowPowerupRollDialog(int32_t numCards, const Ref<ProtoZidorBetLevel>& betLevel) {
    _powerUpRollRecovery = {numCards, betLevel};
    const auto roll = New<PowerupRollIntent>();
    roll->ZidorRoom = _room;
    roll->AdventurePoint = _adventurePoint;
    roll->NumCards = roll->CardValue = numCards;
    roll->BetLevel = betLevel;
    roll->CostToPlay = GetBetOnCards(numCards);
    _dialogs->ShowPowerupRolls(_room->PowerupRollPanelTemplate, roll);
}

void PreZidorDataProvider::OnShowPowerupRollRecovery() {
    if (!_powerUpRollRecovery) return OnSetInteractive(true);
    const auto [cards, betLevel] = *_powerUpRollRecovery;
    ShowPowerupRollDialog(cards, betLevel);
}

void PreZidorDataProvider::OnClose(const Value& cameraMove) {
    const auto panels = _panels.Lock();
    if (panels && IsUnderAnotherDialog(*panels)) return;
    // Actions that are triggered while this dialog closes are meant for the dialog in which the player picks a room.
    _actions.UnsubscribeAll();
    Trigger("leaving_pre_zidor_room");
    Trigger("close_pre_zidor_room");
    CameraMoveParam move{.Casino = _adventurePoint};
    if (_gearUtils->HasMultipleRooms(*_adventurePoint)) {
        move.CamZoomState = eCamZoomState::ZoomedInPartial;
        if (cameraMove.Is<CameraMoveParam>()) move.ZidorRoom = cameraMove.As<CameraMoveParam>().ZidorRoom;
    }
    Trigger("drevask_strip_camera_zoom_out", move);
}

void PreZidorDataProvider::OnShowScoreboard() {
    if (!_dialogs) return;
    const auto scoreboard = New<ScoreboardIntent>();
    scoreboard->Title = Translated(_room->FriendlyName);
    scoreboard->Subtitle = Translated("Top Winners");
    scoreboard->Scoreboards = {{Translated("Today"), _room->GetTodayScoreboardName(*Player()), 10},
                               {Translated("Yesterday"), _room->GetYesterdayScoreboardName(*Player()), 10}};
    _dialogs->ShowScoreboard(scoreboard);
}

void PreZidorDataProvider::OnShowPaytable() {
    if (!_dialogs) return;
    _preferences->SetInt("has_seen_prebingo_paytable", 1);
    ShowPaytableCTA->Set(false);
    ShowPaytable(_room);
}

void PreZidorDataProvider::OnSetInteractive(bool isInteractive) {
    _isLocked = !isInteractive;
    UpdateInteractivity();
}

void PreZidorDataProvider::UpdateInteractivity() {
    const bool isInteractive = !_isLocked && !_isCelebrating && !RankUpSequenceActive->Value();
    PanelIsInteractive->Set(isInteractive);
    SubtractBetInteractive->Set(isInteractive && BetLevel->Value() > 0);
    AddBetInteractive->Set(isInteractive && BetLevel->Value() < HighestBet());
    NextBetOpens->Set(BetLevel->Value() < HighestBet() ? "" : NextBetRequirement());
}

void PreZidorDataProvider::InitRankUpSequence() {
    RankUpSequenceActive->Set(true);
    UpdateCollectionProgress();
    Trigger("show_adventure_point_rank_up");
    UpdateInteractivity();
}

void PreZidorDataProvider::FinishRankUpSequence() {
    RankUpSequenceActive->Set(false);
    Trigger("drevask_strip_building_updated");
    UpdateInteractivity();
}

void PreZidorDataProvider::OnStarUpEventComplete(const StickerBookClosedOnStarUpEvent&) {
    if (!_adventurePoint->LatestUnseenRoomUnlocks().empty()) DeferredClient::ForgetTask(CelebrateNewRooms());
}

Task<> PreZidorDataProvider::CelebrateNewRooms() {
    _isCelebrating = true;
    UpdateInteractivity();
    co_await _sequencer->ScaledDelay(ROOM_UNLOCK_CHECK_DELAY);
    Trigger("check_for_room_unlock_popup");
    Trigger("star_event_complete");
    _isCelebrating = false;
    UpdateInteractivity();
}

} // namespace Brackwen::Client
