#include "game/mail/Message.h"

#include "core/config/Json.h"
#include "game/MetaSimulation.h"
#include "game/loot/Reward.h"
#include "game/telemetry/SourceSinkEvents.h"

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
    const JsonObject source = OptionalData();
    sim.Publish(SetSourceSinkFieldsEvent{.Cat01 = Json::GetValue<std::string>(source, "source_sink_01", "mail"),
                                         .Cat02 = Json::GetValue<std::string>(source, "source_sink_02"),
                                         .Name = Json::GetValue<std::string>(source, "source_sink_name"),
                                         .Instance = Json::GetValue<int32_t>(source, "source_sink_instance", -1)});
    ClaimLoot(sim, _lootAttachments);
    MarkAsClaimed();
}

} // namespace Brackwen::Sim::Mail
