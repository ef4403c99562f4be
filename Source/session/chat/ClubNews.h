#pragma once
// What happens in a club is told in its chat, by sentences in English. Each member reads them in his own language:
//
//     TranslateClubNews("Ben has joined.", true)                      // "Ben ist beigetreten."
#include "content/Names.h"
#include "core/localization/Translated.h"

namespace Brackwen::Client {

// The phone of the former leader says this one, in his name. The server writes the others.
inline constexpr const char* cNewLeaderNews =
    Translatable("{0} has been elevated to Club Leader! All hail the Leader!");

// As it is, where it is no such sentence, or a member has written it himself.
std::string TranslateClubNews(const std::string& sentence, bool isFromClub);

} // namespace Brackwen::Client
