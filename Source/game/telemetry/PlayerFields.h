#pragma once
// The fields that describe the player in telemetry records: progress and possessions.
//
//     PlayerFields::Standard(*sim, record->AdditionalDetails);
#include "content/Names.h"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Meta {
class MetaSimulation;
}

namespace Brackwen::Sim::PlayerFields {

void Bundle01(const MetaSimulation& sim, JsonObject& fields);
void Bundle02(const MetaSimulation& sim, JsonObject& fields); // includes Bundle01
void PlayerIcon(const MetaSimulation& sim, JsonObject& fields);
void GameplayStats(const MetaSimulation& sim, JsonObject& fields);
void ClubDetails(const MetaSimulation& sim, JsonObject& fields);
void Standard(const MetaSimulation& sim, JsonObject& fields); // part of every record
// The player's progress for other backend services. If a service needs the player's id, the caller adds it.
void Summary(const MetaSimulation& sim, DateTime now, JsonObject& fields);

} // namespace Brackwen::Sim::PlayerFields
