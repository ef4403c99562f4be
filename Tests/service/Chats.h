#pragma once
// Stores the latest messages of each chat channel. A request for new messages is answered immediately, even if there
// are none.
//
//     const int64_t index = PostToChat(records, "chat:7-9", {{"text", "Hello!"}, …}, clock.UtcNow());
//     JsonObject news = PollChat(records, fields);                 // {"chan", "idx", "msgs"}, latest message first
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

// The exception message of PostToChat() if a player ("qzid") writes too many messages within a minute. These messages
// would push out those of other players. The service must answer with status 503, so that the game retries until the
// message is accepted. If a player causes too much club news ("by"), the excess news is dropped.
inline constexpr const char* cTalksTooMuch = "TalksTooMuch";

// Returns the message's index. The message gets the service's time, because the player's clock may be wrong. A game
// that got no answer resends the message with the same "ts", and the message is only stored once.
int64_t PostToChat(Records& records, const std::string& channel, JsonObject message, DateTime now);
JsonObject PollChat(Records& records, const Form& form);

} // namespace Brackwen::Client::Testing
