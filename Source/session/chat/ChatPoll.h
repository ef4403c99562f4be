#pragma once
// Polls the chat server, which answers when there is something new.
//
//     const ChannelPollResult news = co_await PollChatChannel(http, chatUrl, channel.ChannelDesc(), stop.GetToken());
//     channel.Update(news.ChannelDesc, …);
//
// The player's own messages are sent to the game's server instead (IMetaServerSession::SendChatMessage).
#include "engine/device/Http.h"
#include "session/chat/ChatChannel.h"

namespace Brackwen::Client {

QZ_EXCEPTION(InvalidChatResponseException, Exception, "invalid_response");

struct ChannelPollResult {
    ChannelDescriptor ChannelDesc; // for the next request
    std::vector<JsonObject> Messages;
};

// Throws QzHttpException if there is no answer, and InvalidChatResponseException if the answer makes no sense.
Task<ChannelPollResult> PollChatChannel(Ref<Engine::IQzHttpClient> http, std::string chatUrl, ChannelDescriptor channel,
                                        CancellationToken token);

} // namespace Brackwen::Client
