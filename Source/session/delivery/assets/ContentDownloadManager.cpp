#include "session/delivery/assets/ContentDownloadManager.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "session/delivery/assets/MissingContent.h"
#include "session/delivery/assets/RunningRequests.h"

namespace Brackwen::Client {

using Core::QzLogger;

static constexpr const char* cChannel = "Content";
static constexpr const char* cAll = "All";
static constexpr const char* cRequestedGroups = "QzInitialDownloadGroups"; // preference key
static constexpr TimeSpan cMaxCopyStall = TimeSpan::FromSeconds(20);
static constexpr TimeSpan cStallBeforeRetry = TimeSpan::FromSeconds(10), cMaxDownloadStall = TimeSpan::FromSeconds(15);

std::string_view NameOf(DownloadError error) noexcept {
    constexpr std::string_view cNames[]{"None", "FileCopyTimeout", "ConnectionFailed", "DiskFull", "Unknown"};
    return cNames[static_cast<size_t>(error)];
}

namespace {

// Measures how long a download has made no progress, excluding the time for which the game was paused.
class StallWatch {
public:
    StallWatch(const IClock& clock, const bool& isPaused, const TimeSpan& lastPauseEnd, int64_t bytesRemaining)
        : _clock(clock), _isPaused(isPaused), _lastPauseEnd(lastPauseEnd), _bytesRemaining(bytesRemaining) {}

    TimeSpan TimeWithoutProgress(int64_t bytesRemaining) {
        if (std::exchange(_bytesRemaining, bytesRemaining) != bytesRemaining || _isPaused) _since = _clock.Elapsed();
        return _clock.Elapsed() - std::max(_since, _lastPauseEnd); // the game may not run any frames during a pause
    }

private:
    const IClock& _clock;
    const bool& _isPaused;
    const TimeSpan& _lastPauseEnd;
    int64_t _bytesRemaining;
    TimeSpan _since = _clock.Elapsed();
};

// While in scope, file copies may slow down the frame rate, because the player is waiting for a download.
class LongFramesScope {
public:
    explicit LongFramesScope(Ref<ContentDownloader> downloader) : _downloader(std::move(downloader)) {
        _downloader->SetTargetDownloadFrameRate(4);
    }
    ~LongFramesScope() { _downloader->ResetDownloadFrameRate(); }
    LongFramesScope(const LongFramesScope&) = delete;

private:
    const Ref<ContentDownloader> _downloader;
};

// Logs how long each phase of a download took.
class PhaseLog {
public:
    explicit PhaseLog(const IClock& clock) : _clock(clock) {}
    void EndPhase(const char* phase) {
        const TimeSpan now = _clock.Elapsed();
        QzLogger::LogNormal(cChannel, "[Content] {0} took {1} seconds", phase,
                            (now - std::exchange(_since, now)).TotalSeconds());
    }

private:
    const IClock& _clock;
    TimeSpan _since = _clock.Elapsed();
};

} // namespace

ContentDownloadManager::ContentDownloadManager(Services services)
    : _services(std::move(services)), _preload(_services.Clock, _services.Assets) {
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                {this, &ContentDownloadManager::OnAppStateChanged});
}

void ContentDownloadManager::OnAppStateChanged(const AppStateChangedEvent& event) {
    using enum AppStateChange;
    const AppStateChange change = event.StateChange;
    if (change == LostFocus || change == Paused) _isPaused = true;
    if (change == GainedFocus || change == Unpaused) {
        _isPaused = false;
        _lastPauseEnd = _services.Clock.Elapsed();
    }
    _services.Assets->Downloader->IsPaused = _isPaused;
    if (change == Restarting || change == Exiting) _services.Assets->Shutdown();
}

void ContentDownloadManager::Initialize(const Ref<ProtoContentDownload>& content) {
    if (!content) return;
    const auto& conditional = content->ConditionalDownloads();
    _pending.insert(_pending.end(), conditional.begin(), conditional.end());
    AddDownloadGroups(content->InitialDownloadGroups());
}

void ContentDownloadManager::AddDownloadGroups(const std::vector<std::string>& names) {
    for (const std::string& name : names) {
        if (name == cAll) SetDownloadAll();
        if (_downloadAll) return;
        if (std::ranges::find(_downloadGroups, name) != _downloadGroups.end()) continue;
        _downloadGroups.push_back(name);
        _toDownload.push_back(name);
    }
}

void ContentDownloadManager::SetDownloadAll() {
    _downloadGroups.clear();
    _toDownload = {cAll};
    _downloadAll = true;
}

ContentDownloadManager::Groups ContentDownloadManager::FindGroups(const std::vector<std::string>& names) const {
    Groups groups;
    for (const auto& [manifestName, manifest] : _services.Assets->RemoteManifest)
        for (const std::string& name : names)
            if (const Ref<AssetGroup> group = manifest->GetDownloadGroupByName(name)) groups.push_back(group);
    return groups;
}

ContentDownloadManager::Groups ContentDownloadManager::GetAllContent() const { return FindGroups({cAll}); }

Task<DownloadError> ContentDownloadManager::DownloadAsync(Ref<DownloadConditionContext> context,
                                                          ProgressCallback progress) {
    std::erase_if(_pending, [&](const auto& download) {
        if (_downloadAll) return true;
        if (!download->ShouldDownload(context)) return false;
        AddDownloadGroups(download->DownloadGroups());
        return true;
    });
    if (_pending.empty() && !_downloadAll) SetDownloadAll(); // all conditions have been met
    return DownloadAsync(std::move(progress));
}

Task<DownloadError> ContentDownloadManager::DownloadAsync(ProgressCallback progress) {
    _services.Preferences->SetText(cRequestedGroups, Join(_downloadGroups, "|"));
    return DownloadGroupsAsync(FindGroups(std::exchange(_toDownload, {})), std::move(progress));
}

Task<DownloadError> ContentDownloadManager::RetryDownloadAsync(ProgressCallback progress) {
    _toDownload.clear();
    if (_downloadAll) return DownloadAllContentAsync(std::move(progress));
    return DownloadGroupsAsync(FindGroups(_downloadGroups), std::move(progress));
}

Task<DownloadError> ContentDownloadManager::DownloadAllContentAsync(ProgressCallback progress) {
    SetDownloadAll();
    return DownloadAsync(std::move(progress));
}

Task<DownloadError> ContentDownloadManager::InitialDownloadAsync(ProgressCallback progress) {
    try {
        co_await SaveContentFromExpansionFile(_services.Assets, _services.Expansion);
        co_await _services.Files->SaveStreamingFilesToData();
    } catch (const IOException& e) {
        QzLogger::LogError(cChannel, "[Content] installed files can't be copied: {0}", e.Message());
        co_return DownloadError::DiskFull;
    }
    const Ref<AssetGroup> all = _services.Assets->RemoteManifest.At("stableManifest")->GetDownloadGroupByName(cAll);
    co_return co_await DownloadGroupsAsync({all}, std::move(progress));
}

Task<DownloadError> ContentDownloadManager::DownloadGroupsAsync(Groups groups, ProgressCallback progress) {
    const Ref<AssetManager> assets = _services.Assets;
    PhaseLog log(_services.Clock);
    const MissingContent missing = FindMissingContent(*assets->Files, groups);
    log.EndPhase("Collecting the missing content");
    std::vector<Ref<DownloadEntry>> local, remote;
    int64_t localBytes = 0, remoteBytes = 0;
    for (const Ref<DownloadEntry>& entry : missing.ToDownload) {
        const bool isBuiltin = assets->IsBuiltinAsset(entry->hash);
        (isBuiltin ? local : remote).push_back(entry);
        (isBuiltin ? localBytes : remoteBytes) += entry->size;
        QzLogger::LogNormal(cChannel, "[Content] {0} Entry: {1} {2} {3} {4}", isBuiltin ? "Builtin" : "Download",
                            entry->name, entry->size, NameOf(entry->compression), entry->hash);
    }
    log.EndPhase("Computing downloadable content metadata");
    QzLogger::LogNormal(cChannel, "[Content] Downloading {0} bytes and loading {1} bytes of built-in data", remoteBytes,
                        localBytes);

    RunningRequests running(assets);
    const auto status = New<ProgressStatus>(remoteBytes, localBytes);
    const std::function<void()> report = [&running, &progress, status] {
        running.Update();
        const DownloadState state = status->State();
        if (state == DownloadState::LocalDownload) status->LocalBytesLeft = running.BytesRemaining();
        if (state == DownloadState::RemoteDownload) status->RemoteBytesLeft = running.BytesRemaining();
        status->BundlesRemainingToUnpack =
            state == DownloadState::Unpacking ? static_cast<int32_t>(running.RequestCount()) : running.UnpackCount();
        if (state == DownloadState::Unpacking && running.IsEmpty()) status->SetCurrentState(DownloadState::Done);
        if (progress) progress(status);
    };

    const LongFramesScope frames(assets->Downloader);
    status->SetCurrentState(DownloadState::LocalDownload);
    running.StartRequests(missing.ToUnpack);
    running.StartRequests(local);
    report();
    for (StallWatch stall(_services.Clock, _isPaused, _lastPauseEnd, running.BytesRemaining()); running.IsDownloading();
         report()) {
        if (stall.TimeWithoutProgress(running.BytesRemaining()) >= cMaxCopyStall) {
            running.LogStalled();
            co_return DownloadError::FileCopyTimeout;
        }
        co_await Yield();
    }

    log.EndPhase("Local download");
    status->SetCurrentState(DownloadState::RemoteDownload);
    running.StartRequests(remote);
    report();
    if (running.IsDownloading())
        if (const DownloadError error = co_await DownloadRemote(running, report); error != DownloadError::None) {
            running.LogStalled();
            // CancelAllDownloads also cancels unrelated downloads, so it is only called while this download is running.
            if (running.IsDownloading()) assets->Downloader->CancelAllDownloads();
            co_return error;
        }

    log.EndPhase("Remote download");
    for (status->SetCurrentState(DownloadState::Unpacking); !running.IsEmpty(); report()) co_await Yield();
    log.EndPhase("Remaining unpack requests");
    co_return DownloadError::None;
}

Task<DownloadError> ContentDownloadManager::DownloadRemote(RunningRequests& running, std::function<void()> report) {
    StallWatch stall(_services.Clock, _isPaused, _lastPauseEnd, running.BytesRemaining());
    for (bool mayRetry = true; running.IsDownloading(); report()) {
        const TimeSpan stalled = stall.TimeWithoutProgress(running.BytesRemaining());
        if (stalled >= cMaxDownloadStall)
            co_return running.IsDiskFull() ? DownloadError::DiskFull : DownloadError::ConnectionFailed;
        if (stalled < cStallBeforeRetry)
            mayRetry = true;
        else if (std::exchange(mayRetry, false))
            running.RetryDownloads();
        co_await Yield();
    }
    if (!running.HasFailures()) co_return DownloadError::None;
    if (_services.Network() == Engine::Reachability::None) co_return DownloadError::ConnectionFailed;
    co_return running.IsDiskFull() ? DownloadError::DiskFull : DownloadError::Unknown;
}

Task<> ContentDownloadManager::BackgroundDownloadContent(Groups groups) {
    for (const Ref<AssetGroup>& group : groups) {
        const MissingContent missing = FindMissingContent(*_services.Assets->Files, {group});
        RunningRequests running(_services.Assets);
        running.StartRequests(missing.ToDownload);
        running.StartRequests(missing.ToUnpack);
        for (; !running.IsEmpty(); running.Update()) co_await Yield();
    }
}

Task<> ContentDownloadManager::BackgroundDownLoadListBundle(std::vector<Ref<BundleEntry>> bundles) {
    RunningRequests running(_services.Assets);
    running.StartRequests({bundles.begin(), bundles.end()});
    for (; !running.IsEmpty(); running.Update()) co_await Yield();
}

} // namespace Brackwen::Client
