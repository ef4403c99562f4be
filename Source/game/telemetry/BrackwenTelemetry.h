#pragma once
// The game's own records for the telemetry. A record says what happened, in named fields; the receivers turn it into
// what each backend stores (RecordRows.cpp has the names).
//
//     BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::Jackpot, {{"room", room}, {"jackpot", name}});
//     BrackwenTelemetry::Emit(receiver, TelemetryType::Performance, fields, sim->Now());
//
// Nothing happens without a receiver.
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "simulation/telemetry/TelemetryReceiver.h"
#include "simulation/telemetry/TelemetryType.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::BrackwenTelemetry {

enum class Clocks { IfTheyDiffer, Always };

// If `simTime` is more than ten seconds behind the machine's clock, the record also contains both times. With
// Clocks::Always, it contains them whenever `simTime` is given.
void Emit(const Ref<TelemetryReceiver>& receiver, TelemetryType type, JsonObject fields,
          std::optional<SimTime> simTime = {}, Clocks clocks = Clocks::IfTheyDiffer);

std::string NewEventID(); // unique among all records: "8f14e45f-ceea-467f-a8b5-8d3b2c1a9e70"

} // namespace Brackwen::Sim::BrackwenTelemetry
