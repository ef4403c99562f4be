#pragma once
// The player's message boxes, and the messages in them, as documents in the player's store. Both repositories only
// access the store, so they may be created for each use.
//
//     WyMessageBoxRepository boxes(store);
//     const MessageBox* mail = boxes.TryGetByUniqueName(MessageBoxes::Mail);
//     for (const Ref<Message>& message : WyMessageRepository(store).GetAllMessages(mail->ID)) …
//
// A box is local, or mirrors one that the server keeps for the player.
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
    std::string UniqueName; // in the player's store
    std::string GlobalName; // identifies it on the server; a local box has its unique name here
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
    const MessageBox* TryGetByUniqueName(std::string_view uniqueName) const; // null if there is none

    // Throws DuplicateMessageBoxNameException if another box has one of the names.
    const MessageBox& Create(const std::string& uniqueName) { return Add(uniqueName, uniqueName, false); }
    const MessageBox& CreateExternal(const std::string& uniqueName, const std::string& globalName) {
        return Add(uniqueName, globalName, true);
    }
    void ChangeGlobalName(MessageBoxID id, const std::string& globalName);
    bool Delete(MessageBoxID id); // false if there is none

private:
    const MessageBox& Add(const std::string& uniqueName, const std::string& globalName, bool isExternal);
    void Save();

    IPersistencyStore& _store;
    std::vector<MessageBox> _boxes;
};

class WyMessageRepository {
public:
    // Which slots are taken, and by messages of which boxes. A slot that is reused gets a new id; ids repeat after 128
    // uses.
    class MsgSetInfo final : public Object {
    public:
        static const DeferredSim::PersistenceID& PID();
        static void Describe(DescriptionOf<MsgSetInfo>& type);

        MessageID AllocateID(MessageBoxID box);
        void FreeID(MessageID id);
        bool IsValid(MessageID id) const; // logs what is wrong with it
        std::vector<MessageID> MessagesOf(MessageBoxID box) const;

    private:
        void EnsureCapacity();

        std::vector<int32_t> _allocatedIDs; // the id in each slot; in free ones, what the next id is based on
        int32_t _allocatedCount = 0;
        int32_t _freeListIdx = 0; // it is stored, and no longer used
        std::vector<MessageBoxID> _associatedMsgBoxEntries;
    };

    explicit WyMessageRepository(IPersistencyStore& store) : _store(store) {}

    Ref<Message> AddMessage(MessageBoxID box, Ref<MessageContent> content, DateTime sendTime, DateTime expiration,
                            const JsonObject& optionalData = {});
    std::vector<Ref<Message>> GetAllMessages(MessageBoxID box) const; // read-only
    Ref<Message> TryGetMessage(MessageID id) const;                   // can be changed; null if there is none
    bool Delete(MessageID id);                                        // false if there is none

private:
    IPersistencyStore& _store;
};

// References in stored messages are resolved with this content.
void RegisterMessageArchivers(ArchiverRegistry& archivers, const Ref<IProtoResolver>& content);

} // namespace Brackwen::Sim::Mail
