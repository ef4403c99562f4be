#pragma once
// Reports downloads to telemetry, to measure how long players wait. Reporting lasts until the object is destroyed.
//
//     const auto reports = New<DownloadTelemetry>(services.Resolve<IClientTelemetry>());
#include "core/events/Subscriber.h"
#include "screens/ClientReports.h"
#include "session/delivery/assets/LoadingScreenDownload.h"

namespace Brackwen::Client {

class DownloadTelemetry final : public Object {
public:
    explicit DownloadTelemetry(Ref<IClientTelemetry> telemetry);

private:
    void OnDownload(const AssetDownloadEvent& event);

    const Ref<IClientTelemetry> _telemetry;
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
