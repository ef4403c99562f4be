#pragma once
// The letters that players send each other. Their names say how long they are kept.
//
//     messages.Add(box, NameLetter(now, 86'400'000), letter);       // for a day
//     ThrowAwayLetters(messages, box, now);                          // the expired ones
//     TellEnds(document);                                            // adds "expires", for the game
#include "runtime/json/JsonValue.h"
#include "runtime/time/DateTime.h"
#include "session/offline/OfflineMessages.h"

namespace Brackwen::Client::Testing {

std::string NameLetter(DateTime sent, int64_t milliseconds); // kept for ever if 0
void ThrowAwayLetters(const OfflineMessages& messages, const std::string& box, DateTime now);
void TellEnds(JsonValue& letters);

} // namespace Brackwen::Client::Testing
