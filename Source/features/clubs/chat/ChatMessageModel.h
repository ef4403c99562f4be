#pragma once
// A line in a chat: a player's message, club news, or a member's sticker request.
//
//     Messages->Add(New<ChatMessageModel>(services, message));
//     Messages->Add(New<ChatMessageModel>(services, stickerRequest));
//
// A button with the data key ".Qzid" and the action "inspect_player" shows the sender's profile.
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

    bool Shows(const ChatMessage& message) const; // whether the line shows the message or the server's copy of it
    DateTime TimeStamp() const { return TimeSinceMessage->TimeStamp(); }
    std::string GetMessageText() const override { return Message->Value(); }
    std::string GetTemplateName() const override; // empty for other players' messages

    Own<IntModel> EventType; // a ChatEvent, or -1 for a sticker request
    Own<StringModel> Message, Sender;
    Own<SpriteModel> Avatar, Badge, Frame;
    Own<BoolModel> BadgeSet, IsSelf;
    Own<BoolModel> MessageSent; // the server has received the message
    Own<BoolModel> MessageRefused;
    Ref<DateTimeModel> TimeSinceMessage;
    Own<IdActionHandlingModel> Qzid;
    Own<BoolModel> IsCollectableRequest;
    Ref<GuildCollectableRequestModel> CollectableRequest; // null unless the line is a sticker request

private:
    ChatMessageModel(const MetaServices& services, int64_t sender, DateTime time);
};

} // namespace Brackwen::Client
