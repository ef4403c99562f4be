#include "service/Chats.h"

#include "core/config/Json.h"
#include "runtime/text/Parse.h"

namespace Brackwen::Client::Testing {

static constexpr const char* cChats = "chats";
static constexpr ptrdiff_t cKept = 200; // maximum messages per channel; low, because each new message rewrites them all
static constexpr size_t cAtFirst = 40;  // maximum messages for a player who opens the channel

// Returns the index of the latest message. It is the number of messages posted so far, including deleted ones.
static int64_t LatestIndex(const JsonArray& kept) {
    const auto count = static_cast<int64_t>(kept.Count());
    return count == 0 ? 0 : Json::GetValue(kept[kept.Count() - 1], "idx", count);
}

// Returns whether a member writes too many messages, or causes too much club news, for example by repeatedly promoting
// and demoting another member.
static bool IsTooMuch(const std::vector<JsonValue>& messages, const JsonObject& message, DateTime now) {
    static constexpr ptrdiff_t cMaxInAMinute = 20, cMaxNewsInAnHour = 60;
    const bool isFromPlayer = message.Contains("qzid");
    const char* const authorField = isFromPlayer ? "qzid" : "by";
    const auto countSince = [&](DateTime start) {
        return std::ranges::count_if(messages, [&](const JsonValue& each) {
            return each[authorField] == message[authorField] &&
                   Parse<int64_t>(each["ts"].As<std::string>()) > start.Ticks();
        });
    };
    return message.Contains(authorField) &&
           (countSince(now - TimeSpan::FromMinutes(1)) >= cMaxInAMinute ||
            (!isFromPlayer && countSince(now - TimeSpan::FromHours(1)) >= cMaxNewsInAnHour));
}

int64_t PostToChat(Records& records, const std::string& channel, JsonObject message, DateTime now) {
    JsonValue& stored = records.Edit(cChats).Edit(channel);
    if (stored.IsNull()) stored = JsonArray();
    std::vector<JsonValue>& messages = stored.Edit<JsonArray>().Edit();
    if (message.Contains("ts")) {
        const auto isSame = [&](const JsonValue& each) {
            return each["qzid"] == message["qzid"] && each["written"] == message["ts"];
        };
        const auto known = std::ranges::find_if(messages, isSame);
        if (known != messages.end()) return Json::GetValue<int64_t>(*known, "idx");
        message.Set("written", message["ts"]);
    }
    const int64_t last = LatestIndex(stored.As<JsonArray>()), index = last + 1;
    if (IsTooMuch(messages, message, now)) {
        if (message.Contains("qzid")) throw InvalidOperationException(cTalksTooMuch);
        return last;
    }
    // Keeps only the latest news about each player who joins or leaves. Otherwise, strangers could fill the chat by
    // repeatedly asking to join and withdrawing.
    if (message.Contains("of"))
        std::erase_if(messages, [&](const JsonValue& each) { return each["of"] == message["of"]; });
    message.Set("idx", index);
    message.Set("ts", std::to_string(now.Ticks()));
    messages.emplace_back(std::move(message));
    if (std::ssize(messages) > cKept) messages.erase(messages.begin(), messages.end() - cKept);
    return index;
}

JsonObject PollChat(Records& records, const Form& form) {
    const std::string channel = FieldIn(form, "chan");
    const auto stored = Json::GetValue<JsonArray>(records[cChats], channel);
    const std::optional<int64_t> known = TryParse<int64_t>(FieldIn(form, "idx"));
    JsonArray news;
    for (size_t i = stored.Count(); i-- > 0; news.Add(stored[i]))
        if (known ? Json::GetValue<int64_t>(stored[i], "idx", i + 1) <= *known : news.Count() >= cAtFirst) break;
    return {{"chan", channel}, {"idx", LatestIndex(stored)}, {"msgs", news}};
}

} // namespace Brackwen::Client::Testing
