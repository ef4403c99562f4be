#pragma once
// This store has the documents of one player. It is filled from one string, the player's state, and written back to
// one. The server uses one store for all players, one after the other. The client has a new one for each session.
//
//     store->SetPersistencyData(state, false);                         // nothing is read yet
//     store->Load<MetaSimulation>(MetaSimulation::SimID().PersistenceID())->…
//     std::string next = store->RetrievePersistencyData();             // unopened documents stay as they were
//     store->EjectPersistencyRecord();                                 // forgets the player's documents
//
// A state that can't be read leaves the store as it was. If documents are read while the store is filled, and one of
// them is damaged, the store is empty afterwards. A document that can't be read later on stays as it is stored, and can
// be tried again.
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Qz::Serialization {
class ITypeValue;
}

namespace Qz::DeferredSim {

class ArchiverRegistry;
class LazyRootObject;

// Says how many objects in a document other documents refer to.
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

    void SetPersistencyData(std::string_view encodedData, bool directLoad) { Set(encodedData, directLoad, false); }
    // Does the same as SetPersistencyData, and frees the numbers of objects that no document refers to any more. All
    // documents are read and written for that.
    void SetPersistencyDataAndCleanupRefs(std::string_view encodedData, bool directLoad) {
        Set(encodedData, directLoad, true);
    }
    std::string RetrievePersistencyData(PersistenceFlags including = PersistenceFlags::None,
                                        PersistenceFlags excluding = PersistenceFlags::None);
    void EjectPersistencyRecord();
    // Shows a document as it was last stored, without loading it. KeyNotFoundException if there is none.
    void Inspect(const PersistenceID& id, const std::function<void(Serialization::ITypeValue&)>& look) const;

    // Keeps the matching documents of a state, without reading any of them.
    static std::string FilterEncodedPersistencyData(std::string_view encodedData, PersistenceFlags including,
                                                    PersistenceFlags excluding);
    // Returns the state without its temporary documents, or as it is if it can't be read.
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
    void Set(std::string_view encodedData, bool directLoad, bool cleansRefs);
    void LoadAllAndMarkRefsUnused(); // opens all documents; the next flush frees the numbers that none of them uses
    void Flush();
    void FlushRoots();
    void FreeUnusedRefs();

    Ref<LazyRootObject> Find(const PersistenceID& id) const;
    Ref<LazyRootObject> Get(const PersistenceID& id) const; // throws if there is none
    Roots All() const;                                      // a copy, for loops in which documents may come and go
    void NotifyRemoved(const PersistenceID& id, PersistenceRemovalType type);

    Ref<ArchiverRegistry> _archiverRegistry;
    HashSet<PersistenceID> _temporaryIDs;
    Dictionary<const Type*, PersistenceID> _uniqueTypeIDs;
    Dictionary<PersistenceID, RemovedEvent> _onRemoved;
    Dictionary<PersistenceID, Ref<LazyRootObject>> _roots;
};

} // namespace Qz::DeferredSim
