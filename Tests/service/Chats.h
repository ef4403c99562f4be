#pragma once
// What is said in the chats, by channel. Who asks for news gets them at once, also when there are none.
//
//     const int64_t index = Say(records, "chat:7-9", {{"text", "Hello!"}, …});
//     JsonObject news = PollChat(records, fields);                 // {"chan", "idx", "msgs"}: the latest first
#include "service/Accounts.h"

namespace Brackwen::Client::Testing {

int64_t Say(Records& records, const std::string& channel, JsonObject message); // gives its number
JsonObject PollChat(Records& records, const Form& form);

} // namespace Brackwen::Client::Testing
