#include "game/mail/Message.h"

#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"

namespace Brackwen::Sim::Mail {

QZ_SERIALIZED_RECORD(MessageID, UniqueID)
QZ_SERIALIZED_RECORD(MessageBoxID, UniqueID)

void Message::Describe(DescriptionOf<Message>& type) {
    using Self = Message;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _id, _owningBoxID, _content, _sendTime, _expiration, _hasBeenRead, _attachemntsClaimed,
            _lootAttachments, _optionalData)
    QZ_EACH(QZ_PROPERTY, ID, Content, SendTime, Expiration, HasBeenRead, AttachmentsClaimed, LootAttachments,
            OptionalData, OwningBoxID)
}

Message::Message(const Head& head, Ref<MessageContent> content, const JsonObject& optionalData)
    : _id(head.ID), _owningBoxID(head.OwningBoxID), _content(std::move(content)), _sendTime(head.SendTime),
      _expiration(head.Expiration), _optionalData(optionalData.IsEmpty() ? "" : JsonValue(optionalData).ToJson()) {}

JsonObject Message::OptionalData() const {
    return _optionalData.empty() ? JsonObject() : JsonValue::Parse(_optionalData).As<JsonObject>();
}

void Message::AttachLoot(std::vector<GeneratedLoot> loot) {
    if (_lootAttachments.empty()) _attachemntsClaimed = false;
    std::ranges::move(loot, std::back_inserter(_lootAttachments));
}

void Message::ClaimAttachments(MetaSimulation& sim) {
    if (_lootAttachments.empty() || _attachemntsClaimed) return;
    ClaimLoot(sim, _lootAttachments);
    MarkAsClaimed();
}

} // namespace Brackwen::Sim::Mail
