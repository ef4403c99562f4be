#pragma once
// The client, from its start to its end or restart: the component from which everything else is made. It calls all who
// want to be called each frame, and tells the others what the player does with the game as a whole.
//
//     services->Resolve<Main>()->RestartApp();          // from the end of this frame on everything is new
//     services->Resolve<Main>()->LogStartupEvent("audio_initialized");
//
// Game.h makes it, and makes it anew after a restart.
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

    // Once, when all that stands in the boot scene is there.
    void Boot();
    void Tell(AppStateChange change) const; // whoever wants to know

    void RestartApp() override;
    void RestartAppDueToBadGameState() override;

    // From the device.
    void OnFocusChanged(bool hasFocus);
    void OnPauseChanged(bool isPaused); // back after a long time: the client restarts
    void OnWokenUp(TimeSpan since);     // the device has slept, by the clock, with the game in front: a pause, too
    void OnQuit();
    void OnLowMemory();

    void InitializeAudio(); // a step of the login
    void LogStartupEvent(const std::string& name);
    int32_t RestartCount() const noexcept { return _restartCount; } // of this process
    MainState& State() const { return *_mainState; }

    void Update() override;
    void LateUpdate() override;

private:
    void LoadClicks();
    void Shutdown(bool willRestart);
    void ReportRetention();
    TimeSpan LongestPause() const;

    const WeakRef<Container> _services;
    const std::function<void()> _restart;
    int32_t _restartCount;
    const Ref<IClock> _clock;
    const TimeSpan _start;
    TimeSpan _paused; // when, by the clock
    const Ref<FrameUpdates> _updates;
    Ref<ExceptionManager> _exceptions;
    Ref<MainState> _mainState;
    bool _isOver = false;
};

} // namespace Brackwen::Client
