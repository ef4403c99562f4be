#include "game/mail/MessageRepositories.h"

#include "content/IProtoResolver.h"
#include "core/logging/QzLogger.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"

#include <algorithm>

namespace Brackwen::Sim::Mail {

using Boxes = std::vector<MessageBox>;

QZ_SERIALIZED_RECORD(MessageBox, ID, UniqueName, GlobalName, IsExternal)

const DeferredSim::PersistenceID& WyMessageBoxRepository::PID() {
    static const DeferredSim::PersistenceID sPID("message_boxes");
    return sPID;
}

WyMessageBoxRepository::WyMessageBoxRepository(IPersistencyStore& store) : _store(store) {
    _store.TryLoad<Boxes>(PID(), PersistentLoadOp::ReadOnly, _boxes);
}

void WyMessageBoxRepository::Save() {
    _store.Drop(PID());
    _store.Save<Boxes>(PID(), _boxes);
}

const MessageBox* WyMessageBoxRepository::TryGetByUniqueName(std::string_view uniqueName) const {
    const auto found = std::ranges::find(_boxes, uniqueName, &MessageBox::UniqueName);
    return found == _boxes.end() ? nullptr : &*found;
}

const MessageBox& WyMessageBoxRepository::Add(const std::string& uniqueName, const std::string& globalName,
                                              bool isExternal) {
    if (TryGetByUniqueName(uniqueName))
        throw DuplicateMessageBoxNameException(uniqueName, "Message box unique name is already in use");
    if (std::ranges::count(_boxes, globalName, &MessageBox::GlobalName))
        throw DuplicateMessageBoxNameException(globalName, "Message box global name is already in use");
    int32_t lastID = 0;
    for (const MessageBox& box : _boxes) lastID = std::max(lastID, box.ID.UniqueID);
    _boxes.push_back({{lastID + 1}, uniqueName, globalName, isExternal});
    Save();
    return _boxes.back();
}

void WyMessageBoxRepository::ChangeGlobalName(MessageBoxID id, const std::string& globalName) {
    std::ranges::find(_boxes, id, &MessageBox::ID)->GlobalName = globalName;
    Save();
}

bool WyMessageBoxRepository::Delete(MessageBoxID id) {
    if (!std::erase_if(_boxes, [&](const MessageBox& box) { return box.ID == id; })) return false;
    Save();
    return true;
}

namespace {

// A message id consists of the slot number (starting at 1), a bit that is set while the slot is allocated, and a
// version that is incremented each time the slot is reused.
constexpr uint32_t cIndexMask = 0x00FFFFFF;
constexpr uint32_t cAllocatedBit = 0x01000000;
constexpr uint32_t cVersionMask = 0xFE000000;
constexpr int32_t cVersionShift = 25;
constexpr std::string_view cLogChannel = "WyMessageRepository";

uint32_t Bits(int32_t id) { return static_cast<uint32_t>(id); }
bool IsAllocated(int32_t id) { return (Bits(id) & cAllocatedBit) != 0; }
int32_t IndexOf(MessageID id) { return static_cast<int32_t>(Bits(id.UniqueID) & cIndexMask) - 1; }

DeferredSim::PersistenceID PIDOf(MessageID id) { return WyMessageRepository::MsgSetInfo::PID().MakeChild(IndexOf(id)); }

class MessageArchiver final : public DefaultArchiver<Message> {
public:
    explicit MessageArchiver(Ref<IProtoResolver> content) : _content(std::move(content)) {}

protected:
    Ref<Serialization::TypeHandler::Cache> CreateNewCache() const override {
        auto cache = DefaultArchiver::CreateNewCache();
        TryRegisterLoad(*cache, _content);
        return cache;
    }

private:
    Ref<IProtoResolver> _content;
};

} // namespace

const DeferredSim::PersistenceID& WyMessageRepository::MsgSetInfo::PID() {
    static const DeferredSim::PersistenceID sPID("message_set_info");
    return sPID;
}

void WyMessageRepository::MsgSetInfo::Describe(DescriptionOf<MsgSetInfo>& type) {
    using Self = MsgSetInfo;
    type.Mark(Serialization::SerializedType());
    type.Constructor<>();
    QZ_EACH(QZ_SERIALIZED_FIELD, _allocatedIDs, _allocatedCount, _freeListIdx, _associatedMsgBoxEntries)
}

// Doubles the number of slots if all are allocated. Ignores `_allocatedCount` and resizes both lists, because corrupted
// data may contain a wrong count or lists of different lengths.
void WyMessageRepository::MsgSetInfo::EnsureCapacity() {
    if (std::ranges::all_of(_allocatedIDs, &IsAllocated))
        _allocatedIDs.resize(std::max<size_t>(2, _allocatedIDs.size() * 2));
    _associatedMsgBoxEntries.resize(_allocatedIDs.size());
}

MessageID WyMessageRepository::MsgSetInfo::AllocateID(MessageBoxID box) {
    EnsureCapacity();
    const auto free = std::ranges::find_if_not(_allocatedIDs, &IsAllocated);
    const auto index = free - _allocatedIDs.begin();
    const uint32_t version = *free == 0 ? 0 : (Bits(*free) + (1u << cVersionShift)) & cVersionMask;
    *free = static_cast<int32_t>(version | cAllocatedBit | static_cast<uint32_t>(index + 1));
    _associatedMsgBoxEntries[static_cast<size_t>(index)] = box;
    ++_allocatedCount;
    return {*free};
}

void WyMessageRepository::MsgSetInfo::FreeID(MessageID id) {
    _allocatedIDs[static_cast<size_t>(IndexOf(id))] = static_cast<int32_t>(Bits(id.UniqueID) & ~cAllocatedBit);
    --_allocatedCount;
}

bool WyMessageRepository::MsgSetInfo::IsValid(MessageID id) const {
    const int32_t index = IndexOf(id);
    if (index < 0 || index >= std::ssize(_allocatedIDs)) {
        QzLogger::LogError(cLogChannel,
                           "Message ID {0} converted to an out-of-range zero-based index ({1}), allocated count is {2}",
                           id.UniqueID, index, _allocatedIDs.size());
        return false;
    }
    const int32_t idInSlot = _allocatedIDs[static_cast<size_t>(index)];
    if (!IsAllocated(idInSlot)) {
        QzLogger::LogError(cLogChannel, "Message ID {0} is not allocated.", id.UniqueID);
        return false;
    }
    if (id.UniqueID >> cVersionShift == idInSlot >> cVersionShift) return true;
    QzLogger::LogError(cLogChannel, "Message ID {0} had mismatched ID Version ({1}) and Allocated Version ({2}).",
                       id.UniqueID, id.UniqueID >> cVersionShift, idInSlot >> cVersionShift);
    return false;
}

std::vector<MessageID> WyMessageRepository::MsgSetInfo::MessagesOf(MessageBoxID box) const {
    std::vector<MessageID> messages;
    const size_t count = std::min(_allocatedIDs.size(), _associatedMsgBoxEntries.size());
    for (size_t i = 0; i < count; ++i)
        if (IsAllocated(_allocatedIDs[i]) && _associatedMsgBoxEntries[i] == box) messages.push_back({_allocatedIDs[i]});
    return messages;
}

Ref<Message> WyMessageRepository::AddMessage(MessageBoxID box, Ref<MessageContent> content, DateTime sendTime,
                                             DateTime expiration, const JsonObject& optionalData) {
    Ref<MsgSetInfo> slots;
    if (!_store.TryLoad<MsgSetInfo>(MsgSetInfo::PID(), slots)) {
        slots = New<MsgSetInfo>();
        _store.Save<MsgSetInfo>(MsgSetInfo::PID(), slots);
    }
    const MessageID id = slots->AllocateID(box);
    auto message = New<Message>(Message::Head{id, box, sendTime, expiration}, std::move(content), optionalData);
    _store.Save<Message>(PIDOf(id), message);
    return message;
}

std::vector<Ref<Message>> WyMessageRepository::GetAllMessages(MessageBoxID box) const {
    Ref<MsgSetInfo> slots;
    if (!_store.TryLoad<MsgSetInfo>(MsgSetInfo::PID(), PersistentLoadOp::ReadOnly, slots)) return {};
    std::vector<Ref<Message>> messages;
    for (MessageID id : slots->MessagesOf(box))
        messages.push_back(_store.Load<Message>(PIDOf(id), PersistentLoadOp::ReadOnly));
    return messages;
}

Ref<Message> WyMessageRepository::TryGetMessage(MessageID id) const {
    Ref<MsgSetInfo> slots;
    Ref<Message> message;
    if (_store.TryLoad<MsgSetInfo>(MsgSetInfo::PID(), PersistentLoadOp::ReadOnly, slots) && slots->IsValid(id))
        _store.TryLoad<Message>(PIDOf(id), message);
    return message;
}

bool WyMessageRepository::Delete(MessageID id) {
    Ref<MsgSetInfo> slots;
    if (!_store.TryLoad<MsgSetInfo>(MsgSetInfo::PID(), slots) || !slots->IsValid(id)) return false;
    _store.Drop(PIDOf(id));
    slots->FreeID(id);
    return true;
}

void RegisterMessageArchivers(ArchiverRegistry& archivers, const Ref<IProtoResolver>& content) {
    archivers.Register<Boxes>(New<DefaultArchiver<Boxes>>());
    archivers.Register<WyMessageRepository::MsgSetInfo>(New<DefaultArchiver<WyMessageRepository::MsgSetInfo>>());
    archivers.Register<Message>(New<MessageArchiver>(content));
}

} // namespace Brackwen::Sim::Mail
