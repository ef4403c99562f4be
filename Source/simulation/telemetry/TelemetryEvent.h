#pragma once
// A telemetry event is one record on its way. Whoever has something to report fills it and hands it to a chain of
// receivers.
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

// TelemetryType.h has its words. Wherever it is known it has to have its description, or it would have two.
enum class TelemetryType : int32_t;
void Describe(DescriptionOf<TelemetryType>& type);

class TelemetryEvent final : public Object {
public:
    explicit TelemetryEvent(TelemetryType type) : EventType(type) {}
    // A copy has the same contents, and changes by itself from then on.
    TelemetryEvent(const TelemetryEvent& other)
        : EventType(other.EventType), InputParams(other.InputParams), Categories(other.Categories),
          AdditionalDetails(other.AdditionalDetails) {}

    TelemetryType EventType;
    JsonObject InputParams;       // what the reporter said; it is logged, and no part of the record
    JsonObject Categories;        // the record's columns
    JsonObject AdditionalDetails; // one text in the record's column "json"

    void SetAdditionalDetails(const JsonObject& details); // a detail that is there already raises ArgumentException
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
