#pragma once
// Creates telemetry records for events in the player's simulation. Both the client's and the server's simulation have
// such a listener. It never changes the simulation.
//
// The source or sink of resources is taken from the last SetSourceSinkFieldsEvent (SourceSinkEvents.h). By default, the
// name of the current command is reported.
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
    explicit TelemetryEventListener(const MetaSimulation& sim) : _sim(sim) {} // sim must outlive the listener
    void Listen();

private:
    void Emit(TelemetryType type, JsonObject fields) const;
    // Reports resources that the player received or paid. `extraData` comes from the loot, and may override the source.
    void EmitDelta(std::string_view action, JsonObject fields,
                   const Dictionary<std::string, std::string>& extraData = {}) const;

    const MetaSimulation& _sim;
    SetSourceSinkFieldsEvent _current, _previous;
    Ref<ProtoSimCommand> _command; // the current command
    Core::Subscriber _subscriber;
};

} // namespace Brackwen::Sim::Meta
