#pragma once
// The chat of the player's club, including the members' sticker requests and the menu for the club's other pages. It
// exists while the player is in the lobby.
//
//     "show_guild_system_menu", "hide_guild_system_menu"
//     "inspect_player" with a line's Qzid            triggers "show_social_profile" for the sender
//
// Open requests are listed below all messages. Fulfilled requests are sorted among the messages by time.
#include "core/events/Subscriber.h"
#include "features/clubs/chat/ChatDataProvider.h"
#include "session/SocialPlayerManager.h"

namespace Brackwen::Client {

class GuildCollectableRequestsModel;

class GuildChatDataProvider final : public ChatDataProvider {
public:
    static void Describe(DescriptionOf<GuildChatDataProvider>& type);
    void OnAdd() override;
    void OnRemove() override;
    void Update() override;

    void OnChannelLeave(const ChatChannel& channel) override;
    void OnChannelJoin(const ChatChannel& channel) override;
    void OnNewMessages(const ChatChannel& channel, const std::vector<ChatMessage>& messages) override;
    void OnMessageSent(const ChatChannel& channel, const ChatMessage& message) override;

    Own<BoolModel> SystemMenuVisible, SystemMenuEditAllowed;

private:
    void Show() override;
    void Close() override;
    void ListMessages() override;
    void Submit(const std::string& text) override;
    void ClearList();
    bool IsSeen() const;
    void MarkMessagesAsRead() const;

    Ref<GuildCollectableRequestsModel> StickerRequests() const; // null if sticker requests are disabled
    void ListStickerRequests();
    void OnStickerRequestAdded(const Value& row);
    void OnStickerRequestRemoved(const std::string& request);

    void OnInspectPlayer(const Value& param) const;
    Task<> UpdatePortraits(std::vector<int64_t> players, Task<> previous);
    void StartPortraitUpdate(std::vector<int64_t> players);

    bool _isListed = false;
    bool _wasSeen = false;
    Task<> _lastPortraitUpdate; // null before the first update
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
