#pragma once
// Events in a club are reported in its chat, by sentences in English. They are translated for each member:
//
//     TranslateClubNews("Ben has joined.", true)                      // "Ben ist beigetreten."
#include "content/Names.h"
#include "core/localization/Translated.h"

namespace Brackwen::Client {

// The former leader's phone sends this one, in the former leader's name. The server writes the others.
inline constexpr const char* cNewLeaderNews =
    Translatable("{0} has been elevated to Club Leader! All hail the Leader!");

// Returns all other sentences unchanged. Of the messages that members send, only cNewLeaderNews is translated.
std::string TranslateClubNews(const std::string& sentence, bool isFromClub);

} // namespace Brackwen::Client
