#pragma once
// A chat as the screens show it: the messages, the player's input, and a preview of the newest messages, one after
// another, while the window is closed.
//
//     "show_chat", "close_chat"       open and close the window; players without a name are asked for one instead
//     InputString                     sends what the player submits there
//
// GuildChatDataProvider.h is the chat of the player's club.
#include "features/MetaDataProvider.h"
#include "features/clubs/chat/ChatMessageModel.h"
#include "screens/binding/models/InputModels.h"
#include "screens/ui/actions/ActionSubscriber.h"

#include <deque>
#include <unordered_map>

namespace Brackwen::Client {

class ChatManager;

class ChatDataProvider : public MetaDataProvider, public IChatSubscriber, public IPerFrameDataModelUpdate {
public:
    static void Describe(DescriptionOf<ChatDataProvider>& type);
    void Initialize(const Ref<IIntent>& intent) override;
    void OnAdd() override;
    void OnRemove() override;
    void Update() override;

    void OnChannelLeave(const ChatChannel& channel) override;
    void OnChannelJoin(const ChatChannel& channel) override;
    void OnNewMessages(const ChatChannel& channel, const std::vector<ChatMessage>& messages) override;
    void OnMessageSent(const ChatChannel& channel, const ChatMessage& message) override;
    void OnMessageRefused(const ChatChannel& channel, const ChatMessage& message) override;

    Own<ArrayModel> Messages; // ChatMessageModels, the oldest first
    Own<InputModel> InputString{"", true};
    Own<BoolModel> OnScreenKeyboardShowing, Visible;
    Own<BoolModel> DisableChat; // while other screens need the space
    Own<StringModel> ChatPreviewMessage, ChatPreviewUserName;

protected:
    virtual void Show();
    virtual void Close();
    virtual void ListMessages(); // lists the channel's messages that aren't listed yet
    virtual void Submit(const std::string& text);
    void ClearMessages();
    void ForgetPreview() { _preview.clear(); }

    Ref<ChatManager> _chat;
    ActionSubscriber _chatActions;

private:
    bool IsChatEnabled() const;
    void PreviewLastMessage();
    void List(const ChatMessage& message);                        // unless it is listed already
    Ref<ChatMessageModel> Find(const ChatMessage& message) const; // null if it isn't listed

    std::unordered_multimap<int64_t, Ref<ChatMessageModel>> _linesByTime; // without the requests for stickers

    std::deque<ChatMessage> _preview; // messages that wait to be shown
    TimeSpan _previewShown;           // how long the current one has been shown, while others wait
    TimeSpan _lastUpdate;
};

} // namespace Brackwen::Client
