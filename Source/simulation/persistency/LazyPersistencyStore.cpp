#include "simulation/persistency/LazyPersistencyStore.h"

#include "core/logging/QzLogger.h"
#include "serialization/SerializationUtil.h"
#include "simulation/persistency/ArchiverRegistry.h"
#include "simulation/persistency/DefaultArchiver.h"

#include <algorithm>

namespace Qz::DeferredSim {

using Core::QzLogger;
namespace SerializationUtil = Serialization::SerializationUtil;

// The upper half of a reference id is the number of the object in its document: 0 for the root, and 1 or more for other
// objects. The lower half is ignored.
static constexpr int32_t cRefEntryBitShift = 32;
static size_t GetRefEntry(int64_t refID) { return static_cast<uint64_t>(refID) >> cRefEntryBitShift; }

LazyPersistencyStore::LazyPersistencyStore(Ref<ArchiverRegistry> archiverRegistry)
    : _archiverRegistry(std::move(archiverRegistry)) {}
LazyPersistencyStore::~LazyPersistencyStore() = default;

void LazyPersistencyStore::RegisterUniqueTypeID(const Type& uniqueType, const PersistenceID& id) {
    _uniqueTypeIDs.Add(&uniqueType, id);
}
const PersistenceID* LazyPersistencyStore::TryGetUniqueTypePersistenceID(const Type& uniqueType) const {
    return _uniqueTypeIDs.Find(&uniqueType);
}

LazyPersistencyStore::Roots LazyPersistencyStore::Decode(std::string_view encodedData, bool directLoad) {
    return SerializationUtil::DeserializeFromBase64<Roots>(encodedData, directLoad);
}

LazyPersistencyStore::Roots LazyPersistencyStore::DecodeOldForm(std::string_view encodedData) {
    Roots roots;
    for (const auto& [id, root] :
         SerializationUtil::DeserializeFromBase64<Dictionary<PersistenceID, Ref<LazyRootObject>>>(encodedData, false)) {
        root->UpdateFromOldForm(id);
        roots.push_back(root);
    }
    return roots;
}

void LazyPersistencyStore::SetData(std::string_view encodedData, bool directLoad, bool cleansRefs) {
    bool isOldForm = false;
    Roots decoded;
    try {
        decoded = Decode(encodedData, directLoad);
    } catch (const std::exception&) {
        QzLogger::LogWarning(LogChannel,
                             "LazilyLoadedRootObjects failed to load, attempting to load the old format\n{0}",
                             MessageOf(std::current_exception()));
        decoded = DecodeOldForm(encodedData);
        isOldForm = true;
    }
    Dictionary<PersistenceID, Ref<LazyRootObject>> roots;
    for (const Ref<LazyRootObject>& root : decoded) {
        if (root->DataRemoved()) continue;
        root->Attach(*this, *_archiverRegistry);
        roots.Add(root->ID(), root);
    }

    EjectPersistencyRecord();
    _roots = std::move(roots);
    if (!cleansRefs && !isOldForm) return;
    try {
        LoadAllAndMarkRefsUnused();
    } catch (...) {
        EjectPersistencyRecord(); // a partly loaded state must not be used
        throw;
    }
}

void LazyPersistencyStore::LoadAllAndMarkRefsUnused() {
    for (const Ref<LazyRootObject>& root : AllRoots()) root->GetOrLoadValue(PersistentLoadOp::Writable);
    for (const Ref<LazyRootObject>& root : AllRoots()) root->MarkAllRefsUnused();
}

void LazyPersistencyStore::Flush() {
    FlushRoots();
    if (std::ranges::any_of(AllRoots(), [](const auto& root) { return root->Refs().HasGrown(); })) FreeUnusedRefs();
    for (const Ref<LazyRootObject>& root : AllRoots()) root->FlushReferences();
}

// Frees the numbers of destroyed objects. Objects keep their numbers when they are destroyed, because unopened
// documents may refer to these numbers. Writing all documents shows which numbers are unused. Writing them again
// assigns these numbers to new targets.
void LazyPersistencyStore::FreeUnusedRefs() {
    try {
        LoadAllAndMarkRefsUnused();
    } catch (const std::exception&) {
        return FlushRoots(); // an unreadable document may refer to any object
    }
    FlushRoots();
    for (const Ref<LazyRootObject>& root : AllRoots()) root->FreeUnusedRefs();
    FlushRoots();
}

// Writes until nothing is left to write, because writing a document can make other documents writable and add
// references to their objects.
void LazyPersistencyStore::FlushRoots() {
    for (const Ref<LazyRootObject>& root : AllRoots()) root->BeginFlush();
    for (bool isDone = false; !isDone;) {
        isDone = true;
        for (const Ref<LazyRootObject>& root : AllRoots())
            if (root->FlushRoot()) isDone = false;
    }
}

static void KeepMatching(std::vector<Ref<LazyRootObject>>& roots, PersistenceFlags including,
                         PersistenceFlags excluding) {
    std::erase_if(roots,
                  [&](const Ref<LazyRootObject>& root) { return !MatchesFlags(root->Flags(), including, excluding); });
}

std::string LazyPersistencyStore::RetrievePersistencyData(PersistenceFlags including, PersistenceFlags excluding) {
    Flush();
    Roots roots = AllRoots();
    KeepMatching(roots, including, excluding);
    return SerializationUtil::SerializeToBase64(roots);
}

std::string LazyPersistencyStore::FilterEncodedPersistencyData(std::string_view encodedData, PersistenceFlags including,
                                                               PersistenceFlags excluding) {
    Roots roots = Decode(encodedData, false);
    KeepMatching(roots, including, excluding);
    return SerializationUtil::SerializeToBase64(roots);
}

std::string LazyPersistencyStore::CleanGameState(std::string_view encodedData) const {
    if (_temporaryIDs.IsEmpty()) return std::string(encodedData);
    try {
        Roots roots = Decode(encodedData, false);
        const auto isTemporary = [&](const Ref<LazyRootObject>& root) { return _temporaryIDs.Contains(root->ID()); };
        if (std::erase_if(roots, isTemporary) > 0) return SerializationUtil::SerializeToBase64(roots);
    } catch (const std::exception&) {
        // The error is reported when the state is loaded.
    }
    return std::string(encodedData);
}

void LazyPersistencyStore::EjectPersistencyRecord() {
    const auto ejected = std::exchange(_roots, {});
    for (const auto& [id, root] : ejected) NotifyRemoved(id, PersistenceRemovalType::Ejected);
}

bool LazyPersistencyStore::Drop(const PersistenceID& id) {
    const Ref<LazyRootObject> root = Find(id);
    if (!root) return false;
    _roots.Remove(id);
    NotifyRemoved(root->ID(), PersistenceRemovalType::Dropped); // not `id`: it may be part of the dropped document
    return true;
}

void LazyPersistencyStore::DropAll(PersistenceFlags including, PersistenceFlags excluding) {
    for (const PersistenceID& id : GetKeysOfMatchingFlags(including, excluding)) Drop(id);
}

void LazyPersistencyStore::NotifyRemoved(const PersistenceID& id, PersistenceRemovalType type) {
    if (const RemovedEvent* event = _onRemoved.Find(id)) event->Invoke(id, type);
}

std::vector<PersistenceID> LazyPersistencyStore::GetKeysOfMatchingFlags(PersistenceFlags including,
                                                                        PersistenceFlags excluding) const {
    std::vector<PersistenceID> keys;
    for (const auto& [id, root] : _roots)
        if (MatchesFlags(root->Flags(), including, excluding)) keys.push_back(id);
    return keys;
}

Ref<LazyRootObject> LazyPersistencyStore::Find(const PersistenceID& id) const {
    const Ref<LazyRootObject>* root = _roots.Find(id);
    return root ? *root : nullptr;
}

LazyPersistencyStore::Roots LazyPersistencyStore::AllRoots() const {
    Roots roots;
    for (const auto& [id, root] : _roots) roots.push_back(root);
    return roots;
}

void LazyPersistencyStore::SaveDocument(const Type& type, const PersistenceID& id, Value data, PersistenceFlags flags) {
    if (_roots.Contains(id)) throw ArgumentException("Persisted data already exists with id: " + id.ToString(), "id");
    const Ref<LazyRootObject> root = _archiverRegistry->GetArchiver(type).CreateRoot();
    root->Attach(*this, *_archiverRegistry);
    root->Create(id, flags, std::move(data));
    _roots.Add(id, root);
}

Ref<LazyRootObject> LazyPersistencyStore::Get(const PersistenceID& id) const {
    if (Ref<LazyRootObject> root = Find(id)) return root;
    throw KeyNotFoundException(Format("PersistenceID '{0}' not found", id));
}

void LazyPersistencyStore::Inspect(const PersistenceID& id,
                                   const std::function<void(Serialization::ITypeValue&)>& look) const {
    Get(id)->Inspect(look);
}

Value LazyPersistencyStore::LoadDocument(const PersistenceID& id, PersistentLoadOp loadOp) {
    return Get(id)->GetOrLoadValue(loadOp);
}

bool LazyPersistencyStore::TryLoadDocument(const PersistenceID& id, PersistentLoadOp loadOp, Value& data) {
    const Ref<LazyRootObject> root = Find(id);
    if (!root) return false;
    try {
        data = root->GetOrLoadValue(loadOp);
        return true;
    } catch (const std::exception&) {
        if (!Has(loadOp, PersistentLoadOp::SupressLoadException)) throw;
        return false;
    }
}

std::optional<int64_t> LazyPersistencyStore::CreateRefID(const PersistenceID& id, const WeakRef<Object>& target) {
    const Ref<LazyRootObject> root = Find(id);
    if (target.IsEmpty() || !root) return std::nullopt;
    if (!root->IsLoaded())
        throw InvalidOperationException("Attempt to create reference to a target specifying an unloaded lazy root");
    if (target == root->RootObject()) return 0;
    return (int64_t{root->GetOrCreateRefEntryIndex(target)} + 1) << cRefEntryBitShift;
}

Ref<Object> LazyPersistencyStore::GetRefTarget(const PersistenceID& id, int64_t refID, PersistentLoadOp loadOp) {
    const Ref<LazyRootObject> root = Find(id);
    if (!root) return nullptr;
    root->GetOrLoadValue(loadOp);
    const size_t entry = GetRefEntry(refID);
    return entry == 0 ? root->RootObject() : root->Refs().TargetAt(entry - 1);
}

void LazyPersistencyStore::RecordRef(const PersistenceID& id, int64_t refID) {
    const size_t entry = GetRefEntry(refID);
    if (const Ref<LazyRootObject> root = entry > 0 ? Find(id) : nullptr) root->MarkRefUsed(entry - 1);
}

std::vector<RefUsageInfo> LazyPersistencyStore::GetRefUsageMetrics() {
    std::vector<RefUsageInfo> usage;
    for (const Ref<LazyRootObject>& root : AllRoots()) {
        root->GetOrLoadValue(PersistentLoadOp::ReadOnly);
        usage.push_back({root->ID(), root->Refs().NumInUse(), root->Refs().NumAllocated()});
    }
    return usage;
}

} // namespace Qz::DeferredSim
