#pragma once
// What players find of each other, and of clubs: documents that the server publishes (ClubActions.cpp).
//
//     PublishSample(records, action, clock.UtcNow());
//     JsonObject found = FindSamples(records, "guilds", fields, clock.UtcNow());       // {"docs": […]}
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

void PublishSample(Records& records, const JsonValue& sample, DateTime now);
void RemoveSample(Records& records, const JsonValue& sample);
// By "ids", or by "criteria": {"value": "Ace"} finds all whose name has that in it, {} all.
JsonObject FindSamples(Records& records, const std::string& type, const Form& form, DateTime now);

} // namespace Brackwen::Client::Testing
