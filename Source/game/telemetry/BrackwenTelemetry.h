#pragma once
// Emits the game's telemetry records. A record describes an event with named fields. The receivers convert it to the
// format that each backend stores (RecordRows.cpp).
//
//     BrackwenTelemetry::Emit(sim.TelemetryReceiver(), TelemetryType::Jackpot, {{"room", room}, {"jackpot", name}});
//     BrackwenTelemetry::Emit(receiver, TelemetryType::Performance, fields, sim->Now());
//
// Without a receiver, Emit() does nothing.
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "simulation/telemetry/TelemetryReceiver.h"
#include "simulation/telemetry/TelemetryType.h"
#include "simulation/time/SimTime.h"

namespace Brackwen::Sim::BrackwenTelemetry {

enum class Clocks { IfSimIsLate, Always };

// If `simTime` is more than ten seconds behind the system clock, both times are added to the record. With
// Clocks::Always, they are added whenever `simTime` is given.
void Emit(const Ref<TelemetryReceiver>& receiver, TelemetryType type, JsonObject fields,
          std::optional<SimTime> simTime = {}, Clocks clocks = Clocks::IfSimIsLate);

std::string NewEventID(); // returns a random UUID: "8f14e45f-ceea-467f-a8b5-8d3b2c1a9e70"

} // namespace Brackwen::Sim::BrackwenTelemetry
