#pragma once
// What was said last in the chats, by channel. Who asks for news gets them at once, also when there are none.
//
//     const int64_t index = Say(records, "chat:7-9", {{"text", "Hello!"}, …}, clock.UtcNow());
//     JsonObject news = PollChat(records, fields);                 // {"chan", "idx", "msgs"}: the latest first
#include "runtime/time/DateTime.h"
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

// The failure of a player ("qzid") who says too much within a minute: the others couldn't read any more what they have
// said. It must reach his game with the status 503. Then that tries again until a minute has passed, and he loses
// nothing. Of the news that somebody makes ("by") the rest isn't told.
inline constexpr const char* cTalksTooMuch = "TalksTooMuch";

// Gives its number. The time is the service's, whatever clock the player has. Who didn't get the answer says it again
// with the same "ts": that is one message.
int64_t Say(Records& records, const std::string& channel, JsonObject message, DateTime now);
JsonObject PollChat(Records& records, const Form& form);

} // namespace Brackwen::Client::Testing
