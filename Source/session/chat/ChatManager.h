#pragma once
// The chat of the player's club. The server is polled from when the player opens the club until the player leaves it,
// or the lobby.
//
//     const auto chat = services->Resolve<ChatManager>();
//     chat->AddSubscriber(clubChat);                                  // ChatChannel.h: it gets the messages
//     chat->StartClient(sim->Guild()->Descriptor.ChatChannel);
//     chat->SendChatMessage(ChatChannelType::Primary, "Hello!");
//     chat->Shutdown();
//
// "guild_chat_new_messge" is triggered after each answer: the result of HasUnreadMessages() may have changed.
//
// Messages that were written while the connection was broken are sent when it works again, even if the player has
// closed the chat by then, but not if the player has left the club, or the game.
#include "core/events/Subscriber.h"
#include "core/random/LCGRandom.h"
#include "engine/device/Http.h"
#include "engine/device/Preferences.h"
#include "game/MetaSimulation.h"
#include "runtime/time/Clock.h"
#include "screens/ClientReports.h"
#include "screens/ui/actions/UIActionRegistry.h"
#include "session/AppStateChangedEvent.h"
#include "session/MetaSessionProvider.h"
#include "session/chat/ChatChannel.h"
#include "simulation/ISimulationProvider.h"
#include "simulation/time/ITimeProvider.h"

namespace Brackwen::Client {

struct ChannelPollResult;

class ChatManager final : public Object {
public:
    struct Services {
        Ref<IClock> Clock;
        Ref<ITimeProvider> Time; // the same for all players
        Ref<Engine::IQzHttpClient> Http;
        Ref<MetaSessionProvider> Sessions;
        Ref<ISimulationProvider<MetaSimulation>> Player;
        Ref<IProtoResolver> Content;
        Ref<UIActionRegistry> Actions;
        Ref<Engine::Preferences> Preferences; // they know when the player last looked at the chat
        Ref<IClientTelemetry> Telemetry = {}; // may be null
    };
    explicit ChatManager(Services services);

    // Sets the address of the chat server. Polling begins only after this call. The server isn't told the language, and
    // nothing is read from the default channel.
    void Initialize(const std::string& language, const std::string& defaultChannel, const std::string& chatUrl);
    void StartClient(const std::string& channelId);
    void Shutdown();

    const ChatChannel& Channel() const noexcept { return _channel; }
    bool HasUnreadMessages() const; // messages of others, since the player last looked at the chat

    // Calls OnChannelJoin immediately, with the channel as it is. Subscribers aren't kept alive.
    void AddSubscriber(const Ref<IChatSubscriber>& subscriber);
    void RemoveSubscriber(const Ref<IChatSubscriber>& subscriber);

    // All subscribers get the message immediately, before the server has it. Throws InvalidOperationException if the
    // player is in no club.
    void SendChatMessage(ChatChannelType channelType, const std::string& text);

private:
    template<class... Parameters, class... Args>
    void Tell(void (IChatSubscriber::*what)(const ChatChannel&, Parameters...), const Args&... args);
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void StartPolling();
    void LeaveChannel();
    Task<> Poll(CancellationToken token);
    void OnPollComplete(ChannelPollResult result);
    int64_t Self() const; // the player's id
    TimeSpan DelayAfterFailure();
    int32_t NextRampCount();
    Task<> SendUnsent();
    void SetPortrait(ChatMessage& message) const;

    const Services _services;
    Subscriber _subscriber;
    LCGRandom _random;
    std::string _chatUrl;
    ChatChannel _channel;
    bool _isStarted = false;
    CancellationTokenSource _polling;
    std::vector<WeakRef<IChatSubscriber>> _subscribers;

    struct UnsentMessage {
        std::string Channel; // the chat of the club for which the message was written
        ChatMessage Message;
    };
    std::deque<UnsentMessage> _unsent; // the oldest first
    Task<> _sending;                   // null at first

    int32_t _rampRequestCount = 0; // recent failures: the count falls with time
    std::optional<TimeSpan> _lastRampDecay;
};

} // namespace Brackwen::Client
