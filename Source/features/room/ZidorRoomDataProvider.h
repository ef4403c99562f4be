#pragma once
// A round of bingo as the player sees it: the countdown, the balls, the cards and powerups, who has a bingo, and the
// end. The screen binds to its models (ZidorRoomModels.h) and triggers its actions. What the player does goes to the
// simulation, and what happens there comes back here.
//
//     const auto room = container->Create<ZidorRoomDataProvider>();     // while the round's simulation is hosted
//     room->Initialize(nullptr);
//     service->AddDataProvider(room);
//     …
//     room->Reinitialize();                                             // for the next round
//
// It publishes a ZidorRoundStartEvent and a ZidorRoundEndEvent. For animations it waits for the scene, which answers
// with actions: "play_daub_animation" with "daub_place_complete", for example.
//
// It runs the round from its start (RoomStart.cpp) to its end (RoundEnd.cpp). The rest is done by parts, each with its
// own state: what they have in common is in RoundContext.h.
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
    int32_t SingleRoomZidor() const noexcept { return _items->BingoEffects(); }

    // The event that started the round, for scenes that come too late to receive it.
    const std::optional<ZidorRoundStartEvent>& StartGameplayEvent() const noexcept { return _startGameplayEvent; }

private:
    std::vector<Ref<RoundPart>> Parts() const;
    void SetupGame();
    void SetupBoosts(const ZidorSim& sim);
    void SetupJackpots(const ZidorSim& sim);
    void SetupCards(const ZidorSim& sim);
    void SetupAudio();

    // The countdown, and the calls of the balls: RoomStart.cpp.
    void OnRoundStartTime(const Vintrel::Sim::ZidorSim::RoundStartTimeEvent&) { CheckStart(); }
    void CheckStart();
    bool IsAwaited() const { return _isSetUp; }
    Task<> AwaitStart(Ref<ZidorSim> sim);
    Task<> PlayRoom(Ref<ZidorSim> sim);
    Task<bool> CountDown(Ref<ZidorSim> sim);
    Task<bool> CallBalls(Ref<ZidorSim> sim);
    Task<bool> WaitAndCheck(Ref<ZidorSim> sim, SimTime target);
    void StartRound();
    void StartCountdownToGame();
    void UpdateCountdown(int32_t seconds);
    void PlayIntroTimeline();
    void OnShowCountdownTimer() { ShowWaitingUI->Set(true); }

    // The end: RoundEnd.cpp.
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

    bool _isSetUp = false; // a round is set up, but its start time isn't known yet
    bool _hasStartedCountdownToGame = false;
    std::optional<ZidorRoundStartEvent> _startGameplayEvent;
    int32_t _exitQuestion = BrackwenStackPanelManager::cNotOpened;
};

} // namespace Brackwen::Client
