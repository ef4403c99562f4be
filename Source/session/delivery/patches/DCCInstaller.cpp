#include "session/delivery/patches/DCCInstaller.h"

#include "content/patches/InvalidDCCVersionException.h"
#include "content/patches/Logger.h"
#include "game/EventDomains.h"
#include "session/delivery/configuration/CirraDownloader.h"
#include "session/delivery/patches/DCCFlow.h"
#include "session/delivery/patches/OfflineManifestDownloader.h"
#include "session/diagnostics/ExceptionManager.h"

namespace Brackwen::Client {

using DCC::Shared::DCCSegmentTracker_Multi;
using Engine::IQzHttpClient;

static Ref<DCCFetcher> MakeFetcher(Container& services, const ContentPatchHost& host) {
    const auto http = services.Resolve<IQzHttpClient>();
    const auto config = services.Resolve<Config::QzConfig>();
    IClock& clock = *services.Resolve<IClock>(); // the container keeps it alive
    const auto files = New<CirraDownloader_SDK>(clock, http, *config, host.PlayerFolder);
    std::function<Task<Manifest>(bool)> manifests;
    if (host.IsPlayingOnline)
        manifests = [online = New<OnlineManifestDownloader>(clock, http, config, host.Game.Sessions,
                                                            services.TryResolve<IAccountPatches>())](bool isLogin) {
            return online->DownloadManifest(isLogin);
        };
    else
        manifests = [offline = New<OfflineManifestDownloader>(OfflineManifestDownloader::Services{
                         http, config, host.InstalledFiles, host.Game.Sessions, files})](bool) {
            return offline->DownloadManifest();
        };
    return New<DCCFetcher>(DCCFetcher::Services{.Clock = clock,
                                                .DownloadManifest = std::move(manifests),
                                                .Main = files,
                                                .Fallback = New<FallbackDownloader>(http, *config),
                                                .PlayerFolder = host.PlayerFolder});
}

static Ref<DCCFlow> MakeFlow(Container& services, const ContentPatchHost& host) {
    const auto actions = services.Resolve<UIActionRegistry>();
    const MetaGame& game = host.Game;
    const auto player = [&game] { return game.Shared.MetaSim->Sim(); };
    return New<DCCFlow>(DCCFlow::Services{
        .Content = services.Resolve<ProtoDataStore>(),
        .Fetcher = services.Resolve<DCCFetcher>(),
        .Trackers = services.Resolve<DCCSegmentTracker_Multi>(),
        .Commands = game.Commands,
        .IsContentInUse =
            [&game] {
                return game.Frame->Status() == DeferredClient::WorkloadStatus::BlockingWork ||
                       game.GameService->IsListening();
            },
        .DownloadAssets =
            [player, downloads = services.TryResolve<IAssetDownloads>()] {
                return downloads ? downloads->LoadSessionAssets(player()) : CompletedTask();
            },
        .TriggerPoints = New<TriggerPointManager>(TriggerPointManager::Services{
            .Clock = *services.Resolve<IClock>(), .Actions = actions, .ActiveScene = host.ActiveScene}),
        .Attributes = New<SegmentAttributeReporter>(
            actions, game.Commands,
            RollingOfferServices{.Player = services.Resolve<ISimulationProvider<MetaSimulation>>(),
                                 .Offers = services.Resolve<RollingOfferManager>()})});
}

void InstallContentPatches(Container& services, const ContentPatchHost& host) {
    services.AddInstance(New<DCCSegmentTracker_Multi>([&game = host.Game]() -> std::optional<std::string> {
        const auto player = game.Shared.MetaSim->Sim();
        if (!player || player->DynamicDataHash.empty()) return {}; // without a patch, there are no segments
        return player->DynamicDataHash;
    }));
    services.AddSingle<RollingOfferManager>([host](Container& c) {
        return New<RollingOfferManager>(host.Game.Sessions, c.Resolve<ISimulationProvider<MetaSimulation>>());
    });
    services.AddSingle<DCCFetcher>([host](Container& c) { return MakeFetcher(c, host); });
    services.AddSingle<IContentPatches>([host](Container& c) { return MakeFlow(c, host); });
}

void DCCEventsListener::Initialize() {
    _subscriber.SubscribeGlobal(Sim::SimEventDomains::Meta(),
                                {this, &DCCEventsListener::OnDCCServerRequestUpdateEvent});
}

void DCCEventsListener::OnDCCServerRequestUpdateEvent(const DCCServerRequestUpdateEvent&) {
    DCC::Shared::Logger::Log("DCCEventsListener.OnDCCServerRequestUpdateEvent");
    _services.Lock()->Resolve<ExceptionManager>()->HandleException(
        std::make_exception_ptr(DCC::Shared::InvalidDCCVersionException()), ExceptionPresentation::Minor);
}

} // namespace Brackwen::Client
