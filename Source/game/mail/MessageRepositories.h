#pragma once
// Repositories for the message boxes and messages in the player's store. Both are thin wrappers around the store, so
// they can be created for each use.
//
//     WyMessageBoxRepository boxes(store);
//     const MessageBox* mail = boxes.TryGetByUniqueName(MessageBoxes::Mail);
//     for (const Ref<Message>& message : WyMessageRepository(store).GetAllMessages(mail->ID)) …
//
// A box is either local, or mirrors a box on the server.
#include "game/mail/Message.h"

namespace Qz::DeferredSim {
class ArchiverRegistry;
}

namespace Brackwen::Sim::Mail {

namespace MessageBoxes {
inline constexpr const char* Mail = "mail";
inline constexpr const char* ZidorGameResults = "zidor_game_results";
} // namespace MessageBoxes

struct MessageBox {
    MessageBoxID ID;
    std::string UniqueName; // name in the player's store
    std::string GlobalName; // name on the server; same as UniqueName for local boxes
    bool IsExternal = false;

    static void Describe(DescriptionOf<MessageBox>& type);
};

class DuplicateMessageBoxNameException : public Exception {
public:
    DuplicateMessageBoxNameException(std::string conflictingName, std::string message)
        : Exception(std::move(message)), ConflictingName(std::move(conflictingName)) {}

    const std::string ConflictingName;
};

class WyMessageBoxRepository {
public:
    static const DeferredSim::PersistenceID& PID();

    explicit WyMessageBoxRepository(IPersistencyStore& store);

    const std::vector<MessageBox>& AllBoxes() const noexcept { return _boxes; }
    const MessageBox* TryGetByUniqueName(std::string_view uniqueName) const; // null if there is no such box

    // Both functions throw DuplicateMessageBoxNameException if one of the names is already in use.
    const MessageBox& Create(const std::string& uniqueName) { return Add(uniqueName, uniqueName, false); }
    const MessageBox& CreateExternal(const std::string& uniqueName, const std::string& globalName) {
        return Add(uniqueName, globalName, true);
    }
    void ChangeGlobalName(MessageBoxID id, const std::string& globalName);
    bool Delete(MessageBoxID id); // returns false if there is no such box

private:
    const MessageBox& Add(const std::string& uniqueName, const std::string& globalName, bool isExternal);
    void Save();

    IPersistencyStore& _store;
    std::vector<MessageBox> _boxes;
};

class WyMessageRepository {
public:
    // Tracks which slots are allocated, and which box each message belongs to. A slot gets a new id each time it is
    // reused, and its ids repeat after 128 uses.
    class MsgSetInfo final : public Object {
    public:
        static const DeferredSim::PersistenceID& PID();
        static void Describe(DescriptionOf<MsgSetInfo>& type);

        MessageID AllocateID(MessageBoxID box);
        void FreeID(MessageID id);
        bool IsValid(MessageID id) const; // logs the reason if the id is invalid
        std::vector<MessageID> MessagesOf(MessageBoxID box) const;

    private:
        void EnsureCapacity();

        std::vector<int32_t> _allocatedIDs; // the id in each slot; a free slot keeps the version of its last id
        int32_t _allocatedCount = 0;
        int32_t _freeListIdx = 0; // unused, but part of the stored format
        std::vector<MessageBoxID> _associatedMsgBoxEntries;
    };

    explicit WyMessageRepository(IPersistencyStore& store) : _store(store) {}

    Ref<Message> AddMessage(MessageBoxID box, Ref<MessageContent> content, DateTime sendTime, DateTime expiration,
                            const JsonObject& optionalData = {});
    std::vector<Ref<Message>> GetAllMessages(MessageBoxID box) const; // read-only messages
    Ref<Message> TryGetMessage(MessageID id) const;                   // writable; null if there is no such message
    bool Delete(MessageID id);                                        // returns false if there is no such message

private:
    IPersistencyStore& _store;
};

// `content` is used to resolve references in stored messages.
void RegisterMessageArchivers(ArchiverRegistry& archivers, const Ref<IProtoResolver>& content);

} // namespace Brackwen::Sim::Mail
