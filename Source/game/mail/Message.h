#pragma once
// A message in one of the player's boxes. Each message is stored as a separate document (MessageRepositories.h).
//
//     if (!message->AttachmentsClaimed()) Show(message->LootAttachments());
#include "game/loot/GeneratedLoot.h"
#include "game/mail/MessageContent.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Mail {

// New messages reuse the slots of deleted messages, usually with a different id (MessageRepositories.h).
struct MessageID {
    int32_t UniqueID = 0;

    bool operator==(const MessageID&) const = default;
    int32_t GetHashCode() const noexcept { return UniqueID; }
    static void Describe(DescriptionOf<MessageID>& type);
};
struct MessageBoxID {
    int32_t UniqueID = 0;

    bool operator==(const MessageBoxID&) const = default;
    int32_t GetHashCode() const noexcept { return UniqueID; }
    static void Describe(DescriptionOf<MessageBoxID>& type);
};

class Message final : public Object {
public:
    static constexpr TimeSpan cDefaultTimeTilExpiration = TimeSpan::FromDays(5);

    struct Head {
        MessageID ID;
        MessageBoxID OwningBoxID;
        DateTime SendTime, Expiration;
    };

    Message() = default; // for deserialization
    // `optionalData` identifies the source of the message's loot for telemetry, with keys such as "source_sink_01".
    Message(const Head& head, Ref<MessageContent> content, const JsonObject& optionalData);
    static void Describe(DescriptionOf<Message>& type);

    MessageID ID() const noexcept { return _id; }
    MessageBoxID OwningBoxID() const noexcept { return _owningBoxID; }
    const Ref<MessageContent>& Content() const noexcept { return _content; }
    DateTime SendTime() const noexcept { return _sendTime; }
    DateTime Expiration() const noexcept { return _expiration; }
    bool HasBeenRead() const noexcept { return _hasBeenRead; }
    bool AttachmentsClaimed() const noexcept { return _attachemntsClaimed; }
    const std::vector<GeneratedLoot>& LootAttachments() const noexcept { return _lootAttachments; }
    JsonObject OptionalData() const;

    void AttachLoot(std::vector<GeneratedLoot> loot);
    void MarkAsRead() { _hasBeenRead = true; }
    void MarkAsClaimed() { _hasBeenRead = _attachemntsClaimed = true; }
    void ClaimAttachments(MetaSimulation& sim); // does nothing if they were already claimed

private:
    MessageID _id;
    MessageBoxID _owningBoxID;
    Ref<MessageContent> _content;
    DateTime _sendTime, _expiration;
    bool _hasBeenRead = false, _attachemntsClaimed = false; // misspelled, because stored data uses this name
    std::vector<GeneratedLoot> _lootAttachments;
    std::string _optionalData; // JSON object, or empty
};

} // namespace Brackwen::Sim::Mail
