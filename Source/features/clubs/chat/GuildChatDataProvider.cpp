#include "features/clubs/chat/GuildChatDataProvider.h"

#include "core/logging/QzLogger.h"
#include "features/ModelParam.h"
#include "features/clubs/GuildDataProvider.h"
#include "features/clubs/stickers/GuildCollectableRequestsDataProvider.h"
#include "features/links/DeepLinks.h"
#include "game/player/Player.h"
#include "game/player/PlayerEvents.h"
#include "runtime/text/Parse.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/frame/TaskExtensions.h"
#include "session/chat/ChatManager.h"

namespace Brackwen::Client {

static const TimeSpan cMaxRequestAge = TimeSpan::FromDays(1);
static constexpr int32_t cMaxLines = 400; // each line costs memory and frame time
static constexpr const char* cPlaceholderPortrait = "UI/ZidorRoomIcons/Board_Center";

void GuildChatDataProvider::Describe(DescriptionOf<GuildChatDataProvider>& type) {
    type.Base<ChatDataProvider>();
    type.Constructor<>();
    type.Field("GuildChatMessages", &GuildChatDataProvider::Messages);
    type.Field("SystemMenuVisible", &GuildChatDataProvider::SystemMenuVisible);
    type.Field("SystemMenuEditAllowed", &GuildChatDataProvider::SystemMenuEditAllowed);
}

void GuildChatDataProvider::OnAdd() {
    ChatDataProvider::OnAdd();
    using Self = GuildChatDataProvider;
    const Ref<UIActionRegistry>& actions = Services().Actions;
    _chatActions.On(actions, "inspect_player", this, &Self::OnInspectPlayer);
    _chatActions.On(actions, "show_guild_system_menu", this, [](Self& self) {
        self.SystemMenuVisible->Set(true);
        self.SystemMenuEditAllowed->Set(self.Services().Player->Guild()->IsEditingAllowed());
    });
    for (const char* action : {"hide_guild_system_menu", "guild_show_search_page", "guild_show_roster_page",
                               "guild_show_edit_page", "guild_show_leave_page", "guild_show_league_event_page",
                               "guild_show_collectable_requests_page", "guild_show_join_page", "show_club_zidor"})
        _chatActions.On(actions, action, this, [](Self& self) { self.SystemMenuVisible->Set(false); });
    _chatActions.On(actions, "sticker_request_added", this, &Self::OnStickerRequestAdded);
    _chatActions.On(actions, "sticker_request_removed", this, &Self::OnStickerRequestRemoved);
    _subscriber.SubscribeGlobal(Services().Player->EventDispatcher(),
                                {this, [](Self& self, const PlayerPortraitChangedEvent&) {
                                     self.StartPortraitUpdate({self.Services().Player->Player()->QzID()});
                                 }});
    // Closes the old club's chat, even if the player is still waiting to be admitted to another club. Unsent text is
    // cleared, because it was meant for the old club.
    _subscriber.SubscribeGlobal(Services().Player->EventDispatcher(),
                                {this, [](Self& self, const GuildLeaveEvent&) {
                                     self._chat->Shutdown();
                                     self.Services().Actions->TryTriggerAction("Reset");
                                 }});
}

void GuildChatDataProvider::OnRemove() {
    _subscriber.UnsubscribeAll();
    ChatDataProvider::OnRemove();
}

// Chat window.

void GuildChatDataProvider::Show() {
    if (!Services().Player->Guild()->IsValid()) return ClearPreview();
    ChatDataProvider::Show();
    ListMessages();
}

void GuildChatDataProvider::Close() {
    ClearList();
    ChatDataProvider::Close();
}

void GuildChatDataProvider::Update() {
    ChatDataProvider::Update();
    const bool isSeen = IsSeen();
    if (std::exchange(_wasSeen, isSeen) == isSeen) return;
    if (isSeen) MarkMessagesAsRead();
    Services().Actions->TryTriggerAction("update_pips");
}

// Returns whether the player can see the chat, which the club bingo page may cover.
bool GuildChatDataProvider::IsSeen() const {
    if (!Visible->Value()) return false;
    const auto pages = OwningService()->GetDataProvider<GuildDataProvider>();
    return !pages || !pages->ShowClubZidorPage->Value();
}

void GuildChatDataProvider::ClearList() {
    ClearMessages();
    _isListed = false;
}

// Stores the timestamp of the latest message from others. Later messages count as unread. The phone's clock isn't used,
// because it may be ahead of the server's clock, which sets these timestamps.
void GuildChatDataProvider::MarkMessagesAsRead() const {
    const auto preferences = _container.Lock()->Resolve<Preferences>();
    int64_t seen = TryParse<int64_t>(preferences->GetText(EnginePrefsDrivenConfig::cChatViewedTime)).value_or(0);
    const int64_t ownId = Services().Player->Player()->QzID();
    for (const ChatMessage& message : _chat->Channel().History())
        if (message.QzID != ownId) seen = std::max(seen, message.Timestamp);
    preferences->SetText(EnginePrefsDrivenConfig::cChatViewedTime, std::to_string(seen));
}

// Messages.

void GuildChatDataProvider::ListMessages() {
    const ChatChannel& channel = _chat->Channel();
    if (_isListed || !Visible->Value()) return;
    ClearMessages(); // otherwise, messages received while the window was closed would precede older ones
    ChatDataProvider::ListMessages();
    ListStickerRequests();
    _isListed = true;
    std::vector<int64_t> players;
    for (const ChatMessage& message : channel.History()) players.push_back(message.QzID);
    StartPortraitUpdate(std::move(players));
}

void GuildChatDataProvider::OnChannelLeave(const ChatChannel& channel) {
    ChatDataProvider::OnChannelLeave(channel);
    ClearList();
}

void GuildChatDataProvider::OnChannelJoin(const ChatChannel& channel) {
    ClearList();
    ChatDataProvider::OnChannelJoin(channel);
    if (IsSeen()) MarkMessagesAsRead();
    // Others may have joined since the club was fetched. The chat only reports members who join from now on.
    if (!channel.IsInitial()) Services().Actions->TryTriggerAction("guild_members_changed");
}

void GuildChatDataProvider::OnNewMessages(const ChatChannel& channel, const std::vector<ChatMessage>& messages) {
    if (IsSeen()) MarkMessagesAsRead();
    const Guild& club = *Services().Player->Guild();
    if (!club.IsGroupIdSet() || !club.HasMember(Services().Player->Player()->QzID())) return;
    ChatDataProvider::OnNewMessages(channel, messages);
    if (Messages->Count() > cMaxLines) { // drops the old lines by listing only the recent history
        ClearList();
        ListMessages();
    }
    std::vector<int64_t> players;
    for (const ChatMessage& message : messages) players.push_back(message.QzID);
    // Messages from the club itself report changes to its members. If this player was removed, ChatManager triggers
    // "guild_member_removed" instead.
    const int64_t ownId = Services().Player->Player()->QzID();
    if (std::ranges::any_of(messages,
                            [&](const ChatMessage& each) { return each.QzID == 0 && each.TargetId != ownId; }))
        Services().Actions->TryTriggerAction("guild_members_changed");
    StartPortraitUpdate(std::move(players));
}

void GuildChatDataProvider::OnMessageSent(const ChatChannel& channel, const ChatMessage& message) {
    ChatDataProvider::OnMessageSent(channel, message);
    Services().Actions->TryTriggerAction("guild_chat_message_sent");
}

void GuildChatDataProvider::Submit(const std::string& text) {
    Services().Audio->PostEvent("Play_ui_daub_number");
    ChatDataProvider::Submit(text);
}

// Sticker requests of club members.

Ref<GuildCollectableRequestsModel> GuildChatDataProvider::StickerRequests() const {
    const auto providers = _container.Lock()->Resolve<IDataProvidingService>();
    const auto provider = providers->GetDataProvider<GuildCollectableRequestsDataProvider>();
    if (!provider || !provider->GuildCollectableRequests->RequestOrDonateStickersFeatureEnabled->Value())
        return nullptr;
    return provider->GuildCollectableRequests;
}

void GuildChatDataProvider::ListStickerRequests() {
    const auto model = StickerRequests();
    if (!model) return;
    std::vector<Ref<GuildCollectableRequestModel>> requests;
    for (const Ref<ModelBase>& row : *model->Requests) requests.push_back(row.Cast<GuildCollectableRequestModel>());
    std::ranges::stable_sort(requests, {}, [](const auto& row) { return row->Request.Timestamp; });
    const DateTime now = Services().Time->CoordinatedNow();
    for (int32_t index = 0; const auto& row : requests) {
        if (now - row->Request.Timestamp > cMaxRequestAge) continue;
        const auto line = New<ChatMessageModel>(Services(), row);
        if (row->Request.RemainingDonations() > 0) {
            Messages->Add(line);
            continue;
        }
        while (index < Messages->Count() && Messages->At<ChatMessageModel>(index)->TimeStamp() < line->TimeStamp())
            ++index;
        Messages->Insert(index, line);
    }
}

void GuildChatDataProvider::OnStickerRequestAdded(const Value& row) {
    const auto request = row.Is<Ref<ModelBase>>() ? row.As<Ref<ModelBase>>().As<GuildCollectableRequestModel>()
                                                  : Ref<GuildCollectableRequestModel>();
    if (request && _isListed) Messages->Add(New<ChatMessageModel>(Services(), request));
}

void GuildChatDataProvider::OnStickerRequestRemoved(const std::string& request) {
    for (const Ref<ModelBase>& each : ArrayModel::Elements(Messages->Items())) {
        const auto& sticker = each.Cast<ChatMessageModel>()->CollectableRequest;
        if (sticker && sticker->Request.Id == request) Messages->Remove(each);
    }
}

// Profiles and portraits of the senders.

void GuildChatDataProvider::OnInspectPlayer(const Value& param) const {
    if (param.Is<IntParam>()) {
        QzLogger::LogError("Chat", "DO NOT SEND QZIDS AS 32-BIT INTEGERS!");
        const std::string id = std::to_string(param.As<IntParam>().Value);
        return _container.Lock()->Resolve<IDeepLinks>()->OpenLink("internal://intent/social_profile", {{"qzid", id}});
    }
    const auto line = ModelParam<IdActionHandlingModel>(param);
    if (!line && !param.Is<int64_t>()) return;
    const Ref<ModelBase> player = New<LongModel>(line ? line->Value() : param.As<int64_t>());
    Services().Actions->TryTriggerAction("show_social_profile", ActionParams{player});
}

void GuildChatDataProvider::StartPortraitUpdate(std::vector<int64_t> players) {
    std::ranges::sort(players);
    players.erase(std::ranges::unique(players).begin(), players.end());
    if (players.empty()) return;
    _lastPortraitUpdate = UpdatePortraits(std::move(players), _lastPortraitUpdate);
    DeferredClient::ForgetTask(_lastPortraitUpdate);
}

// Updates run one after another, so that an older picture never replaces a newer one.
Task<> GuildChatDataProvider::UpdatePortraits(std::vector<int64_t> players, Task<> previous) {
    if (previous) co_await previous.End();
    const int64_t ownId = Services().Player->Player()->QzID();
    Dictionary<int64_t, Ref<PlayerPortraitModel>> portraits;
    if (std::erase(players, ownId) > 0)
        (portraits[ownId] = New<PlayerPortraitModel>())->Set(*Services().Player->Player(), *Services().Resolver);
    if (!players.empty()) {
        const auto people = _container.Lock()->Resolve<SocialPlayerManager>();
        for (const auto& profile : co_await people->FindProfiles(players, true))
            (portraits[profile->Qzid()] = New<PlayerPortraitModel>())->Set(*profile, *Services().Resolver);
    }
    for (const Ref<ModelBase>& each : *Messages) {
        const auto line = each.Cast<ChatMessageModel>();
        const Ref<PlayerPortraitModel>* const found = portraits.Find(line->Qzid->Value());
        if (!found) continue;
        const PlayerPortraitModel& portrait = **found;
        const std::string& picture = portrait.PortraitImage->ResourceIDModel->Value();
        line->Avatar->Set(picture.empty() ? cPlaceholderPortrait : picture);
        line->BadgeSet->Set(portrait.BadgeSet->Value());
        if (!portrait.BadgeImage->ResourceIDModel->Value().empty() && portrait.BadgeSet->Value())
            line->Badge->Set(portrait.BadgeImage->ResourceIDModel->Value());
        line->Frame->Set(portrait.FrameImage->ResourceIDModel->Value());
    }
}

} // namespace Brackwen::Client
