#pragma once
// The messages of a chat, and the interface of its subscribers.
//
//     class ClubChat final : public Object, public IChatSubscriber { … };
//     chat->AddSubscriber(clubChat);
//     for (const ChatMessage& message : chat->Channel().History()) Show(message.Username, message.Shown());
#include "content/Names.h"
#include "runtime/json/JsonValue.h"

#include <deque>
#include <optional>

namespace Brackwen::Client {

enum class ChatChannelType : int32_t { Primary, System }; // who speaks: the player, or the club

struct ChatMessage {
    enum class ChatEvent : int32_t { Info, MemberRemoved, MemberJoined };

    int64_t QzID = 0;                    // the player who says it
    int64_t TargetId = 0;                // the player whom an event is about
    int64_t Timestamp = 0;               // ticks, UTC
    bool Received = false;               // the server has it
    bool Refused = false;                // the server has refused it
    std::string Username, Avatar, Badge; // Avatar, Badge and Frame name pictures
    bool BadgeSet = false;
    std::string Frame, Message;
    ChatEvent Event = ChatEvent::Info;

    std::string Shown() const; // what was said, with the club's news in the player's own language
    static std::optional<ChatMessage> FromJson(const JsonObject& json); // empty, with a warning, if it can't be read
    Dictionary<std::string, std::string> ToJson() const;                // for the server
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
    const std::deque<ChatMessage>& History() const noexcept { return _history; } // the oldest first
    bool IsInitial() const noexcept { return _isInitial; }                       // the server hasn't answered yet

    void Reset(ChannelDescriptor descriptor = {}) {
        *this = ChatChannel();
        _descriptor = std::move(descriptor);
    }
    void AddMessage(ChatMessage message);
    void ReplaceMessage(const ChatMessage& message); // replaces the copy from before the server's answer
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
    virtual void OnMessageSent(const ChatChannel& channel, const ChatMessage& message) = 0; // the server has it
    virtual void OnMessageRefused(const ChatChannel& channel, const ChatMessage& message) = 0;
};

} // namespace Brackwen::Client
