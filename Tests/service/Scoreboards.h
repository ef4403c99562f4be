#pragma once
// Scoreboards that rank players and clubs by score. The server's "update_scoreboard" action updates them.
//
//     UpdateScoreboard(records, action, clock.UtcNow());
//     JsonObject board = ReadScoreboard(records, "players", fields);          // {"board": […], "entry": {…}}
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

void UpdateScoreboard(Records& records, const JsonValue& update, DateTime now);
JsonObject ReadScoreboard(Records& records, const std::string& whose, const Form& form); // of "players" or "clubs"
void RemoveFromScoreboards(Records& records, const std::string& club); // for disbanded clubs, which get no prizes

// Return the documents that club commands fetch: the club's scoreboard entry, or null if there is none; and the name of
// the club's bucket. Clubs in the same bucket compete with each other.
JsonValue FindClubsEntry(Records& records, const JsonValue& request);
JsonValue FindClubsBucket(Records& records, const JsonValue& request, const std::string& club);

} // namespace Brackwen::Client::Testing
