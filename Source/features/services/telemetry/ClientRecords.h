#pragma once
// Telemetry records about the client itself: the device, the installation and the startup. These functions set the
// records' categories. For the simulation's records, the telemetry chain does so (game/telemetry/TelemetryChain.h).
//
//     telemetry->LogEvent(DailyRetentionRecord(3));
#include "core/config/QzConfig.h"
#include "engine/device/Device.h"
#include "engine/math/Vectors.h"
#include "engine/render/GraphicsDevice.h"
#include "features/services/telemetry/StatsService.h"
#include "simulation/telemetry/TelemetryEvent.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Client {

// The platform's name and number in the records.
inline constexpr const char* cPlatform = "Linux";
inline constexpr int32_t cPlatformId = 13;

struct Install {
    std::string InstallId;
    std::string ClientUserId() const { return InstallId.substr(0, InstallId.find('@')); } // identifies the device
};

Ref<TelemetryEvent> ClientSessionRecord(const Install& install, const Engine::Device& device,
                                        const Config::QzConfig& config);
// Returns an additional session record with the attribution service's ids for the device.
Ref<TelemetryEvent> AttributionRecord(const std::string& deviceId, const std::string& platformId,
                                      const Config::QzConfig& config);
// `rank` is a ProtoDeviceLevels::Level, or 0 if the device hasn't been rated yet.
Ref<TelemetryEvent> SystemInfoRecord(const Engine::Device& device, const Engine::GraphicsDevice& graphics,
                                     Engine::Vec2 screen, int32_t rank);
Ref<TelemetryEvent> DailyRetentionRecord(int32_t day);
Ref<TelemetryEvent> StartupTimingRecord(const std::string& milestone, TimeSpan sinceStart,
                                        const Engine::Device& device);

// Adds the fields that all records have. `player` may be null.
void AddClientStandardFields(JsonObject& details, const Ref<Sim::Meta::MetaSimulation>& player,
                             const Config::QzConfig& config, const StatsService::Session& session,
                             const std::string& serverSession);
// Adds the player's fields and the time, for the client's own records. `player` may be null.
void AddPlayerFields(JsonObject& details, const Ref<Sim::Meta::MetaSimulation>& player, DateTime now);

int32_t IPAddressToNumber(const std::string& address);  // 0x01020304 for "1.2.3.4"; 0 if the address isn't IPv4
std::string GetBuildNumber(const std::string& version); // the last part; "MISSING" if there are fewer than three parts

} // namespace Brackwen::Client
