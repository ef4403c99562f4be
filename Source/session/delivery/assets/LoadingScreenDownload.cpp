#include "session/delivery/assets/LoadingScreenDownload.h"

#include "core/events/Publish.h"
#include "core/events/Subscriber.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "screens/BuiltInLocStrings.h"
#include "screens/assets/ExpansionFiles.h"
#include "session/AppStateChangedEvent.h"

namespace Brackwen::Client {

void AssetDownloadEvent::Describe(DescriptionOf<AssetDownloadEvent>&) {}

namespace {

// Shows the progress of a download as a bar that fills up once while downloading, and once more while unpacking.
class LoadingScreenBar {
public:
    explicit LoadingScreenBar(Ref<ProgressController> controller) : _controller(std::move(controller)) {
        if (!_controller) return;
        _refreshText = _controller->ReleaseDisplayTextToExternal();
        _setProgress = _controller->ReleaseProgressBarToExternal();
    }
    ~LoadingScreenBar() {
        if (_controller) _controller->ResumeProgressBar();
    }

    void Show(const ProgressStatus& status) {
        if (!_setProgress) return;
        const bool isUnpacking = status.State() == DownloadState::Unpacking;
        if (isUnpacking) _maxToUnpack = std::max(_maxToUnpack, status.BundlesRemainingToUnpack);
        const int64_t total = isUnpacking ? _maxToUnpack : status.TotalRemoteBytes() + status.TotalLocalBytes();
        const int64_t left =
            isUnpacking ? status.BundlesRemainingToUnpack : status.RemoteBytesLeft + status.LocalBytesLeft;
        const bool isDone = total == 0 || status.State() == DownloadState::Done;
        if (isDone && _refreshText) _refreshText();
        _setProgress(isDone ? 1 : static_cast<float>(total - std::min(left, total)) / static_cast<float>(total));
    }

private:
    const Ref<ProgressController> _controller;
    std::function<void()> _refreshText;
    std::function<void(float)> _setProgress;
    int32_t _maxToUnpack = 0;
};

// Tells the player what went wrong, and returns whether to retry.
Task<bool> AskToRetry(DownloadError error, Ref<ProgressController> controller) {
    using Strings = BuiltInLocStrings;
    if (!controller) co_return false;
    switch (error) {
    case DownloadError::FileCopyTimeout:
        co_return co_await controller->ShouldRetry(Strings::ERROR_OCCURRED, Strings::FILE_COPY_TIMEOUT);
    case DownloadError::ConnectionFailed: {
        const std::array lines{Strings::CONNECTION_FAILED, Strings::PROMPT_RECONNECT}; // both are too long for a title
        co_return co_await controller->ShouldRetry(Strings::NETWORK_ERROR, LocalizedString::Join(lines, "\n\n"));
    }
    case DownloadError::DiskFull:
        co_await controller->ConfirmExit(Strings::DISK_FULL, Strings::PROMPT_DISK_FULL);
        co_return false;
    default: co_return co_await controller->ShouldRetry(Strings::ERROR_OCCURRED, Strings::FAILED_TO_DOWNLOAD);
    }
}

// Publishes the events of a single download attempt, and of the files from the platform's store that are unpacked
// during it. The elapsed time excludes the time for which the game was paused.
class DownloadReporter {
public:
    DownloadReporter(const IClock& clock, std::string group) : _clock(clock), _group(std::move(group)) {
        const auto& presentation = Sim::ClientEventDomains::Presentation();
        _subscriber.SubscribeGlobal(presentation,
                                    [this](const AppStateChangedEvent& event) { OnAppStateChanged(event); });
        _subscriber.SubscribeGlobal(presentation, [this](const OBBUnpackStartedEvent&) {
            _isUnpackingExpansion = true;
            Publish({.GroupName = cExpansion, .Status = DownloadStatus::Start});
        });
        _subscriber.SubscribeGlobal(presentation, [this](const OBBUnpackCompletedEvent& event) {
            Publish({.GroupName = cExpansion, .Status = DownloadStatus::Complete, .LocalSize = event.Bytes});
            _isUnpackingExpansion = false;
        });
    }

    void PublishStatus(const char* status, DownloadError error = DownloadError::None) const {
        AssetDownloadEvent event{.GroupName = _group, .Status = status};
        if (error != DownloadError::None) event.Error = NameOf(error);
        if (_progress) {
            event.DownloadSize = _progress->TotalRemoteBytes();
            event.LocalSize = _progress->TotalLocalBytes();
            event.RemainingDownloadSize = _progress->RemoteBytesLeft;
            event.RemainingLocalSize = _progress->LocalBytesLeft;
        }
        Publish(std::move(event));
    }
    void SetProgress(const Ref<ProgressStatus>& progress) { _progress = progress; }
    TimeSpan Elapsed() const { return _pausedAt.value_or(_clock.Elapsed()) - _start; }

private:
    static constexpr const char* cExpansion = "obb";

    void OnAppStateChanged(const AppStateChangedEvent& event) {
        const bool isPaused = event.StateChange == AppStateChange::Paused;
        if (!isPaused && event.StateChange != AppStateChange::Unpaused) return;
        if (isPaused && !_pausedAt) _pausedAt = _clock.Elapsed();
        const char* status = isPaused ? DownloadStatus::Paused : DownloadStatus::Unpaused;
        if (_isUnpackingExpansion)
            Publish({.GroupName = cExpansion, .Status = status});
        else
            PublishStatus(status);
        if (!isPaused && _pausedAt) _start += _clock.Elapsed() - *std::exchange(_pausedAt, std::nullopt);
    }
    void Publish(AssetDownloadEvent event) const {
        event.ElapsedSeconds = static_cast<float>(Elapsed().TotalSeconds());
        PublishGlobal(Sim::ClientEventDomains::Presentation(), event);
    }

    const IClock& _clock;
    const std::string _group;
    TimeSpan _start = _clock.Elapsed();
    std::optional<TimeSpan> _pausedAt;
    Ref<ProgressStatus> _progress;
    bool _isUnpackingExpansion = false;
    Subscriber _subscriber;
};

} // namespace

Task<bool> DownloadOnLoadingScreen(IClock& clock, std::string group, Ref<ProgressController> controller,
                                   Download download) {
    LoadingScreenBar bar(controller);
    bool isUpdateReported = false; // true if any attempt has reported an update
    for (;;) {
        DownloadReporter reporter(clock, group);
        reporter.PublishStatus(DownloadStatus::Start);
        const DownloadError error = co_await download([&](const Ref<ProgressStatus>& status) {
            reporter.SetProgress(status);
            const bool hasFilesToLoad = status->TotalRemoteBytes() + status->TotalLocalBytes() > 0;
            if (hasFilesToLoad && !std::exchange(isUpdateReported, true))
                reporter.PublishStatus(DownloadStatus::Update);
            bar.Show(*status);
        });
        reporter.PublishStatus(error == DownloadError::None ? DownloadStatus::Complete : DownloadStatus::Error, error);
        const double seconds = reporter.Elapsed().TotalSeconds();
        if (error == DownloadError::None) {
            Core::QzLogger::LogNormal("LoginFlow", "[Content] Downloading {0} assets took {1} seconds", group, seconds);
            co_return true;
        }
        Core::QzLogger::LogNormal("LoginFlow", "[Content] Failed {0} download attempt took {1} seconds: {2}", group,
                                  seconds, NameOf(error));
        if (!co_await AskToRetry(error, controller)) co_return false;
    }
}

} // namespace Brackwen::Client
