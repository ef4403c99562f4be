#pragma once
// A club's chat reports events as English sentences, which each member's device translates:
//
//     TranslateClubNews("Ben has joined.", true)                      // "Ben ist beigetreten."
#include "content/Names.h"
#include "core/localization/Translated.h"

namespace Brackwen::Client {

// The announcement of a new leader, sent by the former leader's device under the former leader's name. The server posts
// all other news.
inline constexpr const char* cNewLeaderNews =
    Translatable("{0} has been elevated to Club Leader! All hail the Leader!");

// Translates a sentence if it is club news, and returns it unchanged otherwise. If `isFromClub` is false, only
// translates cNewLeaderNews.
std::string TranslateClubNews(const std::string& sentence, bool isFromClub);

} // namespace Brackwen::Client
