#include "session/chat/ChatManager.h"

#include "core/logging/QzLogger.h"
#include "game/EventDomains.h"
#include "game/clubs/Guild.h"
#include "game/player/Player.h"
#include "game/player/PortraitItems.h"
#include "runtime/tasks/Delay.h"
#include "runtime/text/Parse.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/TaskExtensions.h"
#include "session/chat/ChatPoll.h"
#include "session/online/QzNetworkingExtensions.h"
#include "simulation/telemetry/TelemetryEvent.h"
#include "simulation/telemetry/TelemetryType.h"

#include <algorithm>
#include <cmath>
#include <ranges>

namespace Brackwen::Client {

using DeferredClient::ForgetTask;

static constexpr std::string_view cChannel = "Chat";
static constexpr TimeSpan cMaxPollInterval = TimeSpan::FromSeconds(7);
static constexpr TimeSpan cResendDelay = TimeSpan::FromSeconds(2); // delay between attempts to send a message

ChatManager::ChatManager(Services services)
    : _services(std::move(services)), _random(_services.Clock->UtcNow().Ticks()) {
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(), {this, &ChatManager::OnAppStateChanged});
}

void ChatManager::OnAppStateChanged(const AppStateChangedEvent& event) {
    using enum AppStateChange;
    QzLogger::LogNormal(cChannel, "OnAppStateChanged: {0}", event.StateChange);
    if (event.StateChange == Restarting || event.StateChange == Exiting) Shutdown();
}

template<class... Parameters, class... Args>
void ChatManager::NotifySubscribers(void (IChatSubscriber::*handler)(const ChatChannel&, Parameters...),
                                    const Args&... args) {
    std::erase_if(_subscribers, [](const auto& subscriber) { return !subscriber.Lock(); });
    const std::vector<WeakRef<IChatSubscriber>> subscribers = _subscribers; // copied: handlers may change _subscribers
    for (const WeakRef<IChatSubscriber>& weak : subscribers)
        if (const Ref<IChatSubscriber> subscriber = weak.Lock()) (subscriber.Get()->*handler)(_channel, args...);
}

void ChatManager::AddSubscriber(const Ref<IChatSubscriber>& subscriber) {
    if (!subscriber || std::ranges::find(_subscribers, subscriber) != _subscribers.end()) return;
    _subscribers.emplace_back(subscriber);
    subscriber->OnChannelJoin(_channel);
}

void ChatManager::RemoveSubscriber(const Ref<IChatSubscriber>& subscriber) { std::erase(_subscribers, subscriber); }

void ChatManager::Initialize(const std::string& language, const std::string& defaultChannel,
                             const std::string& chatUrl) {
    _chatUrl = chatUrl;
    if (!_isStarted) return _channel.Reset({.Language = language, .ChannelId = defaultChannel});
    _polling.Cancel();
    StartPolling();
}

void ChatManager::StartClient(const std::string& channelId) {
    Shutdown();
    _channel.Reset({.ChannelId = channelId});
    for (const UnsentMessage& unsent : _unsent)
        if (unsent.Channel == channelId) _channel.AddMessage(unsent.Message);
    _isStarted = true;
    StartPolling();
}

void ChatManager::Shutdown() {
    _polling.Cancel();
    _isStarted = false;
    LeaveChannel();
}

void ChatManager::LeaveChannel() {
    QzLogger::LogNormal(cChannel, "CHAT: Left channel: {0}", _channel.ChannelDesc().ToString());
    if (!_channel.IsInitial()) NotifySubscribers(&IChatSubscriber::OnChannelLeave);
    _channel.Reset();
}

void ChatManager::StartPolling() {
    _polling = {};
    if (!_chatUrl.empty() && _channel.ChannelDesc().HasValidChannelId()) ForgetTask(Poll(_polling.GetToken()));
}

Task<> ChatManager::Poll(CancellationToken token) {
    for (TimeSpan delay;; co_await Delay(*_services.Clock, delay, token)) {
        std::optional<ChannelPollResult> news;
        std::string problem;
        try {
            news = co_await PollChatChannel(_services.Http, _chatUrl, _channel.ChannelDesc(), token);
        } catch (const Exception& e) {
            problem = e.Message();
        }
        token.ThrowIfCancellationRequested();
        if (news) {
            OnPollComplete(std::move(*news));
            delay = TimeSpan::FromSeconds(_random.Double());
        } else {
            QzLogger::LogError("Server", "PollChannel chat error: {0}", problem);
            delay = DelayAfterFailure();
        }
    }
}

// Returns a delay that grows with each recent failure, up to cMaxPollInterval.
TimeSpan ChatManager::DelayAfterFailure() {
    const double failures = NextRampCount();
    return TimeSpan::FromSeconds(cMaxPollInterval.TotalSeconds() / (1 + std::exp(5 - std::pow(failures, 1.5))));
}

int32_t ChatManager::NextRampCount() {
    const TimeSpan now = _services.Clock->Elapsed();
    const int64_t quietPeriods = _lastRampDecay ? (now - *_lastRampDecay).ticks / cMaxPollInterval.ticks : 0;
    if (quietPeriods > 0 || !_lastRampDecay) _lastRampDecay = now;
    return _rampRequestCount = static_cast<int32_t>(std::max<int64_t>(0, _rampRequestCount - quietPeriods)) + 1;
}

int64_t ChatManager::GetOwnId() const {
    const auto player = _services.Player->Sim();
    return player ? player->Player()->QzID() : -1;
}

// Returns false if the player has never viewed the chat.
bool ChatManager::HasUnreadMessages() const {
    const auto lastVisit = TryParse<int64_t>(_services.Preferences->GetText(EnginePrefsDrivenConfig::cChatViewedTime));
    return lastVisit && std::ranges::any_of(_channel.History(), [&, ownId = GetOwnId()](const ChatMessage& message) {
               return message.QzID != ownId && message.Timestamp > *lastVisit;
           });
}

void ChatManager::OnPollComplete(ChannelPollResult result) {
    const int64_t ownId = GetOwnId();
    const bool isInitial = _channel.IsInitial();
    std::vector<ChatMessage> messages;
    bool isRemoved = false;
    for (const JsonObject& entry : std::views::reverse(result.Messages)) {
        if (entry["type"] == JsonValue("event") || entry["sub"] == JsonValue("event")) continue;
        const std::optional<ChatMessage> message = ChatMessage::FromJson(entry);
        if (!message || (!isInitial && message->QzID == ownId)) continue; // own messages are already in the channel
        isRemoved = isRemoved || (!isInitial && message->Event == ChatMessage::ChatEvent::MemberRemoved &&
                                  message->TargetId == ownId);
        messages.push_back(*message);
    }
    _channel.Update(std::move(result.ChannelDesc), messages);
    // Notifies subscribers before updating the unread badges, because an open chat marks the messages as read
    // immediately.
    if (isInitial) {
        QzLogger::LogNormal(cChannel, "CHAT: Joined channel: {0}", _channel.ChannelDesc().ToString());
        NotifySubscribers(&IChatSubscriber::OnChannelJoin);
    } else {
        QzLogger::LogNormal(cChannel, "CHAT: Received new messages: {0}", messages.size());
        if (!messages.empty()) NotifySubscribers(&IChatSubscriber::OnNewMessages, messages);
    }
    _services.Actions->TryTriggerAction("update_pips");
    _services.Actions->TryTriggerAction("guild_chat_new_messge");
    if (isRemoved) _services.Actions->TryTriggerAction("guild_member_removed");
}

void ChatManager::SetPortrait(ChatMessage& message) const {
    const auto imageOf = [&](int32_t option) {
        const auto proto = _services.Content->GetOrDefaultByID<ProtoPortraitOption>(option);
        return proto ? proto->Image : std::string();
    };
    const Sim::Meta::PlayerPortrait& portrait = _services.Player->Sim()->Player()->Portrait();
    message.Avatar = imageOf(portrait.PortraitKey);
    message.Badge = imageOf(portrait.BadgeKey);
    message.BadgeSet = portrait.BadgeSet;
    message.Frame = imageOf(portrait.FrameKey);
}

void ChatManager::SendChatMessage(ChatChannelType channelType, const std::string& text) {
    const auto player = _services.Player->Sim();
    if (!player || !player->Guild()->Descriptor.IsNameSet())
        throw InvalidOperationException("Player must be defined and a member of a group to send a message");
    const bool isOwn = channelType != ChatChannelType::System;
    ChatMessage message{.QzID = player->Player()->QzID(),
                        .Timestamp = _services.Time->CoordinatedNow().Ticks(),
                        .Username = isOwn ? player->Player()->Name() : "Club",
                        .Message = text};
    if (isOwn) SetPortrait(message);
    _channel.AddMessage(message);
    NotifySubscribers(&IChatSubscriber::OnNewMessages, std::vector{message});
    if (_isStarted) {
        _unsent.push_back({player->Guild()->Descriptor.ChatChannel, message});
        if (!_sending || _sending.HasEnded()) ForgetTask(_sending = SendUnsent());
    }
    if (!isOwn || !_services.Telemetry) return;
    const auto event = New<TelemetryEvent>(TelemetryType::Chat);
    event->InputParams.Set("player_action", "guild_sent");
    _services.Telemetry->LogEvent(event);
}

// Sends the messages one at a time. If a message is repeated because only the response was lost, the server recognizes
// it by its sender and time.
Task<> ChatManager::SendUnsent() {
    for (;;) {
        const auto player = _services.Player->Sim();
        std::erase_if(_unsent, [&](const UnsentMessage& each) {
            return !player || each.Channel != player->Guild()->Descriptor.ChatChannel;
        });
        if (_unsent.empty()) co_return;
        ChatMessage message = _unsent.front().Message;
        const Task<int32_t> sent = _services.Sessions->Session()->SendChatMessage(message.ToJson());
        co_await sent.End();
        if (IsWithoutAnswer(sent.Failure())) {
            co_await Delay(*_services.Clock, cResendDelay);
            continue;
        }
        _unsent.pop_front();
        message.Received = sent.HasSucceeded();
        message.Refused = !message.Received;
        _channel.ReplaceMessage(message);
        if (message.Refused) QzLogger::LogWarning(cChannel, "A message was refused: {0}", MessageOf(sent.Failure()));
        NotifySubscribers(message.Refused ? &IChatSubscriber::OnMessageRefused : &IChatSubscriber::OnMessageSent,
                          message);
    }
}

} // namespace Brackwen::Client
