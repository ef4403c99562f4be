#include "core/logging/QzLogger.h"
#include "game/telemetry/BrackwenTelemetry.h"
#include "server/actions/ServerActionRows.h"
#include "server/systems/TelemetryGameSystem.h"
#include "simulation/telemetry/TelemetryEvent.h"

namespace Brackwen::Server {

// Publishes the framework's own telemetry records. Their sequence numbers continue from one session of the player to
// the next.
static void PublishQzStats(TelemetryEvent& event, ServerActionHandler& actions) {
    Ref<QzServerTelemetrySession> session;
    if (!actions.Store().TryLoad<QzServerTelemetrySession>(QzServerTelemetrySession::PID(), session))
        return QzLogger::LogError(ServerActionHandler::LogChannel,
                                  "Can't emit Qz telemetry from this context (no persistency store).  Perhaps user is "
                                  "undergoing a version migration?");
    JsonObject record = event.ToJson();
    record.Set("server_sid", session->ServerSessionID);
    record.Set("stats_sid", session->StatsSessionID);
    record.Set("app_version", session->ClientVersion);
    record.Set("platform", session->ClientPlatform);
    record.Set("environment", session->ClientEnvironment);
    record.Set("country", session->Country);
    record.Set("seq", session->NextSequenceID());
    record.Set("ts", actions.MetaSim().Now().ToDateTime().ToUnixMilliseconds());
    actions.AddStats(JsonObject{{"data", std::move(record)}});
}

// Moves the data out of `event`, because nothing reads it afterwards.
static void PublishPublisherStats(TelemetryEvent& event, ServerActionHandler& actions) {
    const MetaSimulation& sim = actions.MetaSim();
    JsonObject details = std::move(event.AdditionalDetails);
    details.Set("qz_id", std::to_string(sim.SharedExternalIDs().QzID));
    if (Ref<QzServerTelemetrySession> session; actions.Store().TryLoad<QzServerTelemetrySession>(
            QzServerTelemetrySession::PID(), PersistentLoadOp::ReadOnly, session)) {
        details.Set("server_sid", session->ServerSessionID);
        details.Set("stats_sid", session->StatsSessionID);
        details.Set("corvath_support_code", session->CorvathSupportCode);
        details.Set("app_version", session->ClientVersion);
        details.Set("platform", session->ClientPlatform);
        details.Set("environment", session->ClientEnvironment);
        details.Set("country", session->Country);
    } else {
        QzLogger::LogError(ServerActionHandler::LogChannel,
                           "Can't add sid's to Wy telemetry from this context (no persistency store).  Perhaps user is "
                           "undergoing a version migration?");
    }
    JsonObject record = std::move(event.Categories);
    record.Set("evtdetails", std::move(details));
    record.Set("ts", sim.Now().ToDateTime().ToUnixMilliseconds());
    record.Set("bi_event_id", BrackwenTelemetry::NewEventID());
    record.Set("bi_event_source", "server");
    actions.AddPublisherStats(JsonObject{{"type", "orvenna"}, {"data", std::move(record)}});
}

static const ServerActionRow cTelemetryActions[] = {
    HandledBy([](const PublishTelemetryEvent& event, ServerActionHandler& actions) {
        if (event.Stream == "qzstats") return PublishQzStats(*event.TelemetryEvent, actions);
        if (event.Stream == "orvenna") return PublishPublisherStats(*event.TelemetryEvent, actions);
        QzLogger::LogError(ServerActionHandler::LogChannel, "Unrecognized telemetry stream '{0}'", event.Stream);
    }),
};

std::span<const ServerActionRow> TelemetryActions() { return cTelemetryActions; }

} // namespace Brackwen::Server
