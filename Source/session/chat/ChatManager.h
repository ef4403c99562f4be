#pragma once
// The chat of the player's club. The server is asked for news again and again, from when he looks into his club until
// he leaves it, or the lobby.
//
//     const auto chat = services->Resolve<ChatManager>();
//     chat->AddSubscriber(clubChat);                                  // ChatChannel.h: who hears of what is said
//     chat->StartClient(sim->Guild()->Descriptor.ChatChannel);
//     chat->SendChatMessage(ChatChannelType::Primary, "Hello!");
//     chat->Shutdown();
//
// "guild_chat_new_messge" tells after each answer that HasUnreadMessages() may be another.
//
// What he says while the line is broken goes out when it is back, also if he has left the chat meanwhile; not if he has
// left the club, or the game.
#include "core/events/Subscriber.h"
#include "core/random/LCGRandom.h"
#include "engine/device/Http.h"
#include "engine/device/Preferences.h"
#include "game/MetaSimulation.h"
#include "runtime/time/Clock.h"
#include "screens/ShellServices.h"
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
        Ref<ITimeProvider> Time; // on which all players agree
        Ref<Engine::IQzHttpClient> Http;
        Ref<MetaSessionProvider> Sessions;
        Ref<ISimulationProvider<MetaSimulation>> Player;
        Ref<IProtoResolver> Content;
        Ref<UIActionRegistry> Actions;
        Ref<Engine::Preferences> Preferences; // when he last looked at it
        Ref<IClientTelemetry> Telemetry = {}; // may be missing
    };
    explicit ChatManager(Services services);

    // Where the chat server is. Until that is known nobody is asked; the channel is the one outside any club.
    void Initialize(const std::string& language, const std::string& defaultChannel, const std::string& chatUrl);
    void StartClient(const std::string& channelId);
    void Shutdown();

    const ChatChannel& Channel() const noexcept { return _channel; }
    bool HasUnreadMessages() const; // of others, since the player last looked at the chat

    // At once it hears of the channel as it is. Subscribers aren't kept alive.
    void AddSubscriber(const Ref<IChatSubscriber>& subscriber);
    void RemoveSubscriber(const Ref<IChatSubscriber>& subscriber);

    // Everybody here sees it at once. InvalidOperationException if the player is in no club.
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
        std::string Channel; // of the club to which he says it
        ChatMessage Message;
    };
    std::deque<UnsentMessage> _unsent; // the oldest first
    Task<> _sending;                   // none at first

    int32_t _rampRequestCount = 0; // failures, of which time forgets one after another
    std::optional<TimeSpan> _lastRampDecay;
};

} // namespace Brackwen::Client
