#pragma once
// The data provider for the screen of a bingo round, from the countdown to the end. The screen binds to its models
// (ZidorRoomModels.h) and triggers its UI actions. The provider turns taps into commands for the simulation, and
// updates the models when the simulation publishes events.
//
//     const auto room = container->Create<ZidorRoomDataProvider>();     // while the round's simulation is hosted
//     room->Initialize(nullptr);
//     service->AddDataProvider(room);
//     …
//     room->Reinitialize();                                             // for the next round
//
// The provider publishes a ZidorRoundStartEvent and a ZidorRoundEndEvent. It triggers UI actions to start animations in
// the scene, and waits for the scene to trigger another action at the end. For example, "play_daub_animation" is
// followed by "daub_place_complete".
//
// The class itself implements the start (RoomStart.cpp) and the end (RoundEnd.cpp) of the round. The rest is
// implemented by separate parts, each with its own state. See RoundContext.h.
#include "core/injection/Container.h"
#include "features/room/BallCalls.h"
#include "features/room/BingoCalls.h"
#include "features/room/RoomCheats.h"
#include "screens/binding/IDataProvidingService.h"
#include "session/AppStateChangedEvent.h"

namespace Brackwen::Client {

class ZidorRoomDataProvider final : public ZidorRoomModels, public IPerFrameDataModelUpdate {
public:
    static void Describe(DescriptionOf<ZidorRoomDataProvider>& type);

    void Initialize(const Ref<IIntent>& intent) override;
    void Reinitialize() { SetupGame(); }
    void OnAdd() override;
    void OnRemove() override;
    void Update() override;

    bool PlayingOnTablet() const noexcept { return _pages->PlayingOnTablet(); }
    int32_t CardsPerPage() const noexcept { return _pages->CardsPerPage(); }
    bool IsRoundOver() const; // also true if no round is hosted
    int32_t SingleRoomZidor() const noexcept { return _items->RunningBingoEffects(); }

    // Returns the event that started the round, for scenes that are loaded too late to receive it.
    const std::optional<ZidorRoundStartEvent>& StartGameplayEvent() const noexcept { return _startGameplayEvent; }

private:
    std::vector<Ref<RoundPart>> Parts() const;
    void SetupGame();
    void SetupBoosts(const ZidorSim& sim);
    void SetupJackpots(const ZidorSim& sim);
    void SetupCards(const ZidorSim& sim);
    void SetupAudio();

    // The countdown and the ball calls, implemented in RoomStart.cpp.
    void OnRoundStartTime(const Vintrel::Sim::ZidorSim::RoundStartTimeEvent&) { CheckStart(); }
    void CheckStart();
    bool IsAwaited() const { return _awaitsStartTime; }
    Task<> AwaitStart(Ref<ZidorSim> sim);
    Task<> PlayRoom(Ref<ZidorSim> sim);
    Task<bool> CountDown(Ref<ZidorSim> sim);
    Task<bool> CallBalls(Ref<ZidorSim> sim);
    Task<bool> WaitAndCheckConnection(Ref<ZidorSim> sim, SimTime target);
    void StartRound();
    void StartCountdownToGame();
    void UpdateCountdown(int32_t seconds);
    void PlayIntroTimeline();
    void OnShowCountdownTimer() { ShowWaitingUI->Set(true); }

    // The end of the round, implemented in RoundEnd.cpp.
    void ZidorRoundEnded(bool userExit, const std::string& reason);
    Task<> EndAfterCelebration();
    void LeaveRound(bool userExit);
    Task<> ShowRoundOverAfterEffects();
    void ShowRoundOver();
    void OnExitZidor();
    void ConnectionLostExit();
    void OnHideZidorRoom();
    void OnAppStateChanged(const AppStateChangedEvent& event);
    Task<> ResumeRound();
    void OnZidorSessionEnded(const ZidorSessionEnded&);

    WeakRef<Container> _container;
    Ref<RoundContext> _round;
    Ref<CardPages> _pages;
    Ref<HiddenItems> _items;
    Ref<RoomPowerups> _powerups;
    Ref<Daubing> _daubs;
    Ref<BallCalls> _balls;
    Ref<BingoCalls> _bingos;
    Ref<RoomCheats> _cheats;
    Subscriber _subscriber;
    ActionSubscriber _actions;

    bool _awaitsStartTime = false; // a round is set up, but its start time isn't known yet
    bool _hasStartedCountdownToGame = false;
    std::optional<ZidorRoundStartEvent> _startGameplayEvent;
    int32_t _exitQuestion = BrackwenStackPanelManager::cNotOpened;
};

} // namespace Brackwen::Client
