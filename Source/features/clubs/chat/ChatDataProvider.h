#pragma once
// The data of a chat window: the messages, the player's input, and a preview that shows new messages one after another
// while the window is closed.
//
//     "show_chat", "close_chat"       open and close the window; players without a name must choose one first
//     InputString                     the input field; submitted text is sent to the chat
//
// The chat of the player's club is in GuildChatDataProvider.h.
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

    Own<ArrayModel> Messages; // ChatMessageModels, oldest first
    Own<InputModel> InputString{"", true};
    Own<BoolModel> OnScreenKeyboardShowing, Visible;
    Own<BoolModel> DisableChat; // true while the chat is locked or another page hides it
    Own<StringModel> ChatPreviewMessage, ChatPreviewUserName;

protected:
    virtual void Show();
    virtual void Close();
    virtual void ListMessages(); // adds the channel's messages that aren't listed yet
    virtual void Submit(const std::string& text);
    void ClearMessages();
    void ClearPreview() { _preview.clear(); }

    Ref<ChatManager> _chat;
    ActionSubscriber _chatActions;

private:
    bool IsChatEnabled() const;
    void PreviewLastMessage();
    void AddMessage(const ChatMessage& message);                  // does nothing if the message is already listed
    Ref<ChatMessageModel> Find(const ChatMessage& message) const; // returns null if the message isn't listed

    std::unordered_multimap<int64_t, Ref<ChatMessageModel>> _linesByTime; // by timestamp; excludes sticker requests

    std::deque<ChatMessage> _preview; // messages queued for the preview
    TimeSpan _previewTime;            // how long the current message has been shown while others were queued
    TimeSpan _lastUpdate;
};

} // namespace Brackwen::Client
