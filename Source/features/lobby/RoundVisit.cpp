// The part of CasinoVisit that takes the player from card selection into a round, and back.
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/Screen.h"
#include "features/events/EventPageDataProvider.h"
#include "features/lobby/CasinoVisit.h"
#include "features/room/BallTransitionDataProvider.h"
#include "features/stickers/PostGameStickerBookDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/liveevents/EventScheduler.h"
#include "game/loot/LootContainers.h"
#include "game/offers/OfferTrigger.h"
#include "game/powerups/PowerupBundles.h"
#include "game/quests/StickerCollections.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/content/ProtoScriptedZidorGame.h"
#include "game/zidor/meta/GameChoices.h"
#include "game/zidor/meta/StartGame.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/navigation/TemporaryDataStoreService.h"
#include "screens/ui/toasts/ToasterManager.h"
#include "session/commands/CommandBatch.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using namespace Sim::Proto::HardCodedProtoIDs;
using DeferredClient::CommandDispatcher;

static Ref<ProtoMiscellaneous> MiscIn(Container& services) {
    return services.Resolve<IProtoResolver>()->GetByID<ProtoMiscellaneous>(Misc);
}

// Does nothing if a round has already started (for example, after a double tap), or if a link has taken the player away
// from card selection.
void CasinoVisit::OnStartGame(const Value& game) {
    if (!game.Is<StartZidorGameParam>() || !IsChoosingCards() || IsInRound() || IsRoundHosted()) return;
    _isMatchMaking = true;
    DeferredClient::ForgetTask(StartGame(game.As<StartZidorGameParam>()));
}

Ref<StartZidorGameCmd> CasinoVisit::CreateStartCommand(const StartZidorGameParam& wanted) const {
    const Ref<ProtoZidorRoom>& room = wanted.ZidorRoomProto;
    auto start = New<StartZidorGameCmd>();
    start->NumCards = wanted.NumCards;
    start->BetLevel = wanted.BetLevel;
    start->BonusPowerupIndex = room->PowerupRollSettings ? room->PowerupRollSettings->MaxPowerups - 1 : -1;
    start->Proto = room;
    start->AdventurePoint = wanted.AdventurePoint;
    if (!wanted.PowerupBundleIndex) {
        start->Powerups = MiscIn(*_services.Lock())->PreselectedPowerups;
    } else if (const Ref<Sim::ZidorRoom>* activeRoom = wanted.AdventurePoint->ActiveZidorRooms.Find(room)) {
        const auto bundles =
            (*activeRoom)->RoomPowerups->GetPowerupsBundles(wanted.NumCards, room->GetPowerupsSplitByCard(Sim()));
        if (!bundles.empty()) start->Powerups = bundles.at(static_cast<size_t>(*wanted.PowerupBundleIndex))->Powerups;
    }
    return start;
}

// Returns the first scripted game that has enough cards and whose requirement the player meets, or null if there is
// none.
static Ref<ProtoScriptedZidorGame> FindScriptedGame(const StartZidorGameParam& wanted, const Ref<MetaSimulation>& sim) {
    for (const auto& game : wanted.ZidorRoomProto->ScriptedZidorGames)
        if (std::ssize(game->ZidorCardNumbers) >= wanted.NumCards &&
            (!game->Requirement || game->Requirement->CheckRequirements(New<MetaSimContext>(sim))))
            return game.Proto();
    return nullptr;
}

Task<> CasinoVisit::StartGame(StartZidorGameParam wanted) {
    const Ref<Container> services = _services.Lock();
    wanted.AdventurePoint = LatestVersionOf(wanted.AdventurePoint);
    Trigger("send_performance_metric");
    services->Resolve<ToasterManager>()->PauseToasters(RefTo(this));
    _popups->Lobby()->Rewards->Forget(); // the rewards of earlier rounds are paid with this round
    const auto scripted = FindScriptedGame(wanted, Sim());
    const Task<bool> starting = FindRoom(wanted, scripted);
    co_await starting.End();
    if (starting.HasFailed())
        services->Resolve<ExceptionManager>()->HandleException(starting.Failure(), ExceptionPresentation::Minor);
    _isInRound = starting.HasSucceeded() && starting.Result();
    _isMatchMaking = false;
    Trigger("set_pre_zidor_interactive", true);
    co_await (_isInRound ? OnRoundStarted(wanted, scripted) : OnStartFailed());
    services->Resolve<QzAudioManager>()->StopAmbience();
}

Task<bool> CasinoVisit::FindRoom(const StartZidorGameParam& wanted, Ref<ProtoScriptedZidorGame> scripted) {
    const Ref<Container> services = _services.Lock();
    Trigger("set_pre_zidor_interactive", false);
    Trigger("show_ball_loading", LoadingMessages::Waiting_For_Players);
    const auto bet = New<SetPreviousBetLevelCmd>();
    bet->AdventurePoint = wanted.AdventurePoint;
    bet->BetLevel = wanted.BetLevel;
    // An unchanged bet isn't sent again, because the search for a room waits until the server has all commands.
    if (bet->BetLevel != wanted.AdventurePoint->PreviousBetLevel) co_await DispatchIfPossible(bet);
    services->Resolve<QzAudioManager>()->PostEvent(MiscIn(*services)->StopPreZidorAmbience);
    co_return co_await services->Resolve<IZidorGameService>()->StartGameAsync(CreateStartCommand(wanted),
                                                                              std::move(scripted));
}

Task<> CasinoVisit::OnRoundStarted(const StartZidorGameParam& started, Ref<ProtoScriptedZidorGame> scripted) {
    const Ref<Container> services = _services.Lock();
    _lastPlayed = started.AdventurePoint;
    _room = started.ZidorRoomProto;
    RememberStickers();
    if (!started.CostToPlay.empty())
        services->Resolve<TemporaryDataStoreService>()->SetData(
            TemporaryDataStoreService::PREVIOUS_BET_SPEND_AMOUNT_DATA_KEY, started.CostToPlay);
    Screen::Of(*_ui).Input.TakesSeveralFingers = MiscIn(*services)->ZidorRoomMultitouchEnabled;
    Trigger("started_zidor_game", ActionParams{_lastPlayed, _room});
    Trigger("update_hud_resources_instant");
    ShowHud(false, false);
    if (scripted) {
        const auto mark = New<MarkScriptedGameInProgressCmd>();
        mark->ProtoScriptedGame = scripted;
        co_await DispatchIfPossible(mark);
    }
    const auto clear = New<ClearPowerupBundleCmd>();
    clear->AdventurePoint = _lastPlayed;
    clear->ZidorRoom = _room;
    clear->NumCards = started.NumCards;
    co_await DispatchIfPossible(clear);
    services->Resolve<CommandBatch>()->FlushPendingBatch(); // later commands wait for the round's end
}

Task<> CasinoVisit::OnStartFailed() {
    const Ref<Container> services = _services.Lock();
    const auto end = New<EndZidorGameCmd>();
    if (services->Resolve<CommandDispatcher>()->CanExecuteCommand(*end)) co_await DispatchIfPossible(end);
    Trigger("hide_ball_loading");
    if (IsChoosingCards()) ReopenDialogs(); // the room may have closed
    if (IsChoosingCards()) services->Resolve<QzAudioManager>()->PostEvent(MiscIn(*services)->PreZidorAmbience);
    services->Resolve<ToasterManager>()->ResumeToasters(RefTo(this));
    const auto content = services->Resolve<IProtoResolver>();
    // If another message box already explains the reason, this one opens after it.
    _ui->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, TextIn(*content, Strings::ZidorJoinFailedTitle),
        TextIn(*content, Strings::ZidorJoinFailedMessage), false, StackInsertPosition::NextInLine,
        {{.ButtonText = TextOf(BuiltInLocStrings::OK),
          .ButtonTransition = GenericMessageBoxOption::Transition::CloseWithoutAction,
          .IsDefaultAction = true}});
    PublishGlobal(Sim::ClientEventDomains::Presentation(), FailToStartZidor{});
    QzLogger::LogNormal("PreZidorDataProvider", "Failed to start the bingo game!");
}

void CasinoVisit::RememberStickers() {
    _stickersBefore.Clear();
    if (const auto collection = _lastPlayed->CurrentStickerCollection())
        for (const auto& [sticker, required] : collection->StickerSet)
            _stickersBefore[sticker.Proto()] = _popups->Lobby()->Services.AmountOf(sticker->ProtoResource.ProtoID());
}

void CasinoVisit::OnRewardsReport(const Value& report) {
    _report = report.Is<RewardsReport>() ? report.As<Ref<RewardsReport>>() : nullptr;
}

// Shows the new stickers before the player returns to the lobby: first those of a live event, then the casino's. After
// that, the action "check_for_room_unlock_popup" ends the round.
void CasinoVisit::OnLeaveRound(const Value& moments) {
    if (_isOnEventPage) return; // triggered again by a second tap
    if (!ShowCompletedEventCollection() && !ShowNewStickers()) EndRound();
    using Moments = std::vector<EnumTriggerType>;
    if (!moments.Is<Moments>()) return;
    for (const auto moment : moments.As<Moments>())
        Trigger(moment == EnumTriggerType::FourCardNoDaubHint ? "four_card_no_daub_hint" : "exit_4_card_game");
}

// Returns false if no event in the room has a complete collection.
bool CasinoVisit::ShowCompletedEventCollection() {
    if (!_report || !_room) return false;
    const auto events = Sim()->EventScheduler()->GetActiveEventsIn(_room);
    const auto completed = std::ranges::find_if(events, [this](const Ref<ScheduledEvent>& event) {
        const auto collection = event->CurrentStickerCollection();
        return collection && collection->IsCollectionCompleted(Sim());
    });
    if (completed == events.end()) return false;
    const auto event = *completed;
    const auto onClosed = [self = WeakTo(this)] {
        const Ref<CasinoVisit> visit = self.Lock();
        if (visit) visit->_sequencer->RunUnsequenced([visit] { return visit->OnEventPageClosed(); });
    };
    Trigger("update_hud_resources_instant"); // the HUD above the page shows the round's winnings
    Trigger("event_show_main_page", EventPopupParam{event, EventPageIntent::cPostGame, onClosed});
    _isOnEventPage = _ui->StackPanelManager->IsPanelActive(PageOf(event));
    return _isOnEventPage;
}

// Waits until the player has opened any prize box won on the event page, then shows the new stickers or ends the round.
Task<> CasinoVisit::OnEventPageClosed() {
    while (_popups->IsHeld()) co_await Yield();
    _isOnEventPage = false;
    if (!ShowNewStickers()) EndRound();
}

// If the casino has stickers to collect, shows the contents of the round's chests and of chests left over from an ended
// event. Prize boxes stay closed until the player is back in the lobby.
bool CasinoVisit::ShowNewStickers() {
    const auto report = std::exchange(_report, nullptr);
    const auto collection = _lastPlayed ? _lastPlayed->CurrentStickerCollection() : nullptr;
    if (!collection || !report || report->Awards.LootContainers.empty()) return false;
    const auto isSticker = [&](const GeneratedLoot& loot) {
        return std::ranges::any_of(collection->StickerSet, [&](const auto& entry) {
            return entry.first->ProtoResource.ProtoID() == loot.Proto.ProtoID();
        });
    };
    const auto intent = New<PostGameStickerBookIntent>();
    intent->AdventurePoint = _lastPlayed;
    for (const auto& chest : Sim()->PendingLootContainers)
        for (const GeneratedLoot& loot : chest)
            if (loot.Type != LootType::PrizeBox)
                (isSticker(loot) ? intent->Stickers : intent->AlsoFound).push_back(loot);
    intent->Stickers = Sim::AggregateLoot(intent->Stickers);
    intent->AlsoFound = Sim::AggregateLoot(intent->AlsoFound);
    intent->StickerStartAmounts = _stickersBefore;
    intent->ExcessLootGrants = report->ExcessLootGrants;
    // The round ends when the book is closed, no matter how.
    const auto endRound = [self = WeakTo(this)] {
        if (const Ref<CasinoVisit> visit = self.Lock()) visit->EndRound();
    };
    const int32_t book = _ui->StackPanelManager->Open<PostGameStickerBookDataProvider>(
        intent, StackInsertPosition::NextInLine,
        [endRound](BrackwenStackedPanel& panel) { panel.CloseAction = endRound; });
    if (book == BrackwenStackPanelManager::cNotOpened) return false;
    ShowHud(true, false);
    DeferredClient::ForgetTask(DispatchIfPossible(New<ClearPendingLootContainersCmd>()));
    return true;
}

// Does nothing while a round is running, because other screens also trigger this action when there are new rooms.
void CasinoVisit::EndRound(const Value&) {
    if (IsRoundHosted()) return;
    if (std::exchange(_isInRound, false))
        _sequencer->RunUnsequenced([self = RefTo(this)] { return self->ReturnToLobby(); });
}

Task<> CasinoVisit::ReturnToLobby() {
    const int32_t move = ++_lastMove;
    Trigger("show_ball_loading", LoadingMessages::Wrapping_Up_Results);
    co_await _sequencer->ScaledDelay(1000);
    Screen::Of(*_ui).Input.TakesSeveralFingers = MiscIn(*_services.Lock())->TerritoryMultitouchEnabled;
    Trigger("hide_zidor_room_scene");
    Trigger("update_hud_resources_instant");
    co_await Yield();
    Trigger("show_strip_scene");
    co_await Yield(); // otherwise, the loading screen would fade out before the city is rendered
    Trigger("hide_ball_loading");
    ShowHud(true, true);
    _services.Lock()->Resolve<ToasterManager>()->ResumeToasters(RefTo(this));
    _services.Lock()->Resolve<TemporaryDataStoreService>()->SetData(
        TemporaryDataStoreService::WAITING_FOR_CHECK_NEW_SEASON, true);
    _isBackFromRound = _hasWaitingPopups = true;
    Trigger("return_from_game");
    if (!_lastPlayed || _popups->IsPopupQueueActive() || move != _lastMove) co_return;
    if (_room)
        ShowCardSelectDialog(_lastPlayed, _room, ShowPreZidorPlacement::AfterZidorGame);
    else
        ShowRoomSelectDialog(_lastPlayed);
}

void CasinoVisit::OnShowBallLoading(const Value& message) {
    const Ref<Container> services = _services.Lock();
    services->Resolve<QzAudioManager>()->PostEvent("Play_ui_match_balls_appear");
    static constexpr int32_t cTexts[] = {LoadingMessageDefault, LoadingMessageWaiting, LoadingMessageWrapping};
    const auto intent = New<BallTransitionIntent>();
    if (message.Is<LoadingMessages>())
        intent->LoadingText =
            TextIn(*services->Resolve<IProtoResolver>(), cTexts[static_cast<size_t>(message.As<LoadingMessages>())]);
    if (intent->LoadingText.empty()) intent->LoadingText = Translated("Loading...");
    _ballLoading = _ui->StackPanelManager->Open<BallTransitionDataProvider>(intent);
}

void CasinoVisit::OnHideBallLoading(const Value&) {
    if (_ballLoading == BrackwenStackPanelManager::cNotOpened) return;
    _services.Lock()->Resolve<QzAudioManager>()->PostEvent("Play_ui_match_balls_fall");
    _ui->StackPanelManager->DeactivatePanel(UILayerId::LoadingScreenLayer,
                                            std::exchange(_ballLoading, BrackwenStackPanelManager::cNotOpened));
}

} // namespace Brackwen::Client
