#include "features/clubs/chat/ChatMessageModel.h"

#include "game/player/Player.h"
#include "screens/assets/AssetManager.h"

namespace Brackwen::Client {

QZ_SCREEN_DATA(ChatMessageModel, NamedModelCollection, EventType, Message, Sender, Avatar, Badge, Frame, BadgeSet,
               IsSelf, MessageSent, MessageRefused, TimeSinceMessage, Qzid, IsCollectableRequest)

ChatMessageModel::ChatMessageModel(const MetaServices& services, int64_t sender, DateTime time)
    : IsSelf(sender == services.Player->Player()->QzID()),
      TimeSinceMessage(New<DateTimeModel>(time, services.Resolver, services.Time, true)),
      Qzid(sender, services.Actions) {
    TimeSinceMessage->SetRefreshInterval(TimeSpan::FromMinutes(1));
}

ChatMessageModel::ChatMessageModel(const MetaServices& services, const ChatMessage& message)
    : ChatMessageModel(services, message.QzID, DateTime(message.Timestamp)) {
    EventType->Set(static_cast<int32_t>(message.Event));
    Message->Set(message.DisplayText());
    Sender->Set(message.Username);
    // The name "-" stands for no picture. Web addresses are ignored, because a sender could use them to make every
    // reader's phone contact any server.
    const auto picture = [](const std::string& name) {
        return name == "-" || AssetManager::IsWebAddress(name) ? "" : name;
    };
    Avatar->Set(picture(message.Avatar));
    Badge->Set(picture(message.Badge));
    Frame->Set(picture(message.Frame));
    BadgeSet->Set(message.BadgeSet);
    MessageSent->Set(message.Received);
    MessageRefused->Set(message.Refused);
}

ChatMessageModel::ChatMessageModel(const MetaServices& services, const Ref<GuildCollectableRequestModel>& request)
    : ChatMessageModel(services, request->Request.MemberId, request->Request.Timestamp) {
    EventType->Set(-1);
    MessageSent->Set(IsSelf->Value());
    IsCollectableRequest->Set(true);
    CollectableRequest = request->Copy();
    AddModel("CollectableRequest", CollectableRequest);
}

bool ChatMessageModel::Shows(const ChatMessage& message) const {
    return !CollectableRequest && Sender->Value() == message.Username && TimeStamp().Ticks() == message.Timestamp &&
           Message->Value() == message.DisplayText();
}

std::string ChatMessageModel::GetTemplateName() const {
    if (CollectableRequest) return "Sticker";
    return Qzid->Value() == 0 ? "News" : IsSelf->Value() ? "Own" : "";
}

} // namespace Brackwen::Client
