#pragma once
// A message in one of the player's boxes. Each is a document of its own in the player's store, which
// MessageRepositories.h manages.
//
//     if (!message->AttachmentsClaimed()) Show(message->LootAttachments());
#include "game/loot/GeneratedLoot.h"
#include "game/mail/MessageContent.h"
#include "runtime/time/DateTime.h"

namespace Brackwen::Sim::Mail {

// A later message may reuse the slot of a deleted one, but has another id.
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

    Message() = default; // for loading
    // The optional data says where its loot comes from: "source_sink_01" and the like, for the telemetry.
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
    void ClaimAttachments(MetaSimulation& sim); // does nothing if they were claimed before

private:
    MessageID _id;
    MessageBoxID _owningBoxID;
    Ref<MessageContent> _content;
    DateTime _sendTime, _expiration;
    bool _hasBeenRead = false, _attachemntsClaimed = false; // misspelled, because it is stored under this name
    std::vector<GeneratedLoot> _lootAttachments;
    std::string _optionalData; // as JSON
};

} // namespace Brackwen::Sim::Mail
