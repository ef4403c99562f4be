#include "session/chat/ChatChannel.h"

#include "core/helpers/UntypedData.h"
#include "core/logging/QzLogger.h"
#include "runtime/text/Parse.h"
#include "runtime/text/Strings.h"
#include "runtime/text/Utf.h"
#include "session/chat/ClubNews.h"

namespace Brackwen::Client {

static ChatMessage::ChatEvent ReadEvent(const JsonObject& json) {
    static constexpr const char* cNames[] = {"Info", "MemberRemoved", "MemberJoined"};
    const auto text = GetAndConvert<std::string>(json, "event", cNames[0]);
    for (int32_t event = 0; event < std::ssize(cNames); ++event)
        if (EqualsIgnoringCase(text, cNames[event]) || TryParse<int32_t>(text) == event)
            return static_cast<ChatMessage::ChatEvent>(event);
    return ChatMessage::ChatEvent::Info;
}

std::string ChatMessage::DisplayText() const { return TranslateClubNews(Message, QzID == 0); }

std::optional<ChatMessage> ChatMessage::FromJson(const JsonObject& json) {
    static constexpr int32_t cMaxTextLength = 1000; // the game's text field allows 200 characters and no line breaks
    const auto read = [&](std::string_view key, const char* byDefault = "-") {
        return GetAndConvert<std::string>(json, key, byDefault);
    };
    try {
        return ChatMessage{.QzID = GetAndConvert<int64_t>(json, "qzid", 0),
                           .TargetId = GetAndConvert<int64_t>(json, "target", 0),
                           .Timestamp = DateTime(GetAndConvert<int64_t>(json, "ts", 0)).Ticks(), // throws if invalid
                           .Received = true,
                           .Username = read("category") == "system-message" ? "Club" : read("user", "unknown"),
                           .Avatar = read("avatar"),
                           .Badge = read("badge"),
                           .BadgeSet = GetAndConvert<bool>(json, "badgeSet", false),
                           .Frame = read("frame"),
                           .Message = std::string(CutToUtf16Units(Replace(read("text"), "\n", " "), cMaxTextLength)),
                           .Event = ReadEvent(json)};
    } catch (const Exception& e) {
        QzLogger::LogWarning("Chat", "Failed to create chat message.\n{0}", e.Message());
        return std::nullopt;
    }
}

Dictionary<std::string, std::string> ChatMessage::ToJson() const {
    const auto text = [](bool value) { return value ? "True" : "False"; };
    return {{"type", "chat"},
            {"text", Message},
            {"avatar", Avatar},
            {"badge", Badge},
            {"received", text(Received)},
            {"badgeSet", text(BadgeSet)},
            {"frame", Frame},
            {"ts", std::to_string(Timestamp)}};
}

std::string ChannelDescriptor::ToString() const {
    return Format("Language: {0} ChannelID: {1} LastIndex: {2}", Language, ChannelId, LastIndex);
}

void ChatChannel::AddMessage(ChatMessage message) {
    _history.push_back(std::move(message));
    if (_history.size() > MaxChatHistory) _history.pop_front();
}

void ChatChannel::ReplaceMessage(const ChatMessage& message) {
    for (ChatMessage& each : _history)
        if (each.Timestamp == message.Timestamp && each.Message == message.Message) each = message;
}

static constexpr TimeSpan cMaxClockSkew = TimeSpan::FromMinutes(5);

// Messages that the player wrote before the server's first response are moved to the end, unless the response contains
// them as well.
void ChatChannel::Update(ChannelDescriptor descriptor, const std::vector<ChatMessage>& messages) {
    _descriptor = std::move(descriptor);
    std::deque<ChatMessage> own;
    if (std::exchange(_isInitial, false)) own.swap(_history);
    for (const ChatMessage& message : messages) AddMessage(message);
    for (ChatMessage& message : own) {
        const auto isSame = [&](const ChatMessage& each) {
            return each.QzID == message.QzID && each.Message == message.Message &&
                   each.Timestamp > message.Timestamp - cMaxClockSkew.ticks; // an older message may have the same text
        };
        if (std::ranges::none_of(messages, isSame)) AddMessage(std::move(message));
    }
}

} // namespace Brackwen::Client
