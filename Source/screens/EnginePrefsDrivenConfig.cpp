#include "screens/EnginePrefsDrivenConfig.h"

#include "engine/device/Device.h"

namespace Brackwen::Client {

EnginePrefsDrivenConfig::EnginePrefsDrivenConfig(const QzConfig& config, Preferences& preferences)
    : EnableTelemetryLogging(config.GetValue<bool>("enable_telemetry_logging")),
      EnableRemoteTelemetryLogging(config.GetValue<bool>("enable_remote_telemetry_logging")),
      ConnectionMode(SelectConnectionMode(config, preferences)),
      _needsNetwork(ConnectionMode == SessionConnectionMode::Online &&
                    !config.GetValue<std::string>("appUrl").starts_with("http://127.0.0.1")) {}

bool EnginePrefsDrivenConfig::HasRequiredNetwork() const {
    return !_needsNetwork || Engine::Device().GetReachability() != Engine::Reachability::None;
}

SessionConnectionMode EnginePrefsDrivenConfig::SelectConnectionMode(const QzConfig& config, Preferences& preferences) {
    const auto version = config.GetValue<std::string>("bundleVersion");
    if (preferences.GetText(cSessionConnectionModeVersion_PrefKey) != version) {
        preferences.Delete(cSessionConnectionMode_PrefKey);
        preferences.SetText(cSessionConnectionModeVersion_PrefKey, version);
    }
    const auto server = config.GetValue<std::string>("opt_server", "remote");
    const bool isForced = server.starts_with("force_");
    const auto configured =
        server == "local" || server == "force_local" ? SessionConnectionMode::Offline : SessionConnectionMode::Online;
    if (!isForced && preferences.Has(cSessionConnectionMode_PrefKey))
        return static_cast<SessionConnectionMode>(
            preferences.GetInt(cSessionConnectionMode_PrefKey, static_cast<int32_t>(configured)));
    preferences.SetInt(cSessionConnectionMode_PrefKey, static_cast<int32_t>(configured));
    return configured;
}

} // namespace Brackwen::Client
