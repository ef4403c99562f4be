#pragma once
// Letters in the players' mailboxes. A letter's name contains its expiry time, if it has one.
//
//     messages.Add(box, CreateLetterName(now, 86'400'000), letter);      // expires after a day
//     DeleteExpiredLetters(messages, box, now);                          // deletes only expired letters
//     AddExpiryTimes(document);                                          // adds "expires" to each letter
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"
#include "session/offline/OfflineMessages.h"

namespace Brackwen::Client::Testing {

std::string CreateLetterName(DateTime sent, int64_t milliseconds); // 0 milliseconds: the letter never expires
void DeleteExpiredLetters(const OfflineMessages& messages, const std::string& box, DateTime now);
void AddExpiryTimes(JsonValue& letters);

} // namespace Brackwen::Client::Testing
