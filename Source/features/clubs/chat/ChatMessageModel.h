#pragma once
// A line of a chat: a message, news of the club, or a member's request for a sticker.
//
//     Messages->Add(New<ChatMessageModel>(services, message));
//     Messages->Add(New<ChatMessageModel>(services, stickerRequest));
//
// A button with the key ".Qzid" and the action "inspect_player" shows the sender's profile.
#include "features/clubs/stickers/GuildCollectableRequestModel.h"
#include "features/people/People.h"
#include "screens/binding/models/ActionHandlingModels.h"
#include "screens/binding/models/TimeModels.h"
#include "screens/ui/scroll/ScrollerController.h"
#include "session/chat/ChatChannel.h"

namespace Brackwen::Client {

class ChatMessageModel final : public NamedModelCollection, public IChatMessage, public ICellViewTemplateNameProvider {
public:
    ChatMessageModel(const MetaServices& services, const ChatMessage& message);
    ChatMessageModel(const MetaServices& services, const Ref<GuildCollectableRequestModel>& request);
    static void Describe(DescriptionOf<ChatMessageModel>& type);

    bool Is(const ChatMessage& message) const; // whether this line shows it, even after it came back from the server
    DateTime TimeStamp() const { return TimeSinceMessage->TimeStamp(); }
    std::string GetMessageText() const override { return Message->Value(); }
    std::string GetTemplateName() const override; // empty for messages from other players

    Own<IntModel> EventType; // a ChatEvent; -1 for a sticker
    Own<StringModel> Message, Sender;
    Own<SpriteModel> Avatar, Badge, Frame;
    Own<BoolModel> BadgeSet, IsSelf;
    Own<BoolModel> MessageSent; // the server has it
    Own<BoolModel> MessageRefused;
    Ref<DateTimeModel> TimeSinceMessage;
    Own<IdActionHandlingModel> Qzid;
    Own<BoolModel> IsCollectableRequest;
    Ref<GuildCollectableRequestModel> CollectableRequest; // null for other messages

private:
    ChatMessageModel(const MetaServices& services, int64_t sender, DateTime time);
};

} // namespace Brackwen::Client
