#pragma once
// Reports downloads to those who look at how long players wait. It listens for as long as somebody holds it.
//
//     const auto reports = New<DownloadTelemetry>(services.Resolve<IClientTelemetry>());
#include "core/events/Subscriber.h"
#include "screens/ShellServices.h"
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
