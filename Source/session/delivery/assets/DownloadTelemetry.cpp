#include "session/delivery/assets/DownloadTelemetry.h"

#include "game/EventDomains.h"
#include "runtime/text/Format.h"
#include "session/diagnostics/LoginTelemetry.h"

namespace Brackwen::Client {

static Ref<TelemetryEvent> RecordOf(const AssetDownloadEvent& event) {
    const auto record = New<TelemetryEvent>(TelemetryType::DownloadAsset);
    record->Categories = {{"cat_01", "game_content_download"}, {"cat_02", ""}, {"cat_03", ""}};
    record->AdditionalDetails = {{"group", event.GroupName},
                                 {"status", event.Status},
                                 {"error_string", event.Error},
                                 {"elapsed_seconds", Format("{0:F}", event.ElapsedSeconds)},
                                 {"download_size", event.DownloadSize},
                                 {"local_size", event.LocalSize},
                                 {"remaining", event.RemainingDownloadSize},
                                 {"remaining_local_size", event.RemainingLocalSize}};
    return record;
}

// Returns the login's own telemetry event for the download, or null if the login doesn't wait for it.
static Ref<TelemetryEvent> LoginRecordOf(const AssetDownloadEvent& event) {
    const bool isInitial = event.GroupName == "initial", isStart = event.Status == DownloadStatus::Start;
    if (isStart && isInitial) return LoginTiming(TelemetryType::LoginTimingStart, "download_ota_start");
    if (isStart && event.GroupName == "obb") return LoginTiming(TelemetryType::LoginTimingStart, "decompress_start");
    const bool hasEnded = event.Status == DownloadStatus::Complete || event.Status == DownloadStatus::Error;
    if (!isInitial || !hasEnded) return {};
    const auto end = LoginTiming(TelemetryType::DownloadOTALoginTimingEnd, "download_ota_end");
    end->SetAdditionalDetails({{"error_string", event.Error},
                               {"download_size", event.DownloadSize},
                               {"local_size", event.LocalSize},
                               {"elapsed", Format("{0:F}", event.ElapsedSeconds)}});
    return end;
}

DownloadTelemetry::DownloadTelemetry(Ref<IClientTelemetry> telemetry) : _telemetry(std::move(telemetry)) {
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &DownloadTelemetry::OnDownload});
}

void DownloadTelemetry::OnDownload(const AssetDownloadEvent& event) {
    _telemetry->LogEvent(RecordOf(event));
    if (const Ref<TelemetryEvent> login = LoginRecordOf(event)) _telemetry->LogEvent(login);
    if (event.Status == DownloadStatus::Paused) _telemetry->Flush(); // the game may be closed during the pause
}

} // namespace Brackwen::Client
