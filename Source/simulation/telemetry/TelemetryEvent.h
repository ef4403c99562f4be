#pragma once
// One telemetry record on its way: filled by whoever has something to report, then handed to a chain of receivers.
//
//     auto event = New<TelemetryEvent>(TelemetryType::LevelUp);
//     event->InputParams.Set("level", 5);
//     receiver->HandleEvent(event);                      // see TelemetryReceiver.h
//
// One thread at a time. Whoever wants to keep an event holds it.
#include "runtime/json/JsonValue.h"
#include "runtime/objects/Ref.h"
#include "simulation/telemetry/TelemetryType.h"

#include <optional>

namespace Qz::DeferredSim {

class TelemetryEvent final : public Object {
public:
    explicit TelemetryEvent(TelemetryType type) : EventType(type) {}
    // With the same contents, which change apart from then on.
    TelemetryEvent(const TelemetryEvent& other)
        : EventType(other.EventType), InputParams(other.InputParams), Categories(other.Categories),
          AdditionalDetails(other.AdditionalDetails) {}

    TelemetryType EventType;
    JsonObject InputParams;       // from whoever reports: logged, but no part of the record
    JsonObject Categories;        // the record's columns
    JsonObject AdditionalDetails; // one text in the record's column "json"

    void SetAdditionalDetails(const JsonObject& details); // ArgumentException for one that is there already
    // The record, made when it is first asked for: what changes later isn't in it.
    const JsonObject& ToJson();

private:
    std::optional<JsonObject> _json;
};

// Receivers that publish send this.
struct PublishTelemetryEvent {
    std::string Stream;
    Ref<DeferredSim::TelemetryEvent> TelemetryEvent;
    static void Describe(DescriptionOf<PublishTelemetryEvent>& type);
};

} // namespace Qz::DeferredSim
