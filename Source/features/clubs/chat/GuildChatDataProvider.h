#pragma once
// The chat of the player's club, with the stickers for which its members ask, and the menu that leads from there to the
// club's other pages. It is there for as long as he is in the lobby.
//
//     "show_guild_system_menu", "hide_guild_system_menu"
//     "inspect_player" with a line's Qzid            looks at who said it: triggers "show_social_profile"
//
// A sticker that can still be given stands below all that was said; one that was given stands at its time.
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

    Ref<GuildCollectableRequestsModel> Stickers() const; // empty where nobody may ask for any
    void ListStickerRequests();
    void OnStickerRequestAdded(const Value& row);
    void OnStickerRequestRemoved(const std::string& request);

    void OnInspectPlayer(const Value& who) const;
    Task<> UpdatePortraits(std::vector<int64_t> players, Task<> former);
    void StartPortraitUpdate(std::vector<int64_t> players);

    bool _isListed = false;
    bool _wasSeen = false;
    Task<> _lastPortraitUpdate; // none at first
    Subscriber _subscriber;
};

} // namespace Brackwen::Client
