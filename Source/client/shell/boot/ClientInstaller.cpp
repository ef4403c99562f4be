#include "client/shell/boot/ClientInstaller.h"

#include "client/audio/AnimationEventReceiver.h"
#include "client/audio/QzAudioManager.h"
#include "client/audio/SceneAudio.h"
#include "client/delivery/assets/AssetDownloads.h"
#include "client/delivery/patches/DCCInstaller.h"
#include "client/features/MetaScreens.h"
#include "client/features/SessionFeatures.h"
#include "client/features/minigames/MinigameTypes.h"
#include "client/features/prebingo/PrebingoInstaller.h"
#include "client/features/quests/QuestPresentations.h"
#include "client/features/room/RoomScreenTypes.h"
#include "client/features/tutorial/TutorialInstaller.h"
#include "client/frame/GameConstruct.h"
#include "client/frame/SimBoundPresentation.h"
#include "client/session/SessionInstaller.h"
#include "client/shell/boot/CrashlyticsDebugger.h"
#include "client/shell/boot/EnginePrefsDrivenConfig.h"
#include "client/shell/boot/ExceptionManager.h"
#include "client/shell/boot/GameClientServices.h"
#include "client/shell/boot/PlayersGame.h"
#include "client/shell/boot/SessionRestartListener.h"
#include "client/shell/boot/ShippedAssetLoader.h"
#include "client/shell/frame/EngineTimeScaleManager.h"
#include "client/shell/frame/FrameUpdates.h"
#include "client/shell/frame/MainThread.h"
#include "client/shell/frame/PerformanceMetricsTracker.h"
#include "client/shell/loading/LoadingBar.h"
#include "client/shell/loading/LoadingScreenLogic.h"
#include "client/shell/navigation/Synchronizer.h"
#include "client/shell/navigation/TemporaryDataStoreService.h"
#include "client/ui/DataProvidingInstaller.h"
#include "client/ui/root/EventSystemManager.h"
#include "client/ui/root/UIManager.h"
#include "content/compiler/ProtoDataStore.h"
#include "engine/device/Http.h"
#include "game/EventDomains.h"
#include "runtime/types/Types.h"

namespace Brackwen::Client {

using DeferredClient::ClientSystemManager;
using DeferredClient::CompositePresentation;
using DeferredClient::GameConstruct;
using Engine::AudioEvents;
using Sim::ProtoDataStore;
using Sim::ClientEventDomains::Presentation;

// The container can't hand out the clock that it is given: that belongs to the program, and is no object.
class SharedClock final : public Object, public IClock {
public:
    explicit SharedClock(IClock& clock) : _clock(clock) {}
    DateTime UtcNow() const override { return _clock.UtcNow(); }
    TimeSpan Elapsed() const override { return _clock.Elapsed(); }
    Timer CallAt(TimeSpan when, std::function<void()> call) override { return _clock.CallAt(when, std::move(call)); }

private:
    IClock& _clock;
};

static constexpr TimeSpan cLongestFrame = TimeSpan::FromMilliseconds(333);

// What follows the player's simulation and his rounds from their beginning to their end.
static Ref<CompositePresentation> MakePresentation(Container& services) {
    const auto all = New<CompositePresentation>();
    const auto whileHosted = [&](const SimID& sim, const Ref<DeferredClient::IPresentation>& presentation) {
        all->AddComponentPresentation(
            New<DeferredClient::SimBoundPresentation>(Presentation()->Dispatcher(), sim, presentation));
    };
    whileHosted(Sim::MetaSimulation::SimID(), New<QuestManagerPresentation>(RefTo(&services)));
    whileHosted(Sim::ZidorSim::SimID, New<ZidorSimQuestListenerPresentation>(RefTo(&services)));
    all->AddComponentPresentation(MakeTutorialPresentation(services)); // last: it may hold up what follows
    return all;
}

static Ref<ClientSystemManager> MakeSystems(Container& services, const World& world) {
    const auto systems = New<ClientSystemManager>(services.Resolve<IFrameUpdateRegistry>());
    systems->Register(New<GameConstruct>(services.Resolve<PlayersGame>()->Game.Frame, MakePresentation(services),
                                         *services.Resolve<IClock>(), world.GameTime, cLongestFrame));
    systems->Register(New<PerformanceMetricsTracker>(
        *services.Resolve<QzConfig>(), services.Resolve<IClock>(),
        services.Has<IClientTelemetry>() ? services.Resolve<IClientTelemetry>() : nullptr, world));
    systems->Register(New<SessionRestartListener>(RefTo(&services)));
    RegisterSessionSystems(services, *systems);
    systems->Register(New<DCCEventsListener>(RefTo(&services)));
    return systems;
}

static Routine KeepPlaying(Ref<AudioEvents> audio, const World& world) {
    for (;; co_await NextFrame()) audio->Update(world.RealFrameSeconds());
}

static Ref<AudioEvents> MakeAudio(const ClientParts& parts) {
    const auto mixer = New<Engine::Mixer>(parts.clock, parts.sound);
    const auto audio = New<AudioEvents>(parts.world.MainThread, parts.files, mixer);
    parts.world.Routines.Start(KeepPlaying(audio, parts.world));
    return audio;
}

void InstallClient(Container& services, const ClientParts& parts) {
    SynchronizationContext& mainThread = parts.world.MainThread;
    const auto preferences = New<Preferences>(parts.playerFolder + "/preferences.json", parts.clock, mainThread);
    const auto composition = New<EnginePrefsDrivenConfig>(*parts.config, *preferences);
    const auto content = New<ProtoDataStore>(Presentation());
    const bool isPlayingOnline = composition->ConnectionMode == SessionConnectionMode::Online;

    services.AddInstance<IClock>(New<SharedClock>(parts.clock));
    services.AddInstance(parts.config);
    services.AddInstance(preferences);
    services.AddInstance(composition);
    services.AddInstance(New<GameClientServices>(preferences, parts.quit));
    services.AddInstance<ProtoDataStore, IProtoResolver>(content);
    services.AddInstance<IAssetLoader>(New<ShippedAssetLoader>(parts.templates, parts.files, mainThread));

    services.AddInstance<MainThread, DeferredClient::IEngineUtils, DeferredClient::IEngineAsyncUtils>(
        New<MainThread>(parts.world));
    services.AddInstance<FrameUpdates, IFrameUpdateRegistry>(New<FrameUpdates>());
    services.AddInstance(New<EngineTimeScaleManager>(parts.world.GameTime));
    services.AddInstance(New<QzAudioManager>(MakeAudio(parts)));
    services.AddSingle<IQzHttpClient>([](Container&) { return New<HttpClient>(); });
    InstallGame(services, {.Clock = parts.clock,
                           .World = parts.world,
                           .InstalledFiles = parts.installedFiles,
                           .PlayerFolder = parts.playerFolder,
                           .IsPlayingOnline = isPlayingOnline});
    InstallAssetDownloads(services, {.PlayerFolder = parts.playerFolder,
                                     .BuiltinFolder = parts.installedFiles + "/Bundles",
                                     .InstalledFiles = StreamingAssets(parts.installedFiles),
                                     .Templates = &parts.templates,
                                     .Pictures = &parts.files,
                                     .IsPlayingOnline = isPlayingOnline});
    InstallSessionServices(services,
                           {.Clock = parts.clock, .MainThread = mainThread, .PlayerFolder = parts.playerFolder});
    services.AddSingle<ClientSystemManager>([&world = parts.world](Container& c) { return MakeSystems(c, world); });
    services.AddSingle<CrashlyticsDebugger>([](Container& c) {
        return New<CrashlyticsDebugger>(c.Has<ICrashReporter>() ? c.Resolve<ICrashReporter>() : nullptr);
    });
    services.AddInstance(New<Synchronizer>());
    services.AddInstance(New<TemporaryDataStoreService>());
    services.AddSingle<ExceptionManager>([](Container& c) { return New<ExceptionManager>(RefTo(&c)); });
    InstallDataProviding(services);
    InstallPrebingo(services);
    InstallRoomScreens(services);
    InstallMetaScreens(services);
    InstallSessionFeatures(services);
    InstallMinigames(services);
    InstallTutorial(services);
}

void OpenBootScene(Container& services, World& world, Templates& templates) {
    const Ref<SceneObject> root = templates.Get("UI/Root").Instantiate(&world.Root());
    auto* ui = root->Get<UIManager>();
    services.AddInstance(RefTo(ui));
    InstallScreenEffects(services, *root);
    services.AddInstance(RefTo(&root->Add<EventSystemManager>()));
    ui->Quit = [quit = services.Resolve<GameClientServices>()] { quit->Quit(); };
    SceneObject& layer = *root->Find(LayerName(UILayerId::LoadingScreenLayer));
    ui->LoadingScreen = templates.Get("UI/LoadingScreen").Instantiate(&layer)->Get<LoadingScreenLogic>();
}

void RegisterShellTypes() {
    RegisterPrebingoTypes();
    RegisterTutorialTypes();
    Types::Register({&TypeOf<LoadingScreenLogic>(), &TypeOf<LoadingBar>(), &TypeOf<AudioEventPoster>(),
                     &TypeOf<PostSoundEvent>(), &TypeOf<AudioListenerCoordinator>(), &TypeOf<AudioAnimationEvents>(),
                     &TypeOf<AnimationEventReceiver>()});
}

} // namespace Brackwen::Client
