#include "server/systems/TelemetryGameSystem.h"

#include "core/config/Json.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "game/telemetry/LinkIdManager.h"
#include "runtime/text/TimeText.h"
#include "serialization/Markup.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"

namespace Brackwen::Server {

const PersistenceID& QzServerTelemetrySession::PID() {
    static const PersistenceID sPID("telemetry_session");
    return sPID;
}

void QzServerTelemetrySession::Describe(DescriptionOf<QzServerTelemetrySession>& type) {
    using Self = QzServerTelemetrySession;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _sequenceID, CorvathSupportCode, ServerSessionID, StatsSessionID, ClientEnvironment,
            ClientPlatform, ClientVersion, DeviceModel, Country)
}

QzServerTelemetrySession::QzServerTelemetrySession(const JsonValue& data) {
    const auto text = [&](const KeyPath& path) { return Json::GetValue<std::string>(data, path); };
    _sequenceID = Json::GetValue<int32_t>(data, {"dll_data", "stats_seq"});
    CorvathSupportCode = text("corvath_support_code");
    ServerSessionID = text({"dll_data", "server_sid"});
    StatsSessionID = text({"dll_data", "stats_sid"});
    ClientEnvironment = text({"client_params", "environment"});
    ClientPlatform = text({"client_params", "platform"});
    ClientVersion = text({"client_params", "version"});
    DeviceModel = text({"client_params", "device_model"});
    Country = text("country");
}

void TelemetryGameSystem::RegisterArchivers(ArchiverRegistry& archivers) {
    archivers.Register<QzServerTelemetrySession>(New<DefaultArchiver<QzServerTelemetrySession>>());
}

void TelemetryGameSystem::OnNewGameState(const NewGameOptions&) {
    _store->Save<LinkIdManager>(LinkIdManager::PID(), New<LinkIdManager>(), PersistenceFlags::Unsynchronized);
}

void TelemetryGameSystem::OnPreStartSessionTimeUpdate(DateTime, const StartSessionOptions& options) {
    _store->Drop(QzServerTelemetrySession::PID());
    _store->Save<QzServerTelemetrySession>(QzServerTelemetrySession::PID(),
                                           New<QzServerTelemetrySession>(JsonValue(options.Data)),
                                           PersistenceFlags::SessionData | PersistenceFlags::Unsynchronized);
}

void TelemetryGameSystem::OnSessionStarted(DateTime, const StartSessionOptions&) {
    const Ref<MetaSimulation> sim = _player->Sim();
    const auto textOf = [](DateTime time) { return TextOf(time, "yyyy-MM-dd HH:mm:ss"); };
    BrackwenTelemetry::Emit(sim->TelemetryReceiver(), TelemetryType::PlayerInformation,
                            {{"install_ts", textOf(sim->FirstInstallTime)},
                             {"first_fb_connect_ts", textOf(sim->FirstFBConnectTime)},
                             {"first_session_ts", textOf(sim->FirstSessionTime)}},
                            sim->Now(), BrackwenTelemetry::Clocks::Always);
    if (Ref<LinkIdManager> links; _store->TryLoad<LinkIdManager>(LinkIdManager::PID(), links)) links->UnlockLinkId();
}

} // namespace Brackwen::Server
