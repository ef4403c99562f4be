#pragma once
// The client, from its start to its end or restart: the component that creates everything else. It calls everything
// that is registered for frame updates, and announces what happens to the game as a whole, such as a pause.
//
//     services->Resolve<Main>()->RestartApp();          // after this frame, the whole client is created anew
//     services->Resolve<Main>()->LogStartupEvent("audio_initialized");
//
// Game (Game.h) creates it, and a new one after each restart.
#include "core/injection/Container.h"
#include "core/localization/QzLocale.h"
#include "screens/EngineNames.h"
#include "screens/IGameRestart.h"
#include "screens/frame/FrameUpdates.h"
#include "session/AppStateChangedEvent.h"

namespace Brackwen::Client {

class ExceptionManager;
class MainState;

class Main final : public Component, public IGameRestart {
public:
    static void Describe(DescriptionOf<Main>& type);

    static constexpr int32_t DEFAULT_MINUTES_FORCE_RESTART_WHEN_PAUSE_GAME = 15;

    Main(const Ref<Container>& services, std::function<void()> restart, int32_t restartCount);
    ~Main() override;

    // Called once, when the boot scene is complete.
    void Boot();
    void Tell(AppStateChange change) const; // publishes an AppStateChangedEvent

    void RestartApp() override;
    void RestartAppDueToBadGameState() override;
    bool MightRestart() const override;

    // Called for events of the device.
    void OnFocusChanged(bool hasFocus);
    void OnPauseChanged(bool isPaused); // after a long pause the client restarts
    void OnWokenUp(TimeSpan since);     // when the device has slept from `since` on without reporting a pause
    void OnQuit();
    void OnLowMemory();

    void InitializeAudio(); // a step of the login
    void LogStartupEvent(const std::string& name);
    int32_t RestartCount() const noexcept { return _restartCount; } // restarts in this process
    MainState& State() const { return *_mainState; }

    void Update() override;
    void LateUpdate() override;

private:
    void LoadClicks();
    void Shutdown(bool willRestart);
    void ReportRetention();
    TimeSpan LongestPause() const;
    Routine RestartOnceDelivered();

    const WeakRef<Container> _services;
    const std::function<void()> _restart;
    int32_t _restartCount;
    const Ref<IClock> _clock;
    const TimeSpan _start;
    TimeSpan _paused; // when the last pause began, by the clock
    const Ref<FrameUpdates> _updates;
    Ref<ExceptionManager> _exceptions;
    Ref<MainState> _mainState;
    RoutineId _restarting; // RestartOnceDelivered, after a long pause
    bool _isPaused = false, _isRestartDue = false, _isOver = false;
};

} // namespace Brackwen::Client
