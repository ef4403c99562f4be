#include "features/clubs/chat/ChatDataProvider.h"

#include "features/account/InitSocialMessageBoxDataProvider.h"
#include "game/HardCodedProtoIDs.h"
#include "game/player/Player.h"
#include "game/settings/ProtoMiscellaneous.h"
#include "runtime/text/Strings.h"
#include "session/chat/ChatManager.h"

namespace Brackwen::Client {

static const TimeSpan cTimeToDisplayPreview = TimeSpan::FromSeconds(3);

QZ_SCREEN_DATA(ChatDataProvider, MetaDataProvider, Messages, InputString, OnScreenKeyboardShowing, Visible, DisableChat,
               ChatPreviewMessage, ChatPreviewUserName)

void ChatDataProvider::Initialize(const Ref<IIntent>&) {
    _chat = _container.Lock()->Resolve<ChatManager>();
    InputString->OnValueSubmit.Add(WeakDelegate(this, &ChatDataProvider::Submit));
    DisableChat->Set(!IsChatEnabled());
    _lastUpdate = Services().Clock->Elapsed();
}

bool ChatDataProvider::IsChatEnabled() const {
    const auto misc = Services().Content<ProtoMiscellaneous>(HardCodedProtoIDs::Misc);
    return misc->IsMet(misc->ShowChatButton, Services().Player);
}

void ChatDataProvider::OnAdd() {
    MetaDataProvider::OnAdd();
    _chat->AddSubscriber(RefTo(this));
    using Self = ChatDataProvider;
    const auto on = [this](std::initializer_list<const char*> actions, void (*handler)(Self&)) {
        for (const char* action : actions) _chatActions.On(Services().Actions, action, this, handler);
    };
    on({"show_chat"}, [](Self& self) { self.Show(); });
    on({"close_chat"}, [](Self& self) { self.Close(); });
    on({"onscreen_input"}, [](Self& self) { self.OnScreenKeyboardShowing->Set(true); });
    on({"onscreen_input_dismissed"}, [](Self& self) { self.OnScreenKeyboardShowing->Set(false); });
    on({"enter_territory_state", "presentation_sequence_complete"}, [](Self& self) {
        if (self.IsChatEnabled()) self.DisableChat->Set(false);
    });
    on({"enter_quest_state", "enter_club_state", "enter_gacha_state", "presentation_sequence_running"},
       [](Self& self) { self.DisableChat->Set(true); });
}

void ChatDataProvider::OnRemove() {
    _chat->RemoveSubscriber(RefTo(this));
    _chatActions.UnsubscribeAll();
    MetaDataProvider::OnRemove();
}

void ChatDataProvider::Show() {
    ClearPreview();
    if (Services().Player->Player()->IsNameSet())
        Visible->Set(true);
    else
        AskForName(Services().Panels());
}

void ChatDataProvider::Close() {
    Visible->Set(false);
    ClearPreview();
    PreviewLastMessage();
}

void ChatDataProvider::PreviewLastMessage() {
    const auto& messages = _chat->Channel().History();
    if (!messages.empty()) _preview.push_back(messages.back());
}

void ChatDataProvider::OnChannelJoin(const ChatChannel&) {
    ClearMessages(); // rebuilds the list, because joining moves the player's earlier messages to the end
    ListMessages();
    PreviewLastMessage();
}

void ChatDataProvider::OnChannelLeave(const ChatChannel&) {
    ClearMessages();
    ClearPreview();
    ChatPreviewMessage->Set("");
    ChatPreviewUserName->Set("");
}

Ref<ChatMessageModel> ChatDataProvider::Find(const ChatMessage& message) const {
    const auto [first, last] = _linesByTime.equal_range(message.Timestamp);
    const auto found = std::find_if(first, last, [&](const auto& line) { return line.second->Shows(message); });
    return found == last ? nullptr : found->second;
}

void ChatDataProvider::AddMessage(const ChatMessage& message) {
    if (Find(message)) return;
    const auto line = New<ChatMessageModel>(Services(), message);
    _linesByTime.emplace(message.Timestamp, line);
    Messages->Add(line);
}

void ChatDataProvider::ClearMessages() {
    _linesByTime.clear();
    Messages->Clear();
}

void ChatDataProvider::ListMessages() {
    for (const ChatMessage& message : _chat->Channel().History()) AddMessage(message);
}

void ChatDataProvider::OnNewMessages(const ChatChannel&, const std::vector<ChatMessage>& messages) {
    for (const ChatMessage& message : messages) AddMessage(message);
    _preview.insert(_preview.end(), messages.begin(), messages.end());
    while (_preview.size() > ChatChannel::MaxChatHistory) _preview.pop_front(); // drops the oldest messages
}

void ChatDataProvider::OnMessageSent(const ChatChannel&, const ChatMessage& message) {
    if (const auto sent = Find(message)) sent->MessageSent->Set(true);
}

void ChatDataProvider::OnMessageRefused(const ChatChannel&, const ChatMessage& message) {
    if (const auto refused = Find(message)) refused->MessageRefused->Set(true);
}

// Sends the text unless it is blank. Clears the model afterwards, so that the same text can be submitted again, but not
// the input field, which has cleared itself and may already contain the next letters.
void ChatDataProvider::Submit(const std::string& text) {
    if (!IsBlank(text)) _chat->SendChatMessage(ChatChannelType::Primary, text);
    InputString->Value->Set("");
}

void ChatDataProvider::Update() {
    const TimeSpan now = Services().Clock->Elapsed(), passed = now - std::exchange(_lastUpdate, now);
    if (_preview.empty()) return;
    if (_previewTime <= cTimeToDisplayPreview) {
        _previewTime += passed;
        return;
    }
    ChatPreviewMessage->Set(_preview.front().DisplayText());
    ChatPreviewUserName->Set(_preview.front().Username);
    _preview.pop_front();
    _previewTime = {};
}

} // namespace Brackwen::Client
