#pragma once
// A telemetry event is a record under construction. The code that reports the event fills it in and passes it to a
// chain of receivers.
//
//     auto event = New<TelemetryEvent>(TelemetryType::LevelUp);
//     event->InputParams.Set("level", 5);
//     receiver->HandleEvent(event);                      // see TelemetryReceiver.h
//
// An event may be used by only one thread at a time. A receiver that needs the event later keeps a Ref to it.
#include "runtime/json/JsonValue.h"
#include "runtime/objects/Ref.h"

#include <optional>

namespace Qz::DeferredSim {

// TelemetryType.h defines the values. Describe() must be declared wherever the enumeration is declared. Otherwise, the
// enumeration would have two descriptions.
enum class TelemetryType : int32_t;
void Describe(DescriptionOf<TelemetryType>& type);

class TelemetryEvent final : public Object {
public:
    explicit TelemetryEvent(TelemetryType type) : EventType(type) {}
    // Copies the contents, but not the finished record. The copy can therefore still be changed.
    TelemetryEvent(const TelemetryEvent& other)
        : EventType(other.EventType), InputParams(other.InputParams), Categories(other.Categories),
          AdditionalDetails(other.AdditionalDetails) {}

    TelemetryType EventType;
    JsonObject InputParams;       // the reported values; logged, but not part of the record
    JsonObject Categories;        // the record's columns
    JsonObject AdditionalDetails; // stored as one string in the record's column "json"

    void SetAdditionalDetails(const JsonObject& details); // throws ArgumentException if a detail already exists
    // Returns the record. It is created on the first call and doesn't contain later changes to the event.
    const JsonObject& ToJson();

private:
    std::optional<JsonObject> _json;
};

// The event that receivers publish to report telemetry.
struct PublishTelemetryEvent {
    std::string Stream;
    Ref<DeferredSim::TelemetryEvent> TelemetryEvent;
    static void Describe(DescriptionOf<PublishTelemetryEvent>& type);
};

} // namespace Qz::DeferredSim
