#include "service/Chats.h"

#include "runtime/text/Parse.h"

namespace Brackwen::Client::Testing {

static constexpr const char* cChats = "chats";
static constexpr int64_t cAtFirst = 40; // messages for who comes into the channel

int64_t Say(Records& records, const std::string& channel, JsonObject message, DateTime now) {
    JsonValue& said = records.Edit(cChats).Edit(channel);
    if (said.IsNull()) said = JsonArray();
    const auto& messages = said.As<JsonArray>();
    if (message.Contains("ts")) {
        const auto isSame = [&](const JsonValue& each) {
            return each["qzid"] == message["qzid"] && each["written"] == message["ts"];
        };
        const auto known = std::find_if(messages.begin(), messages.end(), isSame);
        if (known != messages.end()) return known - messages.begin() + 1;
        message.Set("written", message["ts"]);
    }
    message.Set("ts", std::to_string(now.Ticks()));
    said.Edit<JsonArray>().Add(std::move(message));
    return static_cast<int64_t>(said.As<JsonArray>().Count());
}

JsonObject PollChat(Records& records, const Form& form) {
    const std::string channel = FieldIn(form, "chan");
    const JsonArray* said = records[cChats][channel].TryAs<JsonArray>();
    const int64_t count = said ? static_cast<int64_t>(said->Count()) : 0;
    const int64_t known = std::max<int64_t>(0, TryParse<int64_t>(FieldIn(form, "idx")).value_or(count - cAtFirst));
    JsonArray news;
    for (int64_t i = count; i-- > known;) news.Add((*said)[static_cast<size_t>(i)]);
    return {{"chan", channel}, {"idx", count}, {"msgs", news}};
}

} // namespace Brackwen::Client::Testing
