#include "session/chat/ChatPoll.h"

#include "core/config/Json.h"
#include "core/logging/QzLogger.h"

namespace Brackwen::Client {

static ChannelPollResult Read(const std::string& reply, const ChannelDescriptor& asked) {
    JsonValue json;
    try {
        json = JsonValue::Parse(reply);
    } catch (const FormatException&) {
    }
    const JsonArray* const entries = json["msgs"].TryAs<JsonArray>();
    if (!entries) throw InvalidChatResponseException("expected a valid json response with a msgs field.");
    ChannelPollResult result{.ChannelDesc = {.Language = asked.Language,
                                             .ChannelId = Json::GetValue<std::string>(json, "chan", asked.ChannelId),
                                             .LastIndex = Json::GetValue<int32_t>(json, "idx")}};
    const ChannelDescriptor& now = result.ChannelDesc;
    if (!now.HasValidChannelId() || !now.HasValidIndex())
        throw InvalidChatResponseException(Format("expected to have a valid chat state after a poll response. "
                                                  "language = {0}, channel = {1}, idx={2}",
                                                  now.Language, now.ChannelId, now.LastIndex));
    for (const JsonValue& entry : *entries)
        if (const JsonObject* message = entry.TryAs<JsonObject>()) result.Messages.push_back(*message);
    QzLogger::LogNormal("Server", "ChatPollCallback - prevIdx = {0}, new idx = {1}, msgCount={2}", asked.LastIndex,
                        now.LastIndex, result.Messages.size());
    QzLogger::LogNormal("Chat", "CHAT: Polling returned for channel id: {0}", asked.ChannelId);
    return result;
}

Task<ChannelPollResult> PollChatChannel(Ref<Engine::IQzHttpClient> http, std::string chatUrl, ChannelDescriptor channel,
                                        CancellationToken token) {
    if (!channel.HasValidChannelId()) throw InvalidOperationException("Invalid channel ID to poll");
    Dictionary<std::string, std::string> fields;
    if (channel.HasValidIndex()) fields.Add("idx", std::to_string(channel.LastIndex));
    fields.Add("chan", channel.ChannelId);
    fields.Add("lang", channel.Language);
    QzLogger::LogNormal("Chat", "CHAT: Polling channel id: {0}", channel.ChannelId);
    const Engine::QzHttpResponse reply =
        co_await http->StartRequest({.Url = chatUrl + "/poll",
                                     .Method = "POST",
                                     .Content = Engine::BuildFormURLEncodedContent(fields),
                                     .Timeout = TimeSpan::Zero}, // no timeout: the server waits for new messages
                                    token);
    co_return Read(reply.Content, channel);
}

} // namespace Brackwen::Client
