#pragma once
// The fields that describe the player in records of the telemetry: the player's progress and possessions.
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
void Bundle02(const MetaSimulation& sim, JsonObject& fields); // Bundle01, and more
void PlayerIcon(const MetaSimulation& sim, JsonObject& fields);
void GameplayStats(const MetaSimulation& sim, JsonObject& fields);
void ClubDetails(const MetaSimulation& sim, JsonObject& fields);
void Standard(const MetaSimulation& sim, JsonObject& fields); // every record has these
// The player's progress for the backend's other services. The caller adds the player's id if they need it.
void Summary(const MetaSimulation& sim, DateTime now, JsonObject& fields);

} // namespace Brackwen::Sim::PlayerFields
