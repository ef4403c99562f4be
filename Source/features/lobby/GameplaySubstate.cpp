#include "features/lobby/GameplaySubstate.h"

#include "core/hashing/FNVHasher.h"
#include "core/logging/QzLogger.h"
#include "engine/device/Files.h"
#include "features/awards/AwardsDataProvider.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/HardCodedStrings.h"
#include "game/MetaSimulation.h"
#include "game/offers/OfferTrigger.h"
#include "game/player/Player.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/zidor/meta/AwardLoot.h"
#include "game/zidor/meta/AwardLootScriptedGame.h"
#include "game/zidor/round/RoundCommands.h"
#include "runtime/IsCausedBy.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/IGameRestart.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/navigation/TemporaryDataStoreService.h"
#include "screens/ui/effects/FlyoffManager.h"
#include "session/diagnostics/ExceptionManager.h"
#include "session/rounds/LocalRoom.h"
#include "session/rounds/RoundResults.h"

namespace Brackwen::Client {

namespace Strings = HardCodedProtoIDs::Strings;

static constexpr const char* cChannel = "GameplaySubstate";

GameplaySubstate::GameplaySubstate(const Ref<Container>& services)
    : _services(services), _ui(services->Resolve<UIManager>().Get()),
      _round(services->Resolve<ISimulationProvider<Sim::ZidorSim>>()),
      _sequencer(services->Resolve<DeferredClient::ISequencer>()),
      _commands(services->Resolve<DeferredClient::CommandDispatcher>()), _games(services->Resolve<IZidorGameService>()),
      _presentation(services->Resolve<ZidorRoomPresentation>()),
      _panels(New<BrackwenPanelGroup>(Hashing::HashingExt::FNVHash(cChannel))) {
    services->Inject(*_panels);
    _panels->AddPanels({{"ZidorRoomDialog"}});
}

// Returns whether the player has won anything. Players who left before their first daub win nothing, so they see a
// notice about the missed round instead of the awards.
static bool HasWon(const RewardsReportGenerated& round) {
    const auto isAny = [](const GeneratedLoot& loot) { return loot.WholeAmount() > 0; };
    return !round.LootContainers.empty() || std::ranges::any_of(round.AllZidorLoot, isAny);
}

void GameplaySubstate::StartListening() {
    const auto& presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, [this](const ZidorSimInitialized&) {
        _sequencer->RunUnsequenced([self = RefTo(this)] { return self->OpenRoom(); });
    });
    _subscriber.SubscribeGlobal(presentation, [this](const ZidorRoundEndEvent& end) {
        _sequencer->RunUnsequenced([self = RefTo(this), end] { return self->OnRoundEnd(end); });
    });
    const auto player = _services.Lock()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    _subscriber.SubscribeGlobal(player->EventDispatcher(), [this](const RoundRefundedEvent&) {
        Trigger("update_hud_resources_instant");
        ShowNotice(Strings::ZidorRefundedTitle, Strings::ZidorRefundedMessage, BuiltInLocStrings::OK, {});
    });
    _subscriber.SubscribeGlobal(player->EventDispatcher(), [this](const RewardsReportGenerated& round) {
        const auto preferences = _services.Lock()->Resolve<Engine::Preferences>();
        const std::string& session = round.EndOfGame->RoomData.SessionID;
        const auto isStoredAs = [&](const char* key) { return session == preferences->GetText(key); };
        if (!HasWon(round) && !isStoredAs("left_round") && !isStoredAs("awarded_round"))
            ShowNotice(Strings::ZidorMissedTitle, Strings::ZidorMissedMessage, BuiltInLocStrings::OK, {});
    });
    _actions.On(_ui->UIActionRegistry, "awards_over", this, &GameplaySubstate::OnAwardsOver);
}

void GameplaySubstate::StopListening() {
    ShutdownZidorRoom();
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
}

void GameplaySubstate::ShutdownZidorRoom() {
    if (!std::exchange(_isLoaded, false)) return;
    _presentation->ShutdownZidorRoomScene();
    _ui->DataProvidingService->RemoveDataProvider(std::exchange(_room, nullptr));
}

Task<> GameplaySubstate::LoadRoom() {
    std::vector<Task<>> loading;
    for (const Ref<ILoadTask>& load : _presentation->GetLoadTasks()) loading.push_back(load->Load([](ILoadTask&) {}));
    co_await WhenAll(std::move(loading));
    _isLoaded = true;
}

Task<> GameplaySubstate::OpenRoom() {
    _report.emplace(Round(), _services.Lock()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim());
    if (!_isLoaded) {
        co_await LoadRoom();
        // If the device was busy or asleep while the room was loading, the player's simulation has fallen behind the
        // room's, and nothing else has corrected that yet.
        DeferredClient::ForgetTask(_games->ResyncTimeAsync(_games->cRoomTimeout));
    }
    for (const char* action : {"enter_zidor_room", "close_pre_zidor_room_quickly", "hide_strip_scene"}) Trigger(action);
    _presentation->ActivateZidorScene();
    if (_room) {
        _room->Reinitialize();
    } else {
        _room = _services.Lock()->Create<ZidorRoomDataProvider>();
        _room->Initialize(nullptr);
        _ui->DataProvidingService->AddDataProvider(_room);
    }
    co_await Yield();
    if (!Round()->HasConnection()) RunOfflineZidorRoom(*Round()->RoomSim(), LCGRandom::NewSeed());
    const Ref<MetaSimulation> sim = _services.Lock()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    const auto join = New<Vintrel::Sim::ZidorSim::JoinRoomCmd>();
    join->PlayerName = sim->Player()->Name();
    co_await _commands->CheckAndDispatchAsync(join);
    if (const auto flyoffs = _services.Lock()->TryResolve<FlyoffManager>())
        flyoffs->PreloadPools({"Flyoffs/GenericFlyoff"}, 6);
    _panels->Show();
    co_await _sequencer->ScaledDelay(100);
    Trigger("hide_ball_loading");
    Trigger("send_performance_metric");
}

Task<> GameplaySubstate::OnRoundEnd(ZidorRoundEndEvent end) {
    const Ref<Sim::ZidorSim> round = Round();
    const auto room = round->RoomSim()->Proto();
    using Store = TemporaryDataStoreService;
    if (_report)
        _report->End(end, *_commands,
                     _services.Lock()->Resolve<Store>()->GetData<std::vector<SpendableAndAmount>>(
                         Store::PREVIOUS_BET_SPEND_AMOUNT_DATA_KEY));
    _report.reset();
    const Task<Ref<RewardsReport>> collecting = CollectRewards(round, end.UserExit);
    co_await collecting.End();
    if (collecting.HasFailed())
        _services.Lock()->Resolve<ExceptionManager>()->HandleException(collecting.Failure(),
                                                                       ExceptionPresentation::Minor);
    const Ref<RewardsReport> report = collecting.HasSucceeded() ? collecting.Result() : nullptr;

    const Task<> timeout = _sequencer->ScaledDelay(TimeSpan::FromSeconds(end.UserExit ? 0 : cRoundEndTimeout));
    const auto hasEffects = [&] { return _room && _room->SingleRoomZidor() > 0; };
    while (hasEffects() && !timeout.HasEnded()) co_await Yield();
    if (hasEffects() && !end.UserExit)
        QzLogger::LogError(cChannel, "{0} :: OnZidorRoundEndEvent :: has been timeout SingleRoomZidor {1}", cChannel,
                           _room->SingleRoomZidor());
    co_await _sequencer->ScaledDelay(TimeSpan::FromSeconds(room->RoundEndDisableZidorRoomBufferTimeSeconds));
    Trigger("hide_zidor_room");
    if (report && report->IsValid) {
        // Waits for notices about earlier rounds, because their winnings are paid together with this round's.
        while (_ui->StackPanelManager->HasAnyActivePanelAtLayers({{UILayerId::GlobalPopupLayer}})) co_await Yield();
        ShowAwards(*round, report);
    } else if (end.UserExit || (report && report->IsRefunded)) {
        OnAwardsOver();
    } else {
        co_await ShowMissingResultsNotice();
    }
}

// Ends the round. An offline round's results are saved before they are paid out. If the disk is full, the player can
// free up space and retry.
Task<> GameplaySubstate::EndGame() {
    const auto exceptions = _services.Lock()->Resolve<ExceptionManager>();
    for (;;) {
        const Task<> end = _games->EndGameAsync();
        co_await end.End();
        if (!IsCausedBy<Engine::UnwritableFileException>(end.Failure())) co_return co_await end;
        co_await exceptions->WaitUntilNotShowing();
        const TaskCompletionSource<> retry;
        exceptions->HandleException(end.Failure(), ExceptionPresentation::RetryOrExit,
                                    {.Retry = [retry] { retry.TrySetResult(); }});
        co_await retry.GetTask();
    }
}

// Returns null if the results aren't available. The rewards are then paid together with those of the next round.
Task<Ref<RewardsReport>> GameplaySubstate::CollectRewards(Ref<Sim::ZidorSim> round, bool hasLeft) {
    const auto sim = _services.Lock()->Resolve<ISimulationProvider<MetaSimulation>>()->Sim();
    const std::string session = round->RoomSim()->SessionID();
    const auto scripted = round->RoomSim()->ProtoScriptedGame();
    const Ref<Sim::EndOfGameMessage> result = scripted ? round->GetEndOfGameMessageForOffline(round.Get()) : nullptr;
    co_await EndGame();
    const TimeSpan patience = TimeSpan::FromSeconds(hasLeft ? 2 : 15);
    if (!scripted) {
        QzLogger::LogWarning(cChannel, "Querying for a ZidorGameResults message, user exit: {0}", hasLeft);
        const Task<bool> check = _games->CheckEndOfGameAsync(sim->Player()->QzID(), session, patience);
        if (hasLeft) // waits only briefly, because the connection may be lost
            co_await DeferredClient::WithTimeout(*_services.Lock()->Resolve<IClock>(), check,
                                                 patience + TimeSpan::FromSeconds(1), [] {});
        const bool isFound = (!hasLeft || check.HasEnded()) && co_await check;
        QzLogger::LogWarning(cChannel, isFound ? "Message found" : "Query completed without success");
        if (!isFound) {
            QzLogger::LogWarning(cChannel, "CheckMessageReady did not find the rewards data");
            co_return nullptr;
        }
        // The client may restart after a long pause. The restart must happen before the winnings are paid, because the
        // restarted client doesn't show winnings that were already paid.
        while (_services.Lock()->Resolve<IGameRestart>()->MightRestart()) co_await Yield();
    }
    // Marks the round as awarded, so the player doesn't also see a notice about a missed round.
    _services.Lock()->Resolve<Engine::Preferences>()->SetText("awarded_round", session);
    const auto report = New<RewardsReport>(session, sim->EventDispatcher());
    report->HasLeft = hasLeft;
    if (scripted) {
        const auto award = New<AwardLootScriptedGameCmd>();
        award->ProtoScriptedGame = scripted;
        award->EndOfGameMessage = result;
        co_await _commands->CheckAndDispatchAsync(award);
        // Earlier rounds may still have unpaid winnings. If the server doesn't answer, they are paid later.
        const Task<bool> hasUnpaidRounds =
            RoundResults::HaveAnyArrived(_services.Lock()->Resolve<SharedValueFetcher>(), sim->Player()->QzID());
        co_await hasUnpaidRounds.End();
        if (!hasUnpaidRounds.HasSucceeded() || !hasUnpaidRounds.Result()) co_return report;
    }
    co_await _commands->CheckAndDispatchAsync(New<AwardLootCmd>());
    co_return report;
}

void GameplaySubstate::ShowAwards(const Sim::ZidorSim& round, const Ref<RewardsReport>& report) {
    Trigger("gameplay_state_updated_reward_report", report);
    const auto intent = New<AwardsIntent>();
    intent->ProtoRoom = round.RoomSim()->Proto();
    intent->ZidorCards = {round.GetZidorCards().begin(), round.GetZidorCards().end()};
    intent->Report = report;
    intent->BetLevel = round.BetLevel().Proto();
    _ui->StackPanelManager->ActivatePanel(intent->ProtoRoom->AwardsDialogTemplate, UILayerId::LocalPopupLayer,
                                          {{&TypeOf<AwardsDataProvider>(), intent}});
}

Task<> GameplaySubstate::ShowMissingResultsNotice() {
    QzLogger::LogError(cChannel, "No rewards report found! Skipping rewards dialog.");
    const Ref<Container> services = _services.Lock();
    // If an error message is open, it comes first, because it may already explain the problem.
    co_await services->Resolve<ExceptionManager>()->WaitUntilNotShowing();
    Sim::BrackwenTelemetry::Emit(services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim()->TelemetryReceiver(),
                                 TelemetryType::LostConnection, {{"loss_type", "end game results"}});
    ShowNotice(Strings::EndGameDataMissingTitle, Strings::EndGameDataMissingMessage, BuiltInLocStrings::RESET,
               [services = _services] { services.Lock()->Resolve<IGameRestart>()->RestartApp(); });
}

void GameplaySubstate::ShowNotice(int32_t title, int32_t message, const Ref<LocalizedString>& button,
                                  std::function<void()> then) {
    const auto content = _services.Lock()->Resolve<IProtoResolver>();
    _ui->StackPanelManager->ActivateGenericMessageBox(
        UILayerId::GlobalPopupLayer, TextIn(*content, title), TextIn(*content, message), false,
        StackInsertPosition::Active,
        {{.ButtonText = TextOf(button),
          .ButtonCallback = std::move(then),
          .ButtonTransition = GenericMessageBoxOption::Transition::CloseWithoutAction,
          .IsDefaultAction = true,
          .IsPressedByBack = true}});
}

// Returns the triggers of offers for players who have just played with four cards.
static std::vector<EnumTriggerType> PopupMomentsAfter(const ZidorRoomDataProvider* room) {
    using enum Sim::Proto::EnumTriggerType;
    if (!room || room->MyCardCount->Value() != 4) return {};
    if (room->DaubHintsActive->Value()) return {Exit4cardGame};
    return {Exit4cardGame, FourCardNoDaubHint};
}

// Called at the end of every round from which the player returns to the lobby, with or without awards.
void GameplaySubstate::OnAwardsOver() {
    const Ref<Container> services = _services.Lock();
    const auto audio = services->Resolve<QzAudioManager>();
    audio->PostEvent("Stop_ambience_crowd_chatter");
    audio->SetMusic(
        services->Resolve<IProtoResolver>()->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc)->MusicLobby);
    Trigger("close_awards_dialog");
    _panels->Hide();
    Trigger("leaving_zidor_room", PopupMomentsAfter(_room.Get()));
}

} // namespace Brackwen::Client
