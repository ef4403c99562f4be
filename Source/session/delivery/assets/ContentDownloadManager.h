#pragma once
// Downloads groups of assets, either while the player waits or in the background.
//
//     const DownloadError error = co_await downloads->InitialDownloadAsync(showProgress);
//     if (error == DownloadError::DiskFull) AskForSpace();
//
//     downloads->Initialize(content);                 // groups that the game's content names, with conditions
//     co_await downloads->DownloadAsync(context, showProgress);
//     downloads->StartBackgroundDownload();           // all the rest, one after another, while nothing else is loaded
//
// A download over the network is restarted after ten seconds without progress, and given up after fifteen. The time for
// which the game is paused doesn't count.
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

    // These choose the groups to be downloaded next. SetDownloadAll() chooses all, so none can be added after it.
    void Initialize(const Ref<ProtoContentDownload>& content);
    void AddDownloadGroups(const std::vector<std::string>& names);
    void SetDownloadAll();

    // These download the chosen groups.
    Task<DownloadError> DownloadAsync(Ref<DownloadConditionContext> context, ProgressCallback progress);
    Task<DownloadError> DownloadAsync(ProgressCallback progress);
    Task<DownloadError> RetryDownloadAsync(ProgressCallback progress); // downloads all groups that were ever chosen
    Task<DownloadError> DownloadAllContentAsync(ProgressCallback progress);

    Task<DownloadError> InitialDownloadAsync(ProgressCallback progress); // downloads what the game can't begin without
    Task<DownloadError> DownloadGroupsAsync(Groups groups, ProgressCallback progress);

    // These don't report failures: the next download finds what is still missing.
    Task<> BackgroundDownloadContent(Groups groups);
    Task<> BackgroundDownloadAllContent() { return BackgroundDownloadContent(GetAllContent()); }
    Task<> BackgroundDownLoadListBundle(std::vector<Ref<BundleEntry>> bundles);
    void StartBackgroundDownload() { _preload.Fill(GetAllContent()); }

    Groups GetAllContent() const;

    int32_t Priority() const override { return 0; }
    void Update(float) override { _preload.Update(); }

private:
    Groups Find(const std::vector<std::string>& names) const; // in every manifest
    Task<DownloadError> DownloadRemote(RunningRequests& running, std::function<void()> report);
    void OnAppStateChanged(const AppStateChangedEvent& event);

    const Services _services;
    PreloadQueue _preload;
    std::vector<Ref<ProtoConditionalDownload>> _pending;   // those whose condition hasn't been met yet
    std::vector<std::string> _downloadGroups, _toDownload; // the groups chosen so far, and those for the next download
    bool _downloadAll = false;
    bool _isPaused = false;
    TimeSpan _lastPause; // when it ended
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
