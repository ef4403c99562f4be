#pragma once
// Polls the chat server, which responds once there are new messages.
//
//     const ChannelPollResult news = co_await PollChatChannel(http, chatUrl, channel.ChannelDesc(), stop.GetToken());
//     channel.Update(news.ChannelDesc, …);
//
// The player's own messages are sent to the game server instead (IMetaServerSession::SendChatMessage).
#include "engine/device/Http.h"
#include "session/chat/ChatChannel.h"

namespace Brackwen::Client {

QZ_EXCEPTION(InvalidChatResponseException, Exception, "invalid_response");

struct ChannelPollResult {
    ChannelDescriptor ChannelDesc; // channel state for the next request
    std::vector<JsonObject> Messages;
};

// Throws QzHttpException if the request fails, and InvalidChatResponseException if the response is malformed.
Task<ChannelPollResult> PollChatChannel(Ref<Engine::IQzHttpClient> http, std::string chatUrl, ChannelDescriptor channel,
                                        CancellationToken token);

} // namespace Brackwen::Client
