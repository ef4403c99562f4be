#include "service/Letters.h"

#include "runtime/text/Format.h"
#include "runtime/text/Parse.h"

namespace Brackwen::Client::Testing {

static constexpr std::string_view cUntil = "_until_"; // followed by the expiry time in milliseconds since 1970

std::string CreateLetterName(DateTime sent, int64_t milliseconds) {
    const std::string name = Format("{0:D20}", sent.Ticks()); // fixed width, so that the names sort by time
    return milliseconds > 0 ? Format("{0}{1}{2}", name, cUntil, sent.ToUnixMilliseconds() + milliseconds) : name;
}

static std::optional<int64_t> EndOf(const std::string& letter) {
    const size_t at = letter.find(cUntil);
    return at == letter.npos ? std::nullopt : TryParse<int64_t>(letter.substr(at + cUntil.size()));
}

void DeleteExpiredLetters(const OfflineMessages& messages, const std::string& box, DateTime now) {
    for (const std::string& letter : messages.Names(box))
        if (EndOf(letter).value_or(INT64_MAX) <= now.ToUnixMilliseconds()) messages.Delete(box, letter);
}

void AddExpiryTimes(JsonValue& letters) {
    for (JsonValue& letter : letters.Edit<JsonArray>().Edit())
        if (const auto end = EndOf(letter["msg_id"].As<std::string>())) letter.Edit<JsonObject>().Set("expires", *end);
}

} // namespace Brackwen::Client::Testing
