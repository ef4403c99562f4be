#pragma once
// The chat of the player's club. The server is polled once the player has opened the club, until the player leaves the
// club or the lobby.
//
//     const auto chat = services->Resolve<ChatManager>();
//     chat->AddSubscriber(clubChat);                                  // clubChat receives the messages (ChatChannel.h)
//     chat->StartClient(sim->Guild()->Descriptor.ChatChannel);
//     chat->SendChatMessage(ChatChannelType::Primary, "Hello!");
//     chat->Shutdown();
//
// "guild_chat_new_messge" is triggered after each response, because the result of HasUnreadMessages() may have changed.
//
// Messages written without a connection are sent once it is restored, even if the player has closed the chat in the
// meantime. They are lost if the player leaves the club or the game.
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
        Ref<ITimeProvider> Time; // synchronized between all players
        Ref<Engine::IQzHttpClient> Http;
        Ref<MetaSessionProvider> Sessions;
        Ref<ISimulationProvider<MetaSimulation>> Player;
        Ref<IProtoResolver> Content;
        Ref<UIActionRegistry> Actions;
        Ref<Engine::Preferences> Preferences; // for the time when the player last viewed the chat
        Ref<IClientTelemetry> Telemetry = {}; // may be null
    };
    explicit ChatManager(Services services);

    // Sets the chat server's URL. Polling doesn't start before this call. The language and the default channel aren't
    // used.
    void Initialize(const std::string& language, const std::string& defaultChannel, const std::string& chatUrl);
    void StartClient(const std::string& channelId);
    void Shutdown();

    const ChatChannel& Channel() const noexcept { return _channel; }
    bool HasUnreadMessages() const; // whether others have written since the player last viewed the chat

    // Calls OnChannelJoin immediately with the current channel. Doesn't keep the subscriber alive.
    void AddSubscriber(const Ref<IChatSubscriber>& subscriber);
    void RemoveSubscriber(const Ref<IChatSubscriber>& subscriber);

    // Passes the message to all subscribers immediately, before the server has received it. Throws
    // InvalidOperationException if the player isn't in a club.
    void SendChatMessage(ChatChannelType channelType, const std::string& text);

private:
    template<class... Parameters, class... Args>
    void NotifySubscribers(void (IChatSubscriber::*handler)(const ChatChannel&, Parameters...), const Args&... args);
    void OnAppStateChanged(const AppStateChangedEvent& event);
    void StartPolling();
    void LeaveChannel();
    Task<> Poll(CancellationToken token);
    void OnPollComplete(ChannelPollResult result);
    int64_t GetOwnId() const; // the player's id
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
        std::string Channel; // the channel that the message was written for
        ChatMessage Message;
    };
    std::deque<UnsentMessage> _unsent; // oldest first
    Task<> _sending;                   // null until a message is sent

    int32_t _rampRequestCount = 0; // number of recent failures; decreases over time
    std::optional<TimeSpan> _lastRampDecay;
};

} // namespace Brackwen::Client
