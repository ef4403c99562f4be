#pragma once
// The client's main component. Main starts the client's systems, updates everything that is registered for frame
// updates, and publishes application-wide events, such as a pause.
//
//     services->Resolve<Main>()->RestartApp();          // replaces the whole client after this frame
//     services->Resolve<Main>()->LogStartupEvent("audio_initialized");
//
// Game (Game.h) creates a Main at startup and after each restart.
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

    // Starts the client. Called once, when the boot scene is complete.
    void Boot();
    void PublishStateChange(AppStateChange change) const; // logs the change and publishes an AppStateChangedEvent

    void RestartApp() override;
    void RestartAppDueToBadGameState() override;
    bool MightRestart() const override;

    // Handlers for device events.
    void OnFocusChanged(bool hasFocus);
    void OnPauseChanged(bool isPaused); // restarts the client after a long pause
    void OnWokenUp(TimeSpan since);     // handles a sleep that began at `since` and wasn't reported as a pause
    void OnQuit();
    void OnLowMemory();

    void InitializeAudio(); // called by the login
    void LogStartupEvent(const std::string& name);
    int32_t RestartCount() const noexcept { return _restartCount; } // number of restarts in this process
    MainState& State() const { return *_mainState; }

    void Update() override;
    void LateUpdate() override;

private:
    void LoadButtonSounds();
    void Shutdown(bool willRestart);
    void ReportRetention();
    TimeSpan LongestPause() const;
    bool MustWaitForRestart() const;
    Routine RestartAfterPause();

    const WeakRef<Container> _services;
    const std::function<void()> _restart;
    int32_t _restartCount;
    const Ref<IClock> _clock;
    const TimeSpan _start;
    TimeSpan _pauseStart, _pauseEnd; // values of _clock->Elapsed() at the start and end of the last pause
    const Ref<FrameUpdates> _updates;
    Ref<ExceptionManager> _exceptions;
    Ref<MainState> _mainState;
    RoutineId _restartRoutine; // runs RestartAfterPause
    bool _isPaused = false, _isRestartDue = false, _isOver = false;
};

} // namespace Brackwen::Client
