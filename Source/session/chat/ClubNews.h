#pragma once
// What happens in a club is told in its chat, by a sentence that the server has made in English. Each member reads it
// in his own language:
//
//     message.Message = TranslateClubNews("Ben has joined.");       // "Ben ist beigetreten."
#include <string>

namespace Brackwen::Client {

std::string TranslateClubNews(const std::string& sentence); // as it is, where it is no such sentence

} // namespace Brackwen::Client
