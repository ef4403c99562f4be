#pragma once
// Creates telemetry records of what happens in the player's simulation. The simulation has one, both on the client and
// on the server. It changes nothing.
//
// Where resources come from and go to is taken from the last SetSourceSinkFieldsEvent (SourceSinkEvents.h), or else
// from the name of the running command.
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
    explicit TelemetryEventListener(const MetaSimulation& sim) : _sim(sim) {} // must outlive this
    void Listen();

private:
    void Emit(TelemetryType type, JsonObject fields) const;
    // Reports what the player got or paid. The extra data come from the loot, and may name another source.
    void EmitDelta(std::string_view action, JsonObject fields,
                   const Dictionary<std::string, std::string>& extraData = {}) const;

    const MetaSimulation& _sim;
    SetSourceSinkFieldsEvent _current, _previous;
    Ref<ProtoSimCommand> _command; // the command that runs now
    Core::Subscriber _subscriber;
};

} // namespace Brackwen::Sim::Meta
