#pragma once
// The line to the chat server, which answers when there is something new.
//
//     const ChannelPollResult news = co_await PollChatChannel(http, chatUrl, channel.ChannelDesc(), stop.GetToken());
//     channel.Update(news.ChannelDesc, …);
//
// What the player says goes through his session at the game's server.
#include "engine/device/Http.h"
#include "session/chat/ChatChannel.h"

namespace Brackwen::Client {

QZ_EXCEPTION(InvalidChatResponseException, Exception, "invalid_response");

struct ChannelPollResult {
    ChannelDescriptor ChannelDesc; // from where to ask on
    std::vector<JsonObject> Messages;
};

// Raises QzHttpException without an answer, and InvalidChatResponseException for one that makes no sense.
Task<ChannelPollResult> PollChatChannel(Ref<Engine::IQzHttpClient> http, std::string chatUrl, ChannelDescriptor channel,
                                        CancellationToken token);

} // namespace Brackwen::Client
