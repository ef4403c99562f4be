#pragma once
// A round of bingo as its player has it: the countdown, the balls, his cards and powerups, who has a bingo, and the
// end. The screen binds to its models (ZidorRoomModels.h) and triggers its actions; what the player does goes to his
// simulation, and what happens there comes back here.
//
//     const auto room = container->Create<ZidorRoomDataProvider>();     // while the round's simulation is hosted
//     room->Initialize(nullptr);
//     service->AddDataProvider(room);
//     …
//     room->Reinitialize();                                             // for the next round
//
// It publishes a ZidorRoundStartEvent and a ZidorRoundEndEvent. What it shows by animations waits for the scene, which
// answers with actions: "play_daub_animation" with "daub_place_complete", for example. OnAdd lists all that
// it listens to.
//
// Its parts stand in files of their own: RoomStart.cpp, BallCalls.cpp, Daubing.cpp, RoomPowerups.cpp, CardPages.cpp,
// ZidorCalls.cpp, RoundEnd.cpp, RoomCheats.cpp.
#include "core/config/QzConfig.h"
#include "core/events/Subscriber.h"
#include "core/random/LCGRandom.h"
#include "engine/device/Preferences.h"
#include "features/room/BallCallManager.h"
#include "features/room/RoomEvents.h"
#include "features/room/ZidorGameAudioManager.h"
#include "features/room/ZidorRoomModels.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/round/PowerupManager.h"
#include "game/zidor/round/ZidorSim.h"
#include "screens/binding/IDataProvidingService.h"
#include "screens/frame/CommandDispatcher.h"
#include "screens/frame/ISequencer.h"
#include "screens/frame/TaskExtensions.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/root/UIManager.h"
#include "session/AppStateChangedEvent.h"
#include "session/SocialPlayerManager.h"
#include "simulation/ISimulationProvider.h"

namespace Brackwen::Client {

using Sim::ZidorRoomSim;
using Sim::ZidorSim;
using Vintrel::Sim::ZidorSim::DaubedSpaceEvent;
using Vintrel::Sim::ZidorSim::PowerupDaubSource;

class ZidorRoomDataProvider final : public ZidorRoomModels, public IPerFrameDataModelUpdate {
public:
    static constexpr int32_t CARDS_PER_PAGE_PHONE = 2, CARDS_PER_PAGE_TABLET = 4;
    static constexpr const char* POWERUP_BUTTON_TAP_TIP_ID = "powerup_button";
    enum class PowerupState : int32_t { Disabled, Charging, Ready, Cooldown, Completed };

    static void Describe(DescriptionOf<ZidorRoomDataProvider>& type);

    void Initialize(const Ref<IIntent>& intent) override;
    void Reinitialize() { SetupGame(); }
    void OnAdd() override;
    void OnRemove() override;
    void Update() override;

    bool PlayingOnTablet() const noexcept { return _playingOnTablet; }
    int32_t CardsPerPage() const noexcept { return _playingOnTablet ? CARDS_PER_PAGE_TABLET : CARDS_PER_PAGE_PHONE; }
    bool IsRoundOver() const; // while a round is hosted

    // Empty if there is none.
    Ref<CardModel> GetCard(int32_t cardIndex) const;
    Ref<CardSpaceModel> GetSpaceModel(int32_t cardIndex, int32_t number) const;
    int32_t SingleRoomZidor() const noexcept { return _zidorEffects; }

    // For scenes that come only after the round has begun.
    const std::optional<ZidorRoundStartEvent>& StartGameplayEvent() const noexcept { return _startGameplayEvent; }

    // The way of each command of the player: it waits until the room can be reached.
    Task<bool> CheckAndDispatchAsync(Ref<ISimCommand> command);

private:
    // The round.
    Ref<ZidorSim> Sim() const { return _zidorSimProvider->Sim(); }
    Ref<ZidorRoomSim> Room() const;
    bool IsSingle() const { return _protoRoom->RoomType == ProtoZidorRoom::ERoomType::Single; }
    Ref<ProtoSingleZidorRoomData> SingleRoomData() const;
    const std::string* VoiceCue(const std::string& name) const { return _protoRoom->VOAudioCues.Find(name); }
    void SetupGame();
    void SetupPowerups(const ZidorSim& sim);
    void SetupJackpots(const ZidorSim& sim);
    void SetupCards(const ZidorSim& sim);
    void SetupAudio();
    bool ChooseTabletLayout() const;
    void Listen();
    void Trigger(const char* action, const Value& param = {}) { _actionRegistry->TryTriggerAction(action, param); }
    void Run(Task<> work) const { DeferredClient::ForgetTask(std::move(work)); } // its failure is reported

    // The countdown, and the calls of the balls: RoomStart.cpp.
    void OnRoundStartTime(const Vintrel::Sim::ZidorSim::RoundStartTimeEvent&) { CheckStart(); }
    void CheckStart();
    Task<> PlayRoom(Ref<ZidorRoomSim> room, int32_t roomId);
    Task<bool> CountDown(Ref<ZidorRoomSim> room, int32_t roomId);
    Task<bool> CallBalls(Ref<ZidorRoomSim> room, int32_t roomId);
    Task<bool> GoesOnAt(Ref<ZidorRoomSim> room, SimTime target, int32_t roomId);
    void StartRound();
    void StartCountdownToGame();
    void UpdateCountdown(int32_t seconds);
    void PlayIntroTimeline();
    void OnShowCountdownTimer() { ShowWaitingUI->Set(true); }

    // Balls: BallCalls.cpp.
    void OnBallCalled(const BallCalledEvent& called);
    void HelpToDaub(const Ref<CardModel>& card, const Ref<CardSpaceModel>& space);
    Task<> HintAtOtherPage(Ref<CardModel> card);
    Task<> AutoDaub(Ref<CardModel> card, Ref<CardSpaceModel> space);
    Task<> ShowDaubHint(Ref<CardModel> card, Ref<CardSpaceModel> space);
    bool IsOffScreen(const CardModel& card) const;
    Ref<ProtoZidorColumnCollection::ZidorColumn> GetZidorColumn(int32_t number) const;

    // Daubs: Daubing.cpp.
    void CardSpaceTapped(CardModel& card, CardSpaceModel& space);
    Task<> AttemptDaubSpace(Ref<CardModel> card, Ref<CardSpaceModel> space, bool isUser);
    Ref<ISimCommand> DaubCommandFor(const CardModel& card, const CardSpaceModel& space, bool isUser);
    void OnDaubedSpace(const DaubedSpaceEvent& daub);
    Task<> AnimateDaub(DaubedSpaceEvent daub);
    void OnDaubPlaceComplete(const DaubedSpaceEvent& daub);
    void FinishDaub(const DaubedSpaceEvent& daub);
    Task<> WaitForPendingDaubAnimations();

    // Pages of cards, and rooms that hide items: CardPages.cpp.
    void OnToggleSwapZidorCards();
    void OnFinishMoveToGameplayCamera();
    void RevealItem(const DaubedSpaceEvent& daub);
    void ShowRevealedItem(const DaubedSpaceEvent& daub);
    void OnUpdateSingleItemLoot(const Vintrel::Sim::ZidorSim::UpdateSingleItemLoot& loot);
    void OnSetSingleRoomProgressBarAmountUI(const SingleRoomCardProgressUpdateAmountParam& param);
    void ForceUpdateProgressBar(int32_t cardIndex);
    void OnSingleRoomZidorVfxStart();
    void OnSingleRoomZidorVfxEnd();
    void OnSingleRoomZidorTextShow();

    // Powerups: RoomPowerups.cpp.
    void SetPowerupState(PowerupState state);
    void UpdatePowerupState(bool instant);
    void ShowComingPowerups(const Vintrel::Sim::ZidorSim::PowerupManager& powerups);
    PowerupState NextPowerupState(const Vintrel::Sim::ZidorSim::PowerupManager& powerups) const;
    void UpdateCooldown();
    void UpdateEnergyMeter();
    void OnActivatePowerup();
    void OnPowerupActivated(const Vintrel::Sim::ZidorSim::PowerupActivatedEvent& activated);
    void OnNextPowerup(const Vintrel::Sim::ZidorSim::NextPowerupEvent&) { UpdatePowerupState(true); }
    void OnPowerupAddedToSpace(const Vintrel::Sim::ZidorSim::PowerupAddedToSpaceEvent& added);
    void OnPowerupRemovedFromSpace(const Vintrel::Sim::ZidorSim::PowerupRemovedFromSpaceEvent& removed);
    void OnSpawnBoardPowerup(const SpawnPowerupParam& placed);
    void OnPowerupPlaceNextDaub(const PowerupDaubSourceParam& source);
    void OnPowerupPlaceDaubs(const PowerupDaubSourceParam& source);
    void PlaceDaubs(const PowerupDaubSource& source, size_t most = SIZE_MAX);
    void OnShowPowerupTaptip();

    // Who has a bingo: ZidorCalls.cpp.
    void OnLocalPlayerCalledZidor(const LocalPlayerCalledZidorEvent& call);
    Task<> ShowZidor(LocalPlayerCalledZidorEvent call);
    Task<> EndIfAllCardsAreLocked(Ref<ZidorSim> sim);
    void ReportUnconfirmedCalls();
    void OnPlayerCalledZidor(const Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent& call);
    Task<> ShowOpponent(Vintrel::Sim::ZidorSim::PlayerCalledZidorEvent call);
    void OnOpponentCalledZidor(const OpponentZidorCallParam& call);
    void OnOpponentCallAnimationFinished() {}
    void OnPlayersUpdated(const Vintrel::Sim::ZidorSim::PlayersUpdatedEvent& players);
    void OnLocalPlayerCalledJackpot(const LocalPlayerCalledJackpotEvent& call);
    Task<> ShowJackpot(LocalPlayerCalledJackpotEvent call);
    void OnShowJackpotTaptip(const Value& params);
    void UpdateBingosRemaining(int32_t remaining, int32_t total);
    void PlayZidorCountdownSound(int32_t remaining);
    void CheckToShowRateUsPopup(const std::string& reason);

    // The end: RoundEnd.cpp.
    void ZidorRoundEnded(bool userExit, const std::string& reason);
    Task<> ShowRoundOverAfterEffects();
    void ShowRoundOver();
    void OnExitZidor();
    void ConnectionLostExit();
    void OnHideZidorRoom();
    void OnAppStateChanged(const AppStateChangedEvent& event);
    Task<> ResumeRound();
    void OnZidorSessionEnded(const ZidorSessionEnded&);
    Task<bool> WaitUntil(std::function<bool()> isOver, TimeSpan limit) const; // false: it took too long

    // For testers: RoomCheats.cpp.
    void SetupCheats();
    void OnToggleDaubCheat();
    void OnTogglePowerupCheat();
    void OnDebugCatchUpCheat();
    void OnDebugEndGameCheat();
    void OnDebugTestZidorGameError();
    void OnToggleCheatZidor();
    void OnToggleCheatAllZidor();
    Task<> DaubEverything();
    void CheatZidorSingleCard(int32_t cardIndex);

    Ref<IUIActionRegistry> _actionRegistry;
    Ref<DeferredClient::CommandDispatcher> _commandDispatcher;
    Ref<IZidorGameService> _zidorService;
    Ref<ISimulationProvider<ZidorSim>> _zidorSimProvider;
    Ref<ISimulationProvider<MetaSimulation>> _metaSimProvider;
    Ref<IProtoResolver> _protoResolver;
    Ref<DeferredClient::ISequencer> _sequencer;
    Ref<IClock> _clock;
    Ref<Engine::Preferences> _preferences;
    Ref<QzAudioManager> _audio;
    WeakRef<BrackwenStackPanelManager> _panels; // who opens screens holds their providers
    WeakRef<UIManager> _ui;                     // this and the following may be missing
    Ref<IZidorGameConnectivityDialogs> _connectivityDialogs;
    Ref<SocialPlayerManager> _players;
    Ref<IRateUsManager> _rateUsManager;
    Ref<IRoundTelemetry> _telemetry;
    Ref<Config::QzConfig> _config;

    Subscriber _subscriber;
    LCGRandom _random; // of what only looks different
    Ref<ProtoMiscellaneous> _misc;
    Ref<ProtoZidorRoom> _protoRoom;
    Ref<BallCallManager> _ballCallManager;
    Ref<ZidorGameAudioManager> _audioManager;
    bool _playingOnTablet = false;
    int32_t _maxCardPage = 0;

    bool _isSetUp = false;     // for a round that is still to be started
    int32_t _newestRoomId = 0; // of those that were started, this one goes on
    bool _hasStartedCountdownToGame = false;
    std::optional<ZidorRoundStartEvent> _startGameplayEvent;
    std::string _roundOverReason; // empty while the round goes on

    std::vector<DaubedSpaceEvent> _pendingDaubs; // that the player doesn't see yet
    std::vector<DaubedSpaceEvent> _heldDaubs;    // of them, those that a powerup still has to place

    struct EnergyFill { // of the meter, as it moves
        TimeSpan start;
        float from, to;
    };
    std::optional<EnergyFill> _energyFill;
    bool _suggestsPowerup = false, _suggestsDaub = false; // to a player who has never played

    struct UnconfirmedCall {
        int32_t cardIndex;
        ProtoRef<ProtoZidorPattern> pattern;
        TimeSpan time;
    };
    std::vector<UnconfirmedCall> _unconfirmedCalls; // of the player, by his own simulation or by the room
    int32_t _zidorEffects = 0;                      // that still run, in a room that hides items

    bool _daubCheatActive = false, _powerupCheatActive = false;
    Ref<ProtoCheatPowerups> _cheatPowerups;
    ActionSubscriber _actions;
};

} // namespace Brackwen::Client
