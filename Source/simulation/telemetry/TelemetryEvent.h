#pragma once
// A telemetry event is a record that is being put together. The code that has something to report fills it in, and
// passes it to a chain of receivers.
//
//     auto event = New<TelemetryEvent>(TelemetryType::LevelUp);
//     event->InputParams.Set("level", 5);
//     receiver->HandleEvent(event);                      // see TelemetryReceiver.h
//
// One thread at a time may use an event. A receiver that needs it later keeps a Ref to it.
#include "runtime/json/JsonValue.h"
#include "runtime/objects/Ref.h"

#include <optional>

namespace Qz::DeferredSim {

// TelemetryType.h has the values. Describe must be declared wherever the enumeration is, or there would be two
// descriptions of it.
enum class TelemetryType : int32_t;
void Describe(DescriptionOf<TelemetryType>& type);

class TelemetryEvent final : public Object {
public:
    explicit TelemetryEvent(TelemetryType type) : EventType(type) {}
    // A copy has the same contents, and is independent from then on.
    TelemetryEvent(const TelemetryEvent& other)
        : EventType(other.EventType), InputParams(other.InputParams), Categories(other.Categories),
          AdditionalDetails(other.AdditionalDetails) {}

    TelemetryType EventType;
    JsonObject InputParams;       // what was reported; it is logged, but isn't part of the record
    JsonObject Categories;        // the record's columns
    JsonObject AdditionalDetails; // one string in the record's column "json"

    void SetAdditionalDetails(const JsonObject& details); // throws ArgumentException if a detail is there already
    // The record is made when it is first asked for. Later changes to the event aren't in it.
    const JsonObject& ToJson();

private:
    std::optional<JsonObject> _json;
};

// Receivers publish telemetry as this event.
struct PublishTelemetryEvent {
    std::string Stream;
    Ref<DeferredSim::TelemetryEvent> TelemetryEvent;
    static void Describe(DescriptionOf<PublishTelemetryEvent>& type);
};

} // namespace Qz::DeferredSim
