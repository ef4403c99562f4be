#pragma once
// Tables of players and of their clubs, by their score. The server's "update_scoreboard" fills them.
//
//     UpdateScoreboard(records, action, clock.UtcNow());
//     JsonObject board = ReadScoreboard(records, "players", fields);          // {"board": […], "entry": {…}}
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

void UpdateScoreboard(Records& records, const JsonValue& update, DateTime now);
JsonObject ReadScoreboard(Records& records, const std::string& whose, const Form& form); // "players" or "clubs"
void RemoveFromScoreboards(Records& records, const std::string& club); // for a disbanded club, which gets no prizes

// The documents that clubs' commands fetch: the club's own row, or null; and the group of clubs against which it plays.
JsonValue FindClubsEntry(Records& records, const JsonValue& request);
JsonValue FindClubsBucket(Records& records, const JsonValue& request, const std::string& club);

} // namespace Brackwen::Client::Testing
