#include "simulation/telemetry/TelemetryEvent.h"

#include "runtime/types/Describe.h"
#include "simulation/telemetry/TelemetryType.h"

namespace Qz::DeferredSim {

void Describe(DescriptionOf<TelemetryType>& type) {
    using Self = TelemetryType;
    QZ_TELEMETRY_TYPES(QZ_ENUMERATOR)
}
QZ_RECORD(PublishTelemetryEvent, Stream, TelemetryEvent)

void TelemetryEvent::SetAdditionalDetails(const JsonObject& details) {
    JsonMembers& all = AdditionalDetails.Edit();
    for (const auto& [key, value] : details) all.Add(key, value);
}

const JsonObject& TelemetryEvent::ToJson() {
    if (!_json) {
        JsonObject record = Categories;
        record.Set("json", JsonValue(AdditionalDetails).ToJson());
        _json = std::move(record);
    }
    return *_json;
}

} // namespace Qz::DeferredSim
