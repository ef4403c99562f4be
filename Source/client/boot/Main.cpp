#include "client/boot/Main.h"

#include "client/boot/MainState.h"
#include "client/boot/PlayersGame.h"
#include "core/events/Publish.h"
#include "core/logging/QzLogger.h"
#include "engine/audio/AudioEvents.h"
#include "engine/audio/Mixer.h"
#include "engine/ui/Screen.h"
#include "features/settings/GlobalDataProviders.h"
#include "game/EventDomains.h"
#include "game/HardCodedProtoIDs.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "game/zidor/room/MatchmakingStatus.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/binding/FirstFailure.h"
#include "screens/ui/panels/SceneProvider.h"
#include "session/MetaSessionProvider.h"
#include "session/accounts/PhoneSdks.h"
#include "session/commands/CommandBatch.h"
#include "session/diagnostics/CrashlyticsDebugger.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using DeferredClient::ClientSystemManager;
using Sim::ClientEventDomains::Presentation;
using Vintrel::Sim::ZidorSim::MatchmakingStatusFetchRequest;

void Main::Describe(DescriptionOf<Main>& type) { type.Base<Component>(); }

Main::Main(const Ref<Container>& services, std::function<void()> restart, int32_t restartCount)
    : _services(services), _restart(std::move(restart)), _restartCount(restartCount),
      _clock(services->Resolve<IClock>()), _start(_clock->Elapsed()), _pauseStart(_start),
      _updates(services->Resolve<FrameUpdates>()) {}

Main::~Main() = default;

static void LogSceneChanges(Scenes& scenes, const Ref<CrashlyticsDebugger>& trail) {
    scenes.ActiveChanged = [trail](const std::string& from, const std::string& to) {
        trail->LogSceneChanged(from, to);
    };
    scenes.Opened = [trail](const std::string& name) { trail->LogSceneLoaded(name); };
    scenes.Closed = [trail](const std::string& name) { trail->LogSceneUnloaded(name); };
}

void Main::Boot() {
    const Ref<Container> services = _services.Lock();
    Screen::Of(*this).StaysAwake = true; // players may watch a round for a long time without touching the screen
    services->Resolve<ClientSystemManager>()->Initialize(_restartCount > 0);
    LogStartupEvent("system_manager_initialized");
    services->Resolve<QzHexabondManager>()->TrackStartup("DrevaskStrip");
    ReportRetention();
    services->Resolve<UIManager>()->Init();
    LogSceneChanges(services->Resolve<BrackwenSceneProvider>()->OpenScenes(), services->Resolve<CrashlyticsDebugger>());
    AddGlobalDataProviders(*services);
    LogStartupEvent("ui_manager_initialized");
    LoadButtonSounds();
    _exceptions = services->Resolve<ExceptionManager>();
    _mainState = New<MainState>(services);
    services->AddInstance<NavState>(_mainState);
    _updates->RegisterForUpdate(_mainState);
    LogStartupEvent("client_di_container_initialized");
}

void Main::Update() {
    if (_isOver) return;
    _services.Lock()->Resolve<PlayersGame>()->Game.IsOnHold = MustWaitForRestart();
    FirstFailure failure;
    failure.Try([&] { _updates->Update(GetWorld().FrameSeconds()); });
    failure.Try([&] { _exceptions->ResendClientExceptions(); });
    failure.Raise();
}

void Main::LateUpdate() {
    if (!_isOver) _updates->LateUpdate();
}

void Main::PublishStateChange(AppStateChange change) const {
    static constexpr const char* cTexts[] = {"[Application] Gained Focus - RestartCount: {0}",
                                             "[Application] Lost Focus - RestartCount: {0}",
                                             "[Application] Paused - RestartCount: {0}",
                                             "[Application] Unpaused - RestartCount: {0}",
                                             "[Application] Restarting - Count: {0}",
                                             "[Application] Restart",
                                             "[Application] Exiting"};
    QzLogger::LogNormal("AppStateChangedEvent", cTexts[static_cast<size_t>(change)], _restartCount);
    PublishGlobal(Presentation(), AppStateChangedEvent{change});
}

void Main::OnFocusChanged(bool hasFocus) {
    PublishStateChange(hasFocus ? AppStateChange::GainedFocus : AppStateChange::LostFocus);
}

void Main::OnPauseChanged(bool isPaused) {
    PublishStateChange(isPaused ? AppStateChange::Paused : AppStateChange::Unpaused);
    if (const auto mixer = _services.Lock()->Resolve<Engine::AudioEvents>()->Output()) mixer->Mute(isPaused);
    _isPaused = isPaused;
    if (isPaused) {
        _pauseStart = _clock->Elapsed();
        // Cancels a pending restart. It starts over after this pause, because the server's answers may be outdated.
        StopRoutine(_restartRoutine);
        _services.Lock()->Resolve<Preferences>()->Save(); // the game may never resume
    } else if (_isRestartDue || _clock->Elapsed() - _pauseStart > LongestPause()) {
        _isRestartDue = true;
        _pauseEnd = _clock->Elapsed();
        _restartRoutine = StartRoutine(RestartAfterPause());
    }
}

// Waits for a network connection, because a device that has just woken up is offline, and the player couldn't sign in
// again. Then sends the pending commands, because a restart would drop them. If they can't be delivered, the player
// sees an error message and can restart from there.
Routine Main::RestartAfterPause() {
    static constexpr TimeSpan cNetworkTimeout = TimeSpan::FromSeconds(15);
    static constexpr TimeSpan cServerTimeout = TimeSpan::FromSeconds(3);
    const TimeSpan end = _clock->Elapsed() + cNetworkTimeout;
    const auto settings = _services.Lock()->Resolve<EnginePrefsDrivenConfig>();
    while (!settings->HasRequiredNetwork() && _clock->Elapsed() < end) co_await NextFrame();
    const Task<> delivery = _services.Lock()->Resolve<CommandBatch>()->FlushPendingBatchAsync();
    while (!delivery.HasEnded()) co_await NextFrame();
    if (!delivery.HasSucceeded()) co_return;

    // The player may have joined a round on another device, and a restart would end that round. In this case, the
    // server rejects this device, and the client shows a message instead of restarting. The message may still be open
    // from an earlier pause.
    const auto session = _services.Lock()->Resolve<MetaSessionProvider>()->Session();
    if (session && !session->AuthData().AccessToken.empty()) {
        const auto answer = session->Fetch({New<MatchmakingStatusFetchRequest>()}, FetchOption::RetrieveValuesOnly);
        const TimeSpan latest = _clock->Elapsed() + cServerTimeout;
        const auto isAccepted = [&] { return answer.HasSucceeded() && answer.Result().Count() > 0; };
        while (!isAccepted() && _clock->Elapsed() < latest) co_await NextFrame();
        _isRestartDue = isAccepted() || !_exceptions->IsShowing();
        if (!_isRestartDue) co_return;
    }
    RestartApp();
}

void Main::OnWokenUp(TimeSpan since) {
    OnPauseChanged(true);
    _pauseStart = since;
    OnPauseChanged(false);
}

TimeSpan Main::LongestPause() const {
    const auto misc =
        _services.Lock()->Resolve<IProtoResolver>()->GetOrDefaultByID<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    return misc && misc->TimeForceRestart > TimeSpan::Zero
               ? misc->TimeForceRestart
               : TimeSpan::FromMinutes(DEFAULT_MINUTES_FORCE_RESTART_WHEN_PAUSE_GAME);
}

// Returns whether the player's game must stand still until it restarts after a long pause. Before the restart, it
// doesn't know the current calendar, and would end live events that were extended in the meantime. A minimized window
// keeps running, so the wait begins during the pause. If the server can't be reached, the player can continue after
// cLongestWait.
bool Main::MustWaitForRestart() const {
    static constexpr TimeSpan cLongestWait = TimeSpan::FromSeconds(30);
    if (_isPaused) return _isRestartDue || _clock->Elapsed() - _pauseStart > LongestPause();
    return _isRestartDue && _clock->Elapsed() - _pauseEnd < cLongestWait;
}

void Main::OnQuit() {
    if (_isOver) return;
    PublishStateChange(AppStateChange::Exiting);
    Shutdown(false);
}

void Main::OnLowMemory() {
    _exceptions->HandleException(std::make_exception_ptr(Exception("Low memory warning received")),
                                 ExceptionPresentation::Minor);
}

void Main::Shutdown(bool willRestart) {
    _isOver = true;
    _updates->Stop();
    const Ref<Container> services = _services.Lock();
    services->Resolve<QzAudioManager>()->Cleanup();
    services->Resolve<ClientSystemManager>()->Shutdown(willRestart);
    services->Resolve<Preferences>()->Save();
}

bool Main::MightRestart() const { return _isPaused || _isRestartDue || _exceptions->IsShowing(); }

void Main::RestartAppDueToBadGameState() {
    const Ref<Container> services = _services.Lock();
    // Drops the unsent commands, because they are based on the bad state.
    if (services->Has<CommandBatch>()) services->Resolve<CommandBatch>()->AbortAll();
    RestartApp();
}

void Main::RestartApp() {
    if (_isOver) return; // the client has ended or is already restarting
    ++_restartCount;
    PublishStateChange(AppStateChange::Restarting);
    Shutdown(true);
    _restart();
}

// Loads the sounds of buttons before the player signs in, and applies the player's volume settings.
void Main::LoadButtonSounds() {
    const Ref<Container> services = _services.Lock();
    const auto audio = services->Resolve<QzAudioManager>();
    const auto preferences = services->Resolve<Preferences>();
    audio->SetMusicVolume(preferences->GetFloat("musicVolume", 1));
    audio->SetEffectsVolume(preferences->GetFloat("sfxVolume", 1));
    audio->LoadBank("common");
}

void Main::InitializeAudio() {
    const Ref<Container> services = _services.Lock();
    const auto audio = services->Resolve<QzAudioManager>();
    audio->LoadBank("Init");
    audio->PostEvent("game_start");
    LogStartupEvent("audio_initialized");
}

void Main::LogStartupEvent(const std::string& name) {
    const TimeSpan sinceStart = _clock->Elapsed() - _start;
    QzLogger::LogDebug("Main", "{0} after {1} ms", name, static_cast<int64_t>(sinceStart.TotalMilliseconds()));
    const Ref<Container> services = _services.Lock();
    if (services->Has<IClientTelemetry>()) services->Resolve<IClientTelemetry>()->StartupTiming(name, sinceStart);
}

// Reports players who return one, three or seven days after the first start. Each of these days is reported once.
void Main::ReportRetention() {
    const Ref<Container> services = _services.Lock();
    const auto preferences = services->Resolve<Preferences>();
    // Stored as 32 bits. Unsigned seconds don't overflow until 2106.
    const auto now = static_cast<uint32_t>(_clock->UtcNow().ToUnixSeconds());
    auto installed = static_cast<uint32_t>(preferences->GetInt("install_date_seconds"));
    if (installed == 0) preferences->SetInt("install_date_seconds", static_cast<int32_t>(installed = now));
    constexpr int32_t cDay = 24 * 60 * 60;
    const auto days = static_cast<int32_t>(now / cDay) - static_cast<int32_t>(installed / cDay);
    const std::string key = "sent_daily_retention_" + std::to_string(days);
    if ((days != 1 && days != 3 && days != 7) || preferences->GetInt(key) != 0) return;
    if (services->Has<IClientTelemetry>()) services->Resolve<IClientTelemetry>()->DailyRetention(days);
    services->Resolve<FirebaseSDKManager>()->LogEvent("retention_" + std::to_string(days));
    services->Resolve<QzHexabondManager>()->TrackRetention(days);
    preferences->SetInt(key, 1);
}

} // namespace Brackwen::Client
