#pragma once
// The messages of a chat, and the interface for its subscribers.
//
//     class ClubChat final : public Object, public IChatSubscriber { … };
//     chat->AddSubscriber(clubChat);
//     for (const ChatMessage& message : chat->Channel().History()) Show(message.Username, message.DisplayText());
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

#include <deque>
#include <optional>

namespace Brackwen::Client {

enum class ChatChannelType : int32_t { Primary, System }; // messages from the player, or from the club

struct ChatMessage {
    enum class ChatEvent : int32_t { Info, MemberRemoved, MemberJoined };

    int64_t QzID = 0;                    // the sender's id
    int64_t TargetId = 0;                // the player that an event is about
    int64_t Timestamp = 0;               // ticks, UTC
    bool Received = false;               // the server has received the message
    bool Refused = false;                // the server has refused the message
    std::string Username, Avatar, Badge; // Avatar, Badge and Frame are image names
    bool BadgeSet = false;
    std::string Frame, Message;
    ChatEvent Event = ChatEvent::Info;

    std::string DisplayText() const; // Message, translated into the player's language if it is club news
    static std::optional<ChatMessage> FromJson(const JsonObject& json); // returns nullopt and logs a warning if invalid
    Dictionary<std::string, std::string> ToJson() const;                // as sent to the server
};

struct ChannelDescriptor {
    static constexpr const char* InvalidChannel = "invalid";
    static constexpr int64_t InvalidIndex = -1;

    std::string Language;
    std::string ChannelId = InvalidChannel;
    int64_t LastIndex = InvalidIndex; // the index of the last known message

    bool HasValidChannelId() const { return ChannelId != InvalidChannel; }
    bool HasValidIndex() const { return LastIndex != InvalidIndex; }
    std::string ToString() const;
};

class ChatChannel {
public:
    static constexpr size_t MaxChatHistory = 40;

    const ChannelDescriptor& ChannelDesc() const noexcept { return _descriptor; }
    const std::deque<ChatMessage>& History() const noexcept { return _history; } // oldest first
    bool IsInitial() const noexcept { return _isInitial; }                       // before the server's first response

    void Reset(ChannelDescriptor descriptor = {}) {
        *this = ChatChannel();
        _descriptor = std::move(descriptor);
    }
    void AddMessage(ChatMessage message);
    void ReplaceMessage(const ChatMessage& message); // replaces the message with the same time and text
    void Update(ChannelDescriptor descriptor, const std::vector<ChatMessage>& messages);

private:
    ChannelDescriptor _descriptor;
    std::deque<ChatMessage> _history;
    bool _isInitial = true;
};

class IChatSubscriber {
public:
    virtual ~IChatSubscriber() = default;
    virtual void OnChannelLeave(const ChatChannel& channel) = 0;
    virtual void OnChannelJoin(const ChatChannel& channel) = 0;
    virtual void OnNewMessages(const ChatChannel& channel, const std::vector<ChatMessage>& messages) = 0;
    virtual void OnMessageSent(const ChatChannel& channel, const ChatMessage& message) = 0; // received by the server
    virtual void OnMessageRefused(const ChatChannel& channel, const ChatMessage& message) = 0;
};

} // namespace Brackwen::Client
