#pragma once
// The chat of the player's club, with its members' requests for stickers, and the menu that leads to the club's other
// pages. It exists as long as the player is in the lobby.
//
//     "show_guild_system_menu", "hide_guild_system_menu"
//     "inspect_player" with a line's Qzid            shows the sender's profile: triggers "show_social_profile"
//
// A request that can still be fulfilled is listed below all messages; a fulfilled one is among them, by its time.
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
    void Forget();
    bool IsSeen() const;
    void RememberVisit() const;

    Ref<GuildCollectableRequestsModel> Stickers() const; // null if requests aren't enabled
    void ListStickerRequests();
    void OnStickerRequestAdded(const Value& row);
    void OnStickerRequestRemoved(const std::string& request);

    void OnInspectPlayer(const Value& who) const;
    Task<> UpdatePortraits(std::vector<int64_t> players, Task<> former);
    void StartPortraitUpdate(std::vector<int64_t> players);

    bool _isListed = false;
    bool _wasSeen = false;
    Task<> _lastPortraitUpdate; // null at first
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
