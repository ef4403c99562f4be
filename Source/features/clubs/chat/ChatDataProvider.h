#pragma once
// A chat as the screens show it: what was said, what the player writes, and the newest lines, one after another, for
// who has the window closed.
//
//     "show_chat", "close_chat"       open and close the window; who has no name yet is asked for one instead
//     InputString                     sends what he submits there
//
// GuildChatDataProvider.h is the chat of his club.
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
    Own<BoolModel> DisableChat; // other things need the room
    Own<StringModel> ChatPreviewMessage, ChatPreviewUserName;

protected:
    virtual void Show();
    virtual void Close();
    virtual void ListMessages(); // of the channel, those that aren't listed yet
    virtual void Submit(const std::string& text);
    void ClearMessages();
    void ForgetPreview() { _preview.clear(); }

    Ref<ChatManager> _chat;
    ActionSubscriber _chatActions;

private:
    bool IsChatEnabled() const;
    void PreviewLastMessage();
    void List(const ChatMessage& message);                        // unless it is there
    Ref<ChatMessageModel> Find(const ChatMessage& message) const; // empty if it isn't listed

    std::unordered_multimap<int64_t, Ref<ChatMessageModel>> _linesByTime; // those that somebody said

    std::deque<ChatMessage> _preview; // those that wait
    TimeSpan _previewShown;           // for how long, while others wait
    TimeSpan _lastUpdate;
};

} // namespace Brackwen::Client
