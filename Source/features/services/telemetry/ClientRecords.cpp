#include "features/services/telemetry/ClientRecords.h"

#include "game/HardCodedProtoIDs.h"
#include "game/MetaSimulation.h"
#include "game/adventures/AdventureManager.h"
#include "game/player/Player.h"
#include "game/resources/ResourceInventory.h"
#include "game/settings/ProtoDeviceLevels.h"
#include "simulation/telemetry/TelemetryType.h"

#include <algorithm>
#include <arpa/inet.h>

namespace Brackwen::Client {

using Sim::Proto::ProtoDeviceLevels;

static Ref<TelemetryEvent> Record(TelemetryType type, JsonObject categories, JsonObject details) {
    auto record = New<TelemetryEvent>(type);
    record->Categories = std::move(categories);
    record->AdditionalDetails = std::move(details);
    return record;
}

Ref<TelemetryEvent> ClientSessionRecord(const Install& install, const Engine::Device& device,
                                        const Config::QzConfig& config) {
    return Record(TelemetryType::ClientSession,
                  {{"cat_01", "client_session"}, {"cat_02", ""}, {"cat_03", ""}, {"_geo", true}},
                  {{"client_user_id", install.ClientUserId()},
                   {"install_id", install.InstallId},
                   {"client", config.GetValue<std::string>("client")},
                   {"dev_model", device.Model},
                   {"dev_os", device.System},
                   {"platform", cPlatform}});
}

Ref<TelemetryEvent> AttributionRecord(const std::string& deviceId, const std::string& platformId,
                                      const Config::QzConfig& config) {
    const auto version = config.GetValue<std::string>("bundleVersion");
    return Record(TelemetryType::ClientSession,
                  {{"cat_01", "client_session"}, {"cat_02", "adjust"}, {"cat_03", ""}, {"_geo", true}},
                  {{"adjust_id", deviceId},
                   {"google_adjust_id", platformId},
                   {"environment", config.GetValue<std::string>("environment")},
                   {"app_version", version},
                   {"build_number", GetBuildNumber(version)},
                   {"platform_id", cPlatformId}});
}

Ref<TelemetryEvent> SystemInfoRecord(const Engine::Device& device, const Engine::GraphicsDevice& graphics,
                                     Engine::Vec2 screen, int32_t rank) {
    static constexpr const char* cNetworks[] = {"NotReachable", "ReachableViaCarrierData", "ReachableViaLocalArea"};
    const auto record =
        Record(TelemetryType::SystemInfo, {{"cat_01", "perf"}, {"cat_02", "sys_info"}, {"cat_03", ""}},
               {{"dev_model", device.Model},
                {"gfx_dev_name", graphics.Name},
                {"gfx_dev_type", "OpenGLES3"},
                {"gfx_dev_version", graphics.Version},
                {"dev_os", device.System},
                {"proc_type", device.Processor},
                {"gfx_memory_size", graphics.MemoryMegabytes},
                {"gfx_shader_level", graphics.ShaderLevel},
                {"proc_count", static_cast<int32_t>(std::thread::hardware_concurrency())},
                {"proc_frequency", device.ProcessorMegahertz},
                {"sys_memory_size", device.MemoryMegabytes},
                {"aspect_ratio", Format("{0}x{1}", static_cast<int32_t>(screen.x), static_cast<int32_t>(screen.y))},
                {"internet_reachability", cNetworks[static_cast<size_t>(device.GetReachability())]}});
    if (rank != 0) record->AdditionalDetails.Set("device_rank", TextOf(static_cast<ProtoDeviceLevels::Level>(rank)));
    return record;
}

Ref<TelemetryEvent> DailyRetentionRecord(int32_t day) {
    return Record(TelemetryType::AdjustDailyRetentionMirror,
                  {{"cat_01", "adjust"}, {"cat_02", "daily"}, {"cat_03", ""}}, {{"day", day}});
}

Ref<TelemetryEvent> StartupTimingRecord(const std::string& milestone, TimeSpan sinceStart,
                                        const Engine::Device& device) {
    return Record(TelemetryType::StartupTiming, {{"cat_01", "timing"}, {"cat_02", milestone}, {"cat_03", ""}},
                  {{"elapsed", Format("{0:F}", sinceStart.TotalMilliseconds())}, {"dev_model", device.Model}});
}

void AddClientStandardFields(JsonObject& details, const Ref<MetaSimulation>& player, const Config::QzConfig& config,
                             const StatsService::Session& session, const std::string& serverSession) {
    if (player) details.Set("corvath_support_code", player->CorvathSupportCode);
    details.Set("server_sid", serverSession.empty() ? JsonValue() : serverSession);
    details.Set("stats_sid", session.Id);
    details.Set("country", session.Country);
    details.Set("environment", config.GetValue<std::string>("environment"));
    details.Set("app_version", config.GetValue<std::string>("bundleVersion"));
    details.Set("platform", config.GetValue<std::string>("appPlatform", cPlatform));
}

void AddPlayerFields(JsonObject& details, const Ref<MetaSimulation>& player, DateTime now) {
    namespace Resources = Sim::Proto::HardCodedProtoIDs::Resources;
    if (player) {
        now = player->Now().ToDateTime();
        const auto amount = [&](int32_t resource) {
            const auto owned = player->Resources()->Find(resource);
            return owned ? owned->Current() : 0;
        };
        details.Set("qz_id", std::to_string(player->Player()->QzID()));
        details.Set("level", player->Player()->Level());
        details.Set("xp", player->Player()->XP());
        details.Set("gem_balance", amount(Resources::Diamonds));
        details.Set("voucher_balance", amount(Resources::Vouchers));
        details.Set("chip_balance", amount(Resources::Chips));
        details.Set("stars", player->AdventureManager()->GetStars());
        details.Set("segments", player->SegmentedInfo);
        details.Set("seniority", player->DaysSinceInstall());
    }
    details.Set("msgdate", Format("{0:yyyy-MM-dd}", now));
    details.Set("tse", static_cast<int64_t>((now - DateTime::UnixEpoch).TotalMilliseconds()));
}

int32_t IPAddressToNumber(const std::string& address) {
    in_addr bytes{};
    return ::inet_pton(AF_INET, address.c_str(), &bytes) == 1 ? static_cast<int32_t>(ntohl(bytes.s_addr)) : 0;
}

std::string GetBuildNumber(const std::string& version) {
    const auto parts = std::ranges::count(version, '.') + 1;
    return parts < 3 ? "MISSING" : version.substr(version.rfind('.') + 1);
}

} // namespace Brackwen::Client
