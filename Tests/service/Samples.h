#pragma once
// Samples: documents about players and clubs, which the server publishes for other players to find (ClubActions.cpp).
//
//     PublishSample(records, action, clock.UtcNow());
//     JsonObject found = FindSamples(records, "guilds", fields, clock.UtcNow());       // {"docs": […]}
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

void PublishSample(Records& records, const JsonValue& sample, DateTime now);
void RemoveSample(Records& records, const JsonValue& sample);
// Searches by "ids", or by "criteria": {"value": "Ace"} finds all whose names contain that, {} finds all.
JsonObject FindSamples(Records& records, const std::string& type, const Form& form, DateTime now);

} // namespace Brackwen::Client::Testing
