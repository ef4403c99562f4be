#include "client/boot/ClientInstaller.h"

#include "client/boot/Features.h"
#include "client/boot/PlayersGame.h"
#include "client/boot/SessionRestartListener.h"
#include "content/compiler/ProtoDataStore.h"
#include "engine/audio/AudioEvents.h"
#include "engine/audio/Mixer.h"
#include "engine/device/Http.h"
#include "features/loading/LoadingScreenLogic.h"
#include "features/lobby/MetaGameState.h"
#include "features/quests/QuestPresentations.h"
#include "features/tutorial/TutorialPresentation.h"
#include "game/EventDomains.h"
#include "runtime/time/SharedClock.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/GameClientServices.h"
#include "screens/assets/ShippedAssetLoader.h"
#include "screens/audio/QzAudioManager.h"
#include "screens/frame/EngineTimeScaleManager.h"
#include "screens/frame/FrameUpdates.h"
#include "screens/frame/GameConstruct.h"
#include "screens/frame/MainThread.h"
#include "screens/frame/PerformanceMetricsTracker.h"
#include "screens/frame/SimBoundPresentation.h"
#include "screens/navigation/Synchronizer.h"
#include "screens/navigation/TemporaryDataStoreService.h"
#include "screens/ui/effects/ScreenEffects.h"
#include "screens/ui/root/EventSystemManager.h"
#include "screens/ui/root/UIManager.h"
#include "session/SessionInstaller.h"
#include "session/delivery/assets/AssetDownloads.h"
#include "session/delivery/patches/DCCInstaller.h"
#include "session/diagnostics/CrashlyticsDebugger.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using DeferredClient::ClientSystemManager;
using DeferredClient::CompositePresentation;
using DeferredClient::GameConstruct;
using Engine::AudioEvents;
using Sim::ClientEventDomains::Presentation;

// Creates the presentations of quests and the tutorial. Quest presentations only run while their simulation is hosted.
static Ref<CompositePresentation> MakePresentation(Container& services) {
    const auto all = New<CompositePresentation>();
    const auto addWhileHosted = [&](const SimID& sim, const Ref<DeferredClient::IPresentation>& presentation) {
        all->AddComponentPresentation(
            New<DeferredClient::SimBoundPresentation>(Presentation()->Dispatcher(), sim, presentation));
    };
    addWhileHosted(MetaSimulation::SimID(), New<QuestManagerPresentation>(RefTo(&services)));
    addWhileHosted(Sim::ZidorSim::SimID, New<ZidorSimQuestListenerPresentation>(RefTo(&services)));
    all->AddComponentPresentation(MakeTutorialPresentation(services)); // last, because it would delay the others
    return all;
}

// Returns the player's current location in the lobby, or an empty string outside of it.
static std::string PlaceOfPlayer(Container& services) {
    const auto lobby =
        services.Has<NavState>() ? services.Resolve<NavState>()->ActiveNavState().As<MetaGameState>() : nullptr;
    return lobby ? TextOf(lobby->CurrentSubstate()) : "";
}

static Ref<ClientSystemManager> MakeSystems(Container& services, const World& world) {
    const auto systems = New<ClientSystemManager>(services.Resolve<IFrameUpdateRegistry>());
    systems->Register(New<GameConstruct>(services.Resolve<PlayersGame>()->Game.Frame, MakePresentation(services),
                                         *services.Resolve<IClock>(), world.GameTime, World::cLongestFrame));
    systems->Register(New<PerformanceMetricsTracker>(
        services, world, [container = WeakTo(&services)] { return PlaceOfPlayer(*container.Lock()); }));
    systems->Register(New<SessionRestartListener>(RefTo(&services)));
    RegisterSessionSystems(services, *systems);
    systems->Register(New<DCCEventsListener>(RefTo(&services)));
    StartFeatures(services, *systems);
    return systems;
}

static Routine UpdateAudioEachFrame(Ref<AudioEvents> audio, const World& world) {
    for (;; co_await NextFrame()) audio->Update(world.RealFrameSeconds());
}

static Ref<AudioEvents> MakeAudio(const ClientParts& parts) {
    const auto mixer = New<Engine::Mixer>(parts.clock, parts.sound);
    const auto audio = New<AudioEvents>(parts.world.MainThread, parts.files, mixer);
    for (const char* volume : {"MusicVolume", "SoundVolume"})
        audio->SetParameter(volume, 1); // default volume until the player's settings are applied
    parts.world.Routines.Start(UpdateAudioEachFrame(audio, parts.world));
    return audio;
}

void InstallClient(Container& services, const ClientParts& parts) {
    SynchronizationContext& mainThread = parts.world.MainThread;
    const auto preferences = New<Preferences>(parts.playerFolder + "/preferences.json", parts.clock, mainThread);
    const auto setup = New<EnginePrefsDrivenConfig>(*parts.config, *preferences);
    const auto content = New<ProtoDataStore>(Presentation());
    const bool isPlayingOnline = setup->ConnectionMode == SessionConnectionMode::Online;

    services.AddInstance<IClock>(New<SharedClock>(parts.clock));
    services.AddInstance(parts.config);
    services.AddInstance(preferences);
    services.AddInstance(setup);
    services.AddInstance(New<GameClientServices>(preferences, parts.quit));
    services.AddInstance<ProtoDataStore, IProtoResolver>(content);
    services.AddInstance<IAssetLoader>(New<ShippedAssetLoader>(parts.templates, parts.files, mainThread));

    services.AddInstance<MainThread, DeferredClient::IEngineUtils, DeferredClient::IEngineAsyncUtils>(
        New<MainThread>(parts.world));
    services.AddInstance<FrameUpdates, IFrameUpdateRegistry>(New<FrameUpdates>());
    services.AddInstance(New<EngineTimeScaleManager>(parts.world.GameTime));
    const Ref<AudioEvents> audio = MakeAudio(parts);
    services.AddInstance(audio); // the small slot machines use its mixer
    services.AddInstance(New<QzAudioManager>(audio));
    services.AddSingle<IQzHttpClient>([](Container&) { return New<HttpClient>(); });
    InstallGame(services, {.Clock = parts.clock,
                           .World = parts.world,
                           .InstalledFiles = parts.installedFiles,
                           .PlayerFolder = parts.playerFolder,
                           .IsPlayingOnline = isPlayingOnline,
                           .IsForTesters = parts.isForTesters});
    InstallAssetDownloads(services, {.PlayerFolder = parts.playerFolder,
                                     .BuiltinFolder = parts.installedFiles + "/Bundles",
                                     .InstalledFiles = StreamingAssets(parts.installedFiles),
                                     .Templates = &parts.templates,
                                     .Media = &parts.files,
                                     .Animations = &parts.animations,
                                     .IsPlayingOnline = isPlayingOnline});
    InstallSessionServices(services,
                           {.Clock = parts.clock, .MainThread = mainThread, .PlayerFolder = parts.playerFolder});
    services.AddSingle<ClientSystemManager>([&world = parts.world](Container& c) { return MakeSystems(c, world); });
    services.AddSingle<CrashlyticsDebugger>(
        [](Container& c) { return New<CrashlyticsDebugger>(c.TryResolve<ICrashReporter>()); });
    services.AddInstance(New<Synchronizer>());
    services.AddInstance(New<TemporaryDataStoreService>());
    services.AddSingle<ExceptionManager>([](Container& c) { return New<ExceptionManager>(RefTo(&c)); });
    InstallFeatures(services);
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

} // namespace Brackwen::Client
