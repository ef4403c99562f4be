#pragma once
// Makes the telemetry's records of what happens in the player's simulation. The simulation has one, on the client as on
// the server. It changes nothing.
//
// Where resources come from and go to is what the last SetSourceSinkFieldsEvent said (SourceSinkEvents.h), or else the
// name of the command that runs.
#include "core/events/Subscriber.h"
#include "game/commands/ProtoSimCommand.h"
#include "game/telemetry/SourceSinkEvents.h"
#include "runtime/json/JsonValue.h"
#include "simulation/telemetry/TelemetryReceiver.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

class TelemetryEventListener {
public:
    explicit TelemetryEventListener(const MetaSimulation& sim) : _sim(sim) {} // which outlives it
    void Listen();

private:
    void Emit(TelemetryType type, JsonObject fields) const;
    // What the player got, or paid. The extra data are those of the loot: they may tell another source.
    void EmitDelta(std::string_view action, JsonObject fields,
                   const Dictionary<std::string, std::string>& extraData = {}) const;

    const MetaSimulation& _sim;
    SetSourceSinkFieldsEvent _current, _previous;
    Ref<ProtoSimCommand> _command; // that runs
    Core::Subscriber _subscriber;
};

} // namespace Brackwen::Sim::Meta
