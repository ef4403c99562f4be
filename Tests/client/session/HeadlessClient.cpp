#include "client/session/HeadlessClient.h"

#include "content/compiler/ProtoDataCompiler.h"
#include "content/compiler/ProtoSources.h"
#include "core/config/QzConfig.h"
#include "core/events/Publish.h"
#include "engine/device/Files.h"
#include "runtime/types/Types.h"
#include "server/ServerTypes.h"

#include <gtest/gtest.h>

#include <filesystem>

namespace Brackwen::Client::Testing {

namespace {

struct NoExceptionHandler final : Object, DeferredClient::IExceptionHandler {
    bool TryHandle(const std::exception_ptr&) override { return false; }
};

} // namespace

const StreamingAssets& GameFiles() {
    static const StreamingAssets sFiles = [] {
        Server::RegisterServerTypes();
        const Sim::Proto::ProtoTypeRegistry types(Types::In("BrackwenSim"));
        Sim::Proto::ProtoDataCompilerConfig config;
        config.TypesForExpressionGlobalContext = {
            Config::QzConfig::CreateFromJson(R"({"type": "Brackwen.Sim.GlobalContexts.Env"})")};
        Sim::Proto::ProtoRawData raw;
        ReadSources(std::filesystem::path(__FILE__).parent_path() / "../../../Data/content", types, raw);
        const std::vector<uint8_t> bytes = Sim::Proto::ProtoDataCompiler(config, types).Compile(raw)->SaveToBinary();
        const std::string folder = testing::TempDir() + "game_files";
        Engine::WriteFileWhole(folder + "/protoData_app.bytes", std::string(bytes.begin(), bytes.end()));
        Engine::WriteFileWhole(folder + "/protoData_app.bytes.version", "1a2b");
        return StreamingAssets(folder);
    }();
    return sFiles;
}

HeadlessClient::HeadlessClient(IClock& clock, bool isPlayingOnline)
    : clock(clock), game({.Clock = clock,
                          .MainThread = main,
                          .Content = LoadGameContent(GameFiles(), environment),
                          .Environment = environment,
                          .Failures = New<NoExceptionHandler>(),
                          .IsPlayingOnline = isPlayingOnline}) {}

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
    main.Pump();
    game.Frame->PerformFrameWork(TimeSpan::FromMilliseconds(16));
    std::this_thread::yield();
}

} // namespace Brackwen::Client::Testing
