#pragma once
// Records of what only the client knows: the device, the install, and how the start went. They have their categories
// from the start; records of the rules get theirs on their way (game/telemetry/TelemetryChain.h).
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

// The kind of system that the game runs on, by its name and its number.
inline constexpr const char* cPlatform = "Linux";
inline constexpr int32_t cPlatformId = 13;

struct Install {
    std::string InstallId;
    std::string ClientUserId() const { return InstallId.substr(0, InstallId.find('@')); } // the device
};

Ref<TelemetryEvent> ClientSessionRecord(const Install& install, const Engine::Device& device,
                                        const Config::QzConfig& config);
// The same, once the attribution service knows the device.
Ref<TelemetryEvent> AttributionRecord(const std::string& deviceId, const std::string& platformId,
                                      const Config::QzConfig& config);
// The rank is a ProtoDeviceLevels::Level: 0 before any content has said how good the device is.
Ref<TelemetryEvent> SystemInfoRecord(const Engine::Device& device, const Engine::GraphicsDevice& graphics,
                                     Engine::Vec2 screen, int32_t rank);
Ref<TelemetryEvent> DailyRetentionRecord(int32_t day);
Ref<TelemetryEvent> StartupTimingRecord(const std::string& milestone, TimeSpan sinceStart,
                                        const Engine::Device& device);

// Adds what each record says about the game. The player may be missing.
void AddClientStandardFields(JsonObject& details, const Ref<Sim::Meta::MetaSimulation>& player,
                             const Config::QzConfig& config, const StatsService::Session& session,
                             const std::string& serverSession);
// Adds what the client's own records say about the player, and when they were made.
void AddPlayerFields(JsonObject& details, const Ref<Sim::Meta::MetaSimulation>& player, DateTime now);

int32_t NumberOfAddress(const std::string& address);    // "1.2.3.4" is 0x01020304; 0 for any other form
std::string GetBuildNumber(const std::string& version); // the last part of three; "MISSING" if there are fewer

} // namespace Brackwen::Client
