#pragma once
// Downloads groups of assets, either while the player waits or in the background.
//
//     const DownloadError error = co_await downloads->InitialDownloadAsync(showProgress);
//     if (error == DownloadError::DiskFull) AskForSpace();
//
//     downloads->Initialize(content);                 // groups and their conditions, as defined in the content
//     co_await downloads->DownloadAsync(context, showProgress);
//     downloads->StartBackgroundDownload();           // everything else, while no other download is running
//
// A network download is restarted after ten seconds without progress, and fails after fifteen. The time for which the
// game is paused doesn't count.
#include "core/events/Subscriber.h"
#include "engine/device/Device.h"
#include "game/downloads/ProtoContentDownload.h"
#include "screens/assets/ContentFiles.h"
#include "screens/assets/ExpansionFiles.h"
#include "screens/assets/Pref.h"
#include "session/AppStateChangedEvent.h"
#include "session/delivery/assets/DownloadProgress.h"
#include "session/delivery/assets/PreloadQueue.h"

namespace Brackwen::Client {

class RunningRequests;

class ContentDownloadManager final : public Object, public DeferredClient::IPerFrameUpdate {
public:
    using Groups = std::vector<Ref<AssetGroup>>;
    struct Services {
        IClock& Clock;
        Ref<AssetManager> Assets;
        Ref<ContentFiles> Files;
        Ref<Engine::Preferences> Preferences;
        std::function<Engine::Reachability()> Network;
        ExpansionFiles Expansion = {};
    };
    explicit ContentDownloadManager(Services services);

    // The following functions select the groups for the next download. SetDownloadAll() selects all groups, so groups
    // added after it are ignored.
    void Initialize(const Ref<ProtoContentDownload>& content);
    void AddDownloadGroups(const std::vector<std::string>& names);
    void SetDownloadAll();

    // The following functions download the selected groups.
    Task<DownloadError> DownloadAsync(Ref<DownloadConditionContext> context, ProgressCallback progress);
    Task<DownloadError> DownloadAsync(ProgressCallback progress);
    Task<DownloadError> RetryDownloadAsync(ProgressCallback progress); // downloads all groups selected so far
    Task<DownloadError> DownloadAllContentAsync(ProgressCallback progress);

    Task<DownloadError> InitialDownloadAsync(ProgressCallback progress); // downloads what the game needs to start
    Task<DownloadError> DownloadGroupsAsync(Groups groups, ProgressCallback progress);

    // Background downloads don't report failures: the next download finds what is still missing.
    Task<> BackgroundDownloadContent(Groups groups);
    Task<> BackgroundDownloadAllContent() { return BackgroundDownloadContent(GetAllContent()); }
    Task<> BackgroundDownLoadListBundle(std::vector<Ref<BundleEntry>> bundles);
    void StartBackgroundDownload() { _preload.Fill(GetAllContent()); }

    Groups GetAllContent() const;

    int32_t Priority() const override { return 0; }
    void Update(float) override { _preload.Update(); }

private:
    Groups FindGroups(const std::vector<std::string>& names) const; // searches all manifests
    Task<DownloadError> DownloadRemote(RunningRequests& running, std::function<void()> report);
    void OnAppStateChanged(const AppStateChangedEvent& event);

    const Services _services;
    PreloadQueue _preload;
    std::vector<Ref<ProtoConditionalDownload>> _pending;   // downloads whose condition hasn't been met yet
    std::vector<std::string> _downloadGroups, _toDownload; // groups selected so far, and those for the next download
    bool _downloadAll = false;
    bool _isPaused = false;
    TimeSpan _lastPauseEnd;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
