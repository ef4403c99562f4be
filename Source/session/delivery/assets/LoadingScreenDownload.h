#pragma once
// A download that the player waits for: the loading screen shows its progress, and if it fails, the player is asked
// whether to try again.
//
//     const bool isComplete = co_await DownloadOnLoadingScreen(
//         clock, "initial", progress, [=](ProgressCallback report) { return downloads->InitialDownloadAsync(report); });
//
// Without a ProgressController nothing is shown or asked. What happens is published on the presentation domain,
// as an AssetDownloadEvent; DownloadTelemetry.h reports it.
#include "core/dataflow/ProgressController.h"
#include "runtime/time/Clock.h"
#include "session/delivery/assets/DownloadProgress.h"

namespace Brackwen::Client {

using Core::Dataflow::ProgressController;

namespace DownloadStatus {
inline constexpr const char *Start = "start", *Update = "update", *Paused = "paused", *Unpaused = "unpaused",
                            *Complete = "complete", *Error = "error";
}

struct AssetDownloadEvent {
    std::string GroupName; // "initial", "session", or "obb" for files from the platform's store
    std::string Status;    // one of the DownloadStatus
    std::string Error;     // the name of the DownloadError
    float ElapsedSeconds = 0;
    int64_t DownloadSize = 0, LocalSize = 0, RemainingDownloadSize = 0, RemainingLocalSize = 0;
    static void Describe(DescriptionOf<AssetDownloadEvent>& type);
};

using Download = std::function<Task<DownloadError>(ProgressCallback)>;
Task<bool> DownloadOnLoadingScreen(IClock& clock, std::string group, Ref<ProgressController> controller,
                                   Download download);

} // namespace Brackwen::Client
