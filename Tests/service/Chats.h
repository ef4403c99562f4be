#pragma once
// The latest messages of each chat, by channel. A request for news is answered immediately, even if there is none.
//
//     const int64_t index = Say(records, "chat:7-9", {{"text", "Hello!"}, …}, clock.UtcNow());
//     JsonObject news = PollChat(records, fields);                 // {"chan", "idx", "msgs"}: the latest first
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

// The error for a player ("qzid") who writes too much within a minute, and would push out what the others have said. It
// must reach the game with the status 503. The game then tries again until a minute has passed, and nothing is lost. If
// a player causes too much news ("by"), the rest of it is dropped.
inline constexpr const char* cTalksTooMuch = "TalksTooMuch";

// Returns the number of the message. Its time is the service's, whatever the player's clock says. A game that got no
// answer sends the message again with the same "ts", and it is only stored once.
int64_t Say(Records& records, const std::string& channel, JsonObject message, DateTime now);
JsonObject PollChat(Records& records, const Form& form);

} // namespace Brackwen::Client::Testing
