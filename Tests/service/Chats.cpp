#include "service/Chats.h"

#include "core/config/Json.h"
#include "runtime/text/Parse.h"

namespace Brackwen::Client::Testing {

static constexpr const char* cChats = "chats";
static constexpr ptrdiff_t cKept = 200; // messages per channel: few, because each new one rewrites them all
static constexpr size_t cAtFirst = 40;  // messages for a player who opens the channel

// The number of the latest message is the count of all messages so far, most of which may be gone.
static int64_t CountSaid(const JsonArray& kept) {
    const auto count = static_cast<int64_t>(kept.Count());
    return count == 0 ? 0 : Json::GetValue(kept[kept.Count() - 1], "idx", count);
}

// Whether one player writes too much, or causes too much news. Even asking to join a club makes news, and a player
// could withdraw and ask again for hours.
static bool IsTooMuch(const std::vector<JsonValue>& messages, const JsonObject& message, DateTime now) {
    static constexpr ptrdiff_t cMaxInAMinute = 20, cMaxNewsInAnHour = 60;
    const bool isSaid = message.Contains("qzid");
    const char* const who = isSaid ? "qzid" : "by";
    const auto countSince = [&](DateTime start) {
        return std::ranges::count_if(messages, [&](const JsonValue& each) {
            return each[who] == message[who] && Parse<int64_t>(each["ts"].As<std::string>()) > start.Ticks();
        });
    };
    return message.Contains(who) && (countSince(now - TimeSpan::FromMinutes(1)) >= cMaxInAMinute ||
                                     (!isSaid && countSince(now - TimeSpan::FromHours(1)) >= cMaxNewsInAnHour));
}

int64_t Say(Records& records, const std::string& channel, JsonObject message, DateTime now) {
    JsonValue& said = records.Edit(cChats).Edit(channel);
    if (said.IsNull()) said = JsonArray();
    std::vector<JsonValue>& messages = said.Edit<JsonArray>().Edit();
    if (message.Contains("ts")) {
        const auto isSame = [&](const JsonValue& each) {
            return each["qzid"] == message["qzid"] && each["written"] == message["ts"];
        };
        const auto known = std::ranges::find_if(messages, isSame);
        if (known != messages.end()) return Json::GetValue<int64_t>(*known, "idx");
        message.Set("written", message["ts"]);
    }
    const int64_t last = CountSaid(said.As<JsonArray>()), index = last + 1;
    if (IsTooMuch(messages, message, now)) {
        if (message.Contains("qzid")) throw InvalidOperationException(cTalksTooMuch);
        return last;
    }
    // Strangers could ask to be let in and withdraw for hours. So of each player who comes or goes, only the latest
    // news is kept.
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
    const auto said = Json::GetValue<JsonArray>(records[cChats], channel);
    const std::optional<int64_t> known = TryParse<int64_t>(FieldIn(form, "idx"));
    JsonArray news;
    for (size_t i = said.Count(); i-- > 0; news.Add(said[i]))
        if (known ? Json::GetValue<int64_t>(said[i], "idx", i + 1) <= *known : news.Count() >= cAtFirst) break;
    return {{"chan", channel}, {"idx", CountSaid(said)}, {"msgs", news}};
}

} // namespace Brackwen::Client::Testing
