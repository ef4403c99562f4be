#pragma once
// Holds the documents of one player. They are loaded from a single string, the player's state, and saved to a single
// string. The server reuses one store for all players, one after the other. The client creates a new store for each
// session.
//
//     store->SetPersistencyData(state, false);                         // no document is read yet
//     store->Load<MetaSimulation>(MetaSimulation::SimID().PersistenceID())->…
//     std::string next = store->RetrievePersistencyData();             // unopened documents are unchanged
//     store->EjectPersistencyRecord();                                 // clears the store
//
// If a state can't be read, the store is unchanged. But if documents are read while the state is loaded, and one of
// them is damaged, the store is empty afterwards. If a document can't be read later, its stored data is kept, and
// loading can be retried.
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Qz::Serialization {
class ITypeValue;
}

namespace Qz::DeferredSim {

class ArchiverRegistry;
class LazyRootObject;

// The number of objects in a document that other documents refer to.
struct RefUsageInfo {
    PersistenceID RootID;
    int32_t NumInUse = 0;
    int32_t NumAllocated = 0;
    bool operator==(const RefUsageInfo&) const = default;
};

class LazyPersistencyStore final : public Object, public IPersistencyStore {
public:
    static constexpr std::string_view LogChannel = "LazyPersistencyStore";

    explicit LazyPersistencyStore(Ref<ArchiverRegistry> archiverRegistry);
    ~LazyPersistencyStore() override;

    void SetPersistencyData(std::string_view encodedData, bool directLoad) { SetData(encodedData, directLoad, false); }
    // Does the same as SetPersistencyData(), and frees the numbers of objects that no document refers to any more. This
    // requires reading and writing all documents.
    void SetPersistencyDataAndCleanupRefs(std::string_view encodedData, bool directLoad) {
        SetData(encodedData, directLoad, true);
    }
    std::string RetrievePersistencyData(PersistenceFlags including = PersistenceFlags::None,
                                        PersistenceFlags excluding = PersistenceFlags::None);
    void EjectPersistencyRecord();
    // Passes a document's last stored data to `look`, without loading the document. Throws KeyNotFoundException if
    // there is no such document.
    void Inspect(const PersistenceID& id, const std::function<void(Serialization::ITypeValue&)>& look) const;

    // Returns a state with only the documents that match the flags, without reading any document.
    static std::string FilterEncodedPersistencyData(std::string_view encodedData, PersistenceFlags including,
                                                    PersistenceFlags excluding);
    // Returns the state without its temporary documents, or unchanged if it can't be read.
    std::string CleanGameState(std::string_view encodedData) const;

    std::vector<RefUsageInfo> GetRefUsageMetrics();

    void RegisterTemporaryID(const PersistenceID& id) override { _temporaryIDs.Add(id); }
    void RegisterUniqueTypeID(const Type& uniqueType, const PersistenceID& id) override;
    const PersistenceID* TryGetUniqueTypePersistenceID(const Type& uniqueType) const override;
    bool Contains(const PersistenceID& id) const override { return _roots.Contains(id); }
    std::vector<PersistenceID> GetKeysOfMatchingFlags(PersistenceFlags including,
                                                      PersistenceFlags excluding) const override;
    using IPersistencyStore::Drop;
    bool Drop(const PersistenceID& id) override;
    void DropAll(PersistenceFlags including, PersistenceFlags excluding) override;
    RemovedEvent& OnRemoved(const PersistenceID& id) override { return _onRemoved[id]; }

    std::optional<int64_t> CreateRefID(const PersistenceID& id, const WeakRef<Object>& target) override;
    Ref<Object> GetRefTarget(const PersistenceID& id, int64_t refID, PersistentLoadOp loadOp) override;
    void RecordRef(const PersistenceID& id, int64_t refID) override;

protected:
    void SaveDocument(const Type& type, const PersistenceID& id, Value data, PersistenceFlags flags) override;
    Value LoadDocument(const PersistenceID& id, PersistentLoadOp loadOp) override;
    bool TryLoadDocument(const PersistenceID& id, PersistentLoadOp loadOp, Value& data) override;

private:
    using Roots = std::vector<Ref<LazyRootObject>>;

    static Roots Decode(std::string_view encodedData, bool directLoad);
    static Roots DecodeOldForm(std::string_view encodedData);
    void SetData(std::string_view encodedData, bool directLoad, bool cleansRefs);
    void LoadAllAndMarkRefsUnused(); // loads all documents, so that the next flush frees unused numbers
    void Flush();
    void FlushRoots();
    void FreeUnusedRefs();

    Ref<LazyRootObject> Find(const PersistenceID& id) const;
    Ref<LazyRootObject> Get(const PersistenceID& id) const; // throws if there is none
    Roots AllRoots() const;                                 // a copy, because loops may add or remove documents
    void NotifyRemoved(const PersistenceID& id, PersistenceRemovalType type);

    Ref<ArchiverRegistry> _archiverRegistry;
    HashSet<PersistenceID> _temporaryIDs;
    Dictionary<const Type*, PersistenceID> _uniqueTypeIDs;
    Dictionary<PersistenceID, RemovedEvent> _onRemoved;
    Dictionary<PersistenceID, Ref<LazyRootObject>> _roots;
};

} // namespace Qz::DeferredSim
