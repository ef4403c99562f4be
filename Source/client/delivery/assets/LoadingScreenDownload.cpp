#include "client/delivery/assets/LoadingScreenDownload.h"

#include "client/session/AppStateChangedEvent.h"
#include "client/shell/boot/BuiltInLocStrings.h"
#include "core/events/Publish.h"
#include "core/events/Subscriber.h"
#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"

namespace Brackwen::Client {

void AssetDownloadEvent::Describe(DescriptionOf<AssetDownloadEvent>&) {}

// Turns the news of a download into a bar that fills once while it loads, and once while it unpacks.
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
        if (isUnpacking) _mostToUnpack = std::max(_mostToUnpack, status.BundlesRemainingToUnpack);
        const int64_t total = isUnpacking ? _mostToUnpack : status.TotalRemoteBytes() + status.TotalLocalBytes();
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
    int32_t _mostToUnpack = 0;
};

// Whether to try once more.
static Task<bool> AskAfter(DownloadError error, Ref<ProgressController> controller) {
    using Strings = BuiltInLocStrings;
    if (!controller) co_return false;
    switch (error) {
    case DownloadError::FileCopyTimeout:
        co_return co_await controller->ShouldRetry(Strings::ERROR_OCCURRED, Strings::FILE_COPY_TIMEOUT);
    case DownloadError::ConnectionFailed:
        co_return co_await controller->ShouldRetry(Strings::CONNECTION_FAILED, Strings::PROMPT_RECONNECT);
    case DownloadError::DiskFull:
        co_await controller->ConfirmExit(Strings::DISK_FULL, Strings::PROMPT_DISK_FULL);
        co_return false;
    default: co_return co_await controller->ShouldRetry(Strings::ERROR_OCCURRED, Strings::FAILED_TO_DOWNLOAD);
    }
}

Task<bool> DownloadOnLoadingScreen(IClock& clock, std::string group, Ref<ProgressController> controller,
                                   Download download) {
    LoadingScreenBar bar(controller);
    for (;;) {
        const TimeSpan start = clock.Elapsed();
        Ref<ProgressStatus> last;
        const auto publish = [&](const char* status, DownloadError error) {
            AssetDownloadEvent event{.GroupName = group, .Status = status};
            event.ElapsedSeconds = static_cast<float>((clock.Elapsed() - start).TotalSeconds());
            if (error != DownloadError::None) event.Error = NameOf(error);
            if (last) {
                event.DownloadSize = last->TotalRemoteBytes();
                event.LocalSize = last->TotalLocalBytes();
                event.RemainingDownloadSize = last->RemoteBytesLeft;
                event.RemainingLocalSize = last->LocalBytesLeft;
            }
            PublishGlobal(Sim::ClientEventDomains::Presentation(), event);
        };
        Subscriber app;
        app.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), [&publish](const AppStateChangedEvent& event) {
            if (event.StateChange == AppStateChange::Paused) publish("paused", DownloadError::None);
            if (event.StateChange == AppStateChange::Unpaused) publish("unpaused", DownloadError::None);
        });
        publish("start", DownloadError::None);
        const DownloadError error = co_await download([&](const Ref<ProgressStatus>& status) {
            const bool isFirst = !std::exchange(last, status);
            if (isFirst) publish("update", DownloadError::None);
            bar.Show(*status);
        });
        publish(error == DownloadError::None ? "complete" : "error", error);
        Core::QzLogger::LogNormal("LoginFlow", "[Content] The {0} download took {1} seconds and ended with {2}", group,
                                  (clock.Elapsed() - start).TotalSeconds(), NameOf(error));
        if (error == DownloadError::None) co_return true;
        if (!co_await AskAfter(error, controller)) co_return false;
    }
}

} // namespace Brackwen::Client
