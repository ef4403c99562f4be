#include "client/session/HeadlessClient.h"

#include "client/session/GameContent.h"
#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

Ref<Sim::ProtoDataStore> LoadGameContent(const StreamingAssets& files,
                                         const Ref<Sim::GlobalContexts::Env>& environment) {
    auto content = New<Sim::ProtoDataStore>(Sim::ClientEventDomains::Presentation());
    content->SetLoadedData(ReadGameContent(files.LoadStreamingAssetBytes(cContentFile), environment));
    return content;
}

} // namespace Brackwen::Client

namespace Brackwen::Client::Testing {

namespace {

struct NoExceptionHandler final : Object, DeferredClient::IExceptionHandler {
    bool TryHandle(const std::exception_ptr&) override { return false; }
};

} // namespace

const StreamingAssets& GameFiles() {
    static const StreamingAssets sFiles("installed");
    return sFiles;
}

HeadlessClient::HeadlessClient(IClock& clock, bool isPlayingOnline, MultiplayerOptions multiplayer,
                               std::string dataFolder)
    : clock(clock), game({.Clock = clock,
                          .MainThread = main,
                          .Content = LoadGameContent(GameFiles(), environment),
                          .Environment = environment,
                          .Failures = New<NoExceptionHandler>(),
                          .IsPlayingOnline = isPlayingOnline,
                          .Multiplayer = std::move(multiplayer),
                          .PlayerFolder = std::move(dataFolder),
                          .IsNetworkReachable = [] { return true; }}) {}

void HeadlessClient::SignInOffline(const std::string& dataFolder, JsonObject env) {
    const SynchronizationContext::Scope scope(main);
    const auto session = New<OfflineMetaServerSession>(OfflineMetaServerSession::Services{
        .Clock = clock,
        .DataFolder = dataFolder,
        .Files = GameFiles(),
        .Content = game.Content,
        .Store = game.Shared.Store,
        .Debug = game.Debug,
        .Config = New<Config::QzConfig>(JsonObject{{"multiplayer", JsonObject{{"offline_QzID", 7}}}}),
        .Preferences = New<Engine::Preferences>(dataFolder + "/preferences.json", clock, main),
        .EnvConfig = std::move(env)});
    Await(session->InitializeServerAsync());
    Await(session->InitializeRemoteSimAsync());
    Play(session);
}

void HeadlessClient::Play(const Ref<IMetaServerSession>& session) {
    PublishGlobal(game.Presentation, MetaSessionCreated{session});
    PublishGlobal(game.Presentation, MetaSessionInstantiated{session});
    sim = game.HostPlayer(*session);
}

bool HeadlessClient::Do(Ref<ISimCommand> command) {
    const SynchronizationContext::Scope scope(main);
    return Await(game.Commands->CheckAndDispatchAsync(std::move(command)));
}

void HeadlessClient::Frame() {
    const SynchronizationContext::Scope scope(main);
    if (eachFrame) eachFrame();
    main.Pump();
    game.Frame->PerformFrameWork(frameTime);
    std::this_thread::yield();
}

} // namespace Brackwen::Client::Testing
