#pragma once
// Runs a download while the loading screen shows its progress. If it fails, the player is asked whether to retry.
//
//     const bool isComplete = co_await DownloadOnLoadingScreen(
//         clock, "initial", progress, [=](ProgressCallback report) { return downloads->InitialDownloadAsync(report); });
//
// Without a ProgressController, no progress is shown, and a failed download isn't retried. Each change of status is
// published as an AssetDownloadEvent on the presentation domain, and DownloadTelemetry.h reports it.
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
    std::string Status;    // a constant from DownloadStatus
    std::string Error;     // name of the DownloadError; empty without an error
    float ElapsedSeconds = 0;
    int64_t DownloadSize = 0, LocalSize = 0, RemainingDownloadSize = 0, RemainingLocalSize = 0;
    static void Describe(DescriptionOf<AssetDownloadEvent>& type);
};

using Download = std::function<Task<DownloadError>(ProgressCallback)>;
Task<bool> DownloadOnLoadingScreen(IClock& clock, std::string group, Ref<ProgressController> controller,
                                   Download download);

} // namespace Brackwen::Client
