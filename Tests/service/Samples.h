#pragma once
// Stores samples: documents about players and clubs that other players can search for. The server publishes them
// (ClubActions.cpp).
//
//     PublishSample(records, action, clock.UtcNow());
//     JsonObject found = FindSamples(records, "guilds", fields, clock.UtcNow());       // {"docs": […]}
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

void PublishSample(Records& records, const JsonValue& sample, DateTime now);
void RemoveSample(Records& records, const JsonValue& sample);
// Searches by "ids" or by "criteria". The criteria {"value": "Ace"} match all names that contain "Ace", and {} matches
// all documents.
JsonObject FindSamples(Records& records, const std::string& type, const Form& form, DateTime now);

} // namespace Brackwen::Client::Testing
