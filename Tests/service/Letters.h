#pragma once
// How long the letters that players send each other are kept: their names tell it.
//
//     messages.Add(box, NameLetter(now, 86'400'000), letter);       // for a day
//     ThrowAwayLetters(messages, box, now);                          // those that have ended
//     TellEnds(document);                                            // to the game, with "expires"
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"
#include "session/offline/OfflineMessages.h"

namespace Brackwen::Client::Testing {

std::string NameLetter(DateTime sent, int64_t milliseconds); // for ever with 0
void ThrowAwayLetters(const OfflineMessages& messages, const std::string& box, DateTime now);
void TellEnds(JsonValue& letters);

} // namespace Brackwen::Client::Testing
