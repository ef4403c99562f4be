#pragma once
// Defines the categories and details that each backend stores for a record. RecordRows.cpp contains the table.
//
//     if (const RecordRow* row = RecordRow::Find(record->EventType, TelemetryStream::Publisher))
//         for (const RecordField& write : row->Fields) write({*record, sim, links});
#include "content/Names.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

#include <functional>

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim {

class LinkIdManager;

enum class TelemetryStream : uint8_t { Publisher = 1, Stats = 2, Both = 3 };

struct RecordBeingWritten {
    TelemetryEvent& Record;
    const Ref<MetaSimulation>& Sim;    // null before the player is loaded
    const Ref<LinkIdManager>& LinkIds; // may be null

    const JsonValue& Input(std::string_view key) const { return Record.InputParams[key]; }
    void Set(std::string_view key, JsonValue value) const { Record.AdditionalDetails.Set(key, std::move(value)); }
};
using RecordField = std::function<void(const RecordBeingWritten&)>;

struct RecordRow {
    TelemetryType Type;
    TelemetryStream Stream;
    std::array<const char*, 3> Categories; // if null, the record keeps its own category
    std::vector<RecordField> Fields;

    static const RecordRow* Find(TelemetryType type, TelemetryStream stream); // null if the type has no row
};

} // namespace Brackwen::Sim
