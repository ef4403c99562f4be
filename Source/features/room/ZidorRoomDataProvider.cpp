#include "features/room/ZidorRoomDataProvider.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/Screen.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/powerups/GlobalPowerups.h"
#include "game/zidor/content/SingleItemRooms.h"
#include "game/zidor/content/ZidorAwards.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/navigation/TerritorySubstate.h"
#include "simulation/commands/FailureHandlers.h"

namespace Brackwen::Client {

MODELS(ZidorRoomModels, BrackwenDataProviderBase, PowerupButtonState, PowerupCards, UsedPowerupCard, PowerupName,
       PowerupEnergy, PowerupEnergyCount, EnergyToUsePowerupCount, PowerupCooldown, IsBonusPowerup, ShowPowerupCTA,
       DaubHintsActive, AutoDaubActive, EventBoostActive, PassPointBoostActive, EventBoostImage, PassPointBoostImage,
       ShowEventLootTable, EventLootTableIcon, Cards, MyCardCount, CurrentCardPage, ShowCardSwapButton,
       ShowSingleCardSwapButton, ShowCardSwapCTA, ShowDaubCTA, IsSingleRoom, ShowWaitingUI, ShowIntroSequence,
       EnableBackButton, RoundOver, IsScriptedGame, RemainingWaitTime, ShowDialog, BallTrayTemplate, WaitingTemplate,
       RoundOverTemplate, IntroSequenceTemplate, EventRoundelTemplate, BingosRemaining, TotalPlayerCount,
       TotalCardCount, CardsLabel, OpponentZidorCall, Jackpots, ZidorGameConnection, CheatPowerUpState)

void ZidorRoomDataProvider::Describe(DescriptionOf<ZidorRoomDataProvider>& type) {
    using Self = ZidorRoomDataProvider;
    type.Base<ZidorRoomModels>();
    type.Constructor<>();
    type.Injects(&Self::_actionRegistry, &Self::_commandDispatcher, &Self::_zidorService, &Self::_zidorSimProvider,
                 &Self::_metaSimProvider, &Self::_protoResolver, &Self::_sequencer, &Self::_clock, &Self::_preferences,
                 &Self::_audio, &Self::_panels)
        .InjectsIfThere(&Self::_ui, &Self::_connectivityDialogs, &Self::_players, &Self::_rateUsManager,
                        &Self::_telemetry, &Self::_config);
}

void ZidorRoomDataProvider::OnAdd() {
    _actions.On(_actionRegistry, this,
                {{"toggle_swap_zidor_cards", &ZidorRoomDataProvider::OnToggleSwapZidorCards},
                 {"opponent_called_zidor", &ZidorRoomDataProvider::OnOpponentCalledZidor},
                 {"opponent_call_animation_finished", &ZidorRoomDataProvider::OnOpponentCallAnimationFinished},
                 {"exit_zidor", &ZidorRoomDataProvider::OnExitZidor},
                 {"activate_powerup", &ZidorRoomDataProvider::OnActivatePowerup},
                 {"show_powerup_tap_tip", &ZidorRoomDataProvider::OnShowPowerupTaptip},
                 {"DEBUG_toggle_daub_cheat", &ZidorRoomDataProvider::OnToggleDaubCheat},
                 {"DEBUG_catch_up", &ZidorRoomDataProvider::OnDebugCatchUpCheat},
                 {"DEBUG_end_game", &ZidorRoomDataProvider::OnDebugEndGameCheat},
                 {"DEBUG_test_zidor_game_error", &ZidorRoomDataProvider::OnDebugTestZidorGameError},
                 {"hide_zidor_room", &ZidorRoomDataProvider::OnHideZidorRoom},
                 {"spawn_board_powerup", &ZidorRoomDataProvider::OnSpawnBoardPowerup},
                 {"daub_place_complete", &ZidorRoomDataProvider::OnDaubPlaceComplete},
                 {"powerup_place_next_daub", &ZidorRoomDataProvider::OnPowerupPlaceNextDaub},
                 {"powerup_place_daubs", &ZidorRoomDataProvider::OnPowerupPlaceDaubs},
                 {"show_jackpot_tap_tip", &ZidorRoomDataProvider::OnShowJackpotTaptip},
                 {"show_countdown_timer", &ZidorRoomDataProvider::OnShowCountdownTimer},
                 {"ball_loading_hide_complete", &ZidorRoomDataProvider::PlayIntroTimeline},
                 {"DEBUG_add_power_up", &ZidorRoomDataProvider::OnTogglePowerupCheat},
                 {"DEBUG_cheat_zidor", &ZidorRoomDataProvider::OnToggleCheatZidor},
                 {"DEBUG_cheat_all_zidor", &ZidorRoomDataProvider::OnToggleCheatAllZidor},
                 {"play_singleroom_card_progress_update_amount_animation",
                  &ZidorRoomDataProvider::OnSetSingleRoomProgressBarAmountUI},
                 {"single_room_force_set_progress_bar", &ZidorRoomDataProvider::ForceUpdateProgressBar},
                 {"finish_move_to_gameplay_camera", &ZidorRoomDataProvider::OnFinishMoveToGameplayCamera},
                 {"single_room_zidor_vfx_start", &ZidorRoomDataProvider::OnSingleRoomZidorVfxStart},
                 {"single_room_zidor_vfx_end", &ZidorRoomDataProvider::OnSingleRoomZidorVfxEnd},
                 {"single_room_zidor_text_show", &ZidorRoomDataProvider::OnSingleRoomZidorTextShow}});
    Listen();
    CheckStart();
}

void ZidorRoomDataProvider::Listen() {
    using Self = ZidorRoomDataProvider;
    const auto& round = Sim::SimEventDomains::ZidorSim();
    _subscriber.SubscribeGlobal(round, {this, &Self::OnLocalPlayerCalledZidor});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnPlayerCalledZidor});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnPlayersUpdated});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnRoundStartTime});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnPowerupActivated});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnNextPowerup});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnDaubedSpace});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnPowerupAddedToSpace});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnPowerupRemovedFromSpace});
    _subscriber.SubscribeGlobal(round, {this, &Self::OnUpdateSingleItemLoot});

    const auto& presentation = Sim::ClientEventDomains::Presentation();
    _subscriber.SubscribeGlobal(presentation, {this, &Self::OnAppStateChanged});
    _subscriber.SubscribeGlobal(presentation, {this, &Self::OnZidorSessionEnded});
    _subscriber.SubscribeGlobal(presentation, {this, &Self::OnLocalPlayerCalledJackpot});
}

void ZidorRoomDataProvider::OnRemove() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    ++_newestRoomId; // what still waits for the round gives up
    ZidorGameConnection->Cleanup();
    if (_ballCallManager) _ballCallManager->Cleanup();
    if (_audioManager) _audioManager->Cleanup();
    ZidorRoomModels::OnRemove();
}

void ZidorRoomDataProvider::Update() {
    const auto sim = Sim();
    _zidorService->Update([this](const LocalPlayerCalledZidorEvent& call) { OnLocalPlayerCalledZidor(call); });
    ReportUnconfirmedCalls();
    if (!sim || RoundOver->Value()) return;
    _ballCallManager->Update();
    UpdateCooldown();
    UpdateEnergyMeter();
}

Task<bool> ZidorRoomDataProvider::CheckAndDispatchAsync(Ref<ISimCommand> command) {
    co_await ZidorGameConnection->CheckConnection();
    // Who taps what he can't have, or taps twice, has done nothing that should be logged.
    co_return co_await _commandDispatcher->CheckAndDispatchAsync(std::move(command),
                                                                 NullFailedPreconditionHandler::Singleton());
}

Ref<ZidorRoomSim> ZidorRoomDataProvider::Room() const {
    const auto sim = Sim();
    return sim ? sim->RoomSim() : nullptr;
}

Ref<ProtoSingleZidorRoomData> ZidorRoomDataProvider::SingleRoomData() const {
    return _protoRoom->SingleRoomData.Proto();
}

void ZidorRoomDataProvider::Initialize(const Ref<IIntent>&) {
    _misc = _protoResolver->GetByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    _ballCallManager = New<BallCallManager>(_clock);
    _audioManager = New<ZidorGameAudioManager>(_audio);
    TerritorySubstate::FirstVisit = false;
    SetupGame();
}

void ZidorRoomDataProvider::SetupGame() {
    const auto held = Sim();
    const ZidorSim& sim = *held;
    _protoRoom = sim.RoomSim()->Proto();
    _playingOnTablet = ChooseTabletLayout();
    _roundOverReason.clear();
    _startGameplayEvent.reset();
    _pendingDaubs.clear();
    _heldDaubs.clear();
    _unconfirmedCalls.clear();
    _zidorEffects = 0;

    for (const Ref<BoolModel>& flag :
         std::initializer_list<Ref<BoolModel>>{ShowWaitingUI, EnableBackButton, RoundOver, ShowDaubCTA, ShowCardSwapCTA,
                                               ShowCardSwapButton, ShowSingleCardSwapButton, IsSingleRoom})
        flag->Set(false);
    for (const Ref<StringModel>& text :
         std::initializer_list<Ref<StringModel>>{TotalPlayerCount, TotalCardCount, CardsLabel})
        text->Set("");
    BingosRemaining->Set(0);
    RemainingWaitTime->Set(0);
    OpponentZidorCall->Clear();
    IsScriptedGame->Set(sim.IsScriptedGame());
    if (const auto& elements = _protoRoom->ZidorRoomElements) {
        BallTrayTemplate->Set(elements->BallTrayTemplate);
        WaitingTemplate->Set(elements->WaitingTemplate);
        RoundOverTemplate->Set(elements->RoundOverTemplate);
        IntroSequenceTemplate->Set(elements->IntroSequenceTemplate);
        EventRoundelTemplate->Set(elements->EventRoundelTemplate);
        ShowIntroSequence->Set(!elements->IntroSequenceTemplate.empty());
    }
    if (IsSingle() && !SingleRoomData())
        QzLogger::LogError("ZidorRoomDataProvider", "SetupGame :: ProtoZidorRoom.SingleRoomData.Proto is null");

    SetupPowerups(sim);
    SetupJackpots(sim);
    SetupCards(sim);
    SetupAudio();
    SetupCheats();

    const auto connectivity = _misc->ConnectivityConfig ? _misc->ConnectivityConfig : New<ConnectivityConfiguration>();
    _ballCallManager->Initialize(connectivity, _actionRegistry);
    _audioManager->Initialize(_actionRegistry, _protoRoom->VOAudioCues);
    ZidorGameConnection->Initialize({.Clock = _clock,
                                     .Service = _zidorService,
                                     .Dialogs = _connectivityDialogs,
                                     .ActionRegistry = _actionRegistry,
                                     .Config = connectivity,
                                     .IsLocal = !sim.LocalClient(),
                                     .IsOver = WeakDelegate(this, &ZidorRoomDataProvider::IsRoundOver),
                                     .ExitToLobby = WeakDelegate(this, &ZidorRoomDataProvider::ConnectionLostExit)});
    if (!sim.IsScriptedGame() && _rateUsManager) _rateUsManager->AddZidorCardInDay(sim.ZidorCardCount());

    ShowDialog->Set(true);
    _isSetUp = true;
    CheckStart();
}

// As the player has set it, or else as it fits the screen.
bool ZidorRoomDataProvider::ChooseTabletLayout() const {
    static constexpr float cSquarish = 0.6666f;
    const auto ui = _ui.Lock();
    const Engine::Screen* screen = ui ? Engine::Screen::Find(ui->Owner()) : nullptr;
    const bool isSquarish = screen && screen->Size.x / screen->Size.y >= cSquarish;
    const auto application = _config ? _config->GetValue<std::string>("bundleIdentifier") : std::string();
    return _preferences->GetInt(application + EnginePrefsDrivenConfig::cTabletMode_PrefKeyEnd, isSquarish) == 1;
}

void ZidorRoomDataProvider::SetupPowerups(const ZidorSim& sim) {
    const auto& powerups = *sim.PowerupManager();
    const auto next = powerups.NextPowerup();
    PowerupName->Set(next ? TextOf(next->FriendlyName) : std::string());
    SetPowerupState(next ? PowerupState::Charging : PowerupState::Disabled);
    _energyFill.reset();
    PowerupEnergy->Set(0);
    PowerupEnergyCount->Set(0);
    EnergyToUsePowerupCount->Set(powerups.EnergyToUsePowerup());
    PowerupCooldown->Set(0);
    IsBonusPowerup->Set(false);
    ShowPowerupCTA->Set(false);
    _suggestsPowerup = _suggestsDaub = sim.PlayedGames() == 0;
    ShowComingPowerups(powerups);

    DaubHintsActive->Set(sim.DaubHintsActive());
    AutoDaubActive->Set(sim.AutoDaubActive());
    EventBoostActive->Set(sim.EventBoostActive());
    PassPointBoostActive->Set(sim.PassPointBoostActive());
    const auto icon = [this](int32_t protoID) {
        const auto powerup = _protoResolver->GetOrDefaultByID<ProtoGlobalPowerup>(protoID);
        return powerup ? powerup->Icon : std::string();
    };
    EventBoostImage->Set(icon(HardCodedProtoIDs::GlobalPowerups::EventBoost));
    PassPointBoostImage->Set(icon(HardCodedProtoIDs::GlobalPowerups::PassPointBoost));
}

void ZidorRoomDataProvider::SetupJackpots(const ZidorSim& sim) {
    const auto metaSim = _metaSimProvider->Sim();
    ArrayModel::Elements jackpots;
    for (const auto& jackpot : sim.BetLevel()->Jackpots) jackpots.push_back(New<JackpotDisplayModel>(jackpot, metaSim));
    if (const auto& ofRoom = _protoRoom->RoomJackpot; ofRoom && ofRoom->JackpotPattern.HasValue())
        jackpots.push_back(New<JackpotDisplayModel>(ofRoom, metaSim));
    Jackpots->Clear();
    Jackpots->AddRange(jackpots);

    const auto roundel = sim.ZidorRoundels().empty() ? nullptr : sim.ZidorRoundels().front().Proto();
    ShowEventLootTable->Set(static_cast<bool>(roundel));
    EventLootTableIcon->Set(roundel ? roundel->ZidorIconTemplate : std::string());
}

void ZidorRoomDataProvider::SetupCards(const ZidorSim& sim) {
    ArrayModel::Elements cards;
    for (const auto& card : sim.GetZidorCards()) {
        const auto model = New<CardModel>(card, _protoRoom);
        model->SpaceTapped.Add(WeakDelegate(this, &ZidorRoomDataProvider::CardSpaceTapped));
        cards.push_back(model);
    }
    Cards->Clear();
    Cards->AddRange(cards);
    MyCardCount->Set(sim.ZidorCardCount());
    CurrentCardPage->Set(0);
    _maxCardPage = (sim.ZidorCardCount() - 1) / CardsPerPage();
}

void ZidorRoomDataProvider::SetupAudio() {
    if (_protoRoom->Music.empty()) {
        _audio->StopMusic();
    } else {
        _audio->PostEvent("Play_ui_celeb_caller_match_start");
        _audio->SetMusic(_protoRoom->Music);
    }
    _audio->PostEvent("Play_ambience_crowd_chatter");
    _audio->PostEvent("Play_ambience_crowd_game_end_positive");
    _audio->SetSwitch("ambience_crowd_chatter", "excitement_00");
    _audio->SetGameParameter("Match_NumberOfBallsRemaining", 100);
    _audio->SetGameParameter("Match_PercentBingosRemaining", 100);
    _audio->SetGameParameter("Match_NumberOfBingosRemaining", 9999);
}

} // namespace Brackwen::Client
