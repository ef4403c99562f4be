#include "session/chat/ClubNews.h"

#include <span>

namespace Brackwen::Client {

// News that the server posts on behalf of the club (server/actions/ClubActions.cpp). Each sentence starts with a
// member's name.
static constexpr const char* cNews[] = {
    Translatable("{0} would like to join."),
    Translatable("{0} has joined."),
    Translatable("{0} won't be joining."),
    Translatable("{0} has left."),
    Translatable("{0} has been removed."),
    Translatable("{0} has been promoted to Member."),
    Translatable("{0} has been promoted to Officer."),
    Translatable("{0} has been promoted to Leader."),
    Translatable("{0} has been demoted to Officer."),
    Translatable("{0} has been demoted to Member."),
};

std::string TranslateClubNews(const std::string& sentence, bool isFromClub) {
    using Sentences = std::span<const char* const>;
    for (const std::string_view news : isFromClub ? Sentences(cNews) : Sentences(&cNewLeaderNews, 1)) {
        const std::string_view afterName = news.substr(std::string_view("{0}").size());
        if (sentence.ends_with(afterName))
            return Translated(news, sentence.substr(0, sentence.size() - afterName.size()));
    }
    return sentence;
}

} // namespace Brackwen::Client
