#pragma once
// The store of one player's documents, filled from one text and written back to one. The server has one for all
// players, one after the other; the client has one a session.
//
//     store->SetPersistencyData(state, false);                         // nothing is read yet
//     store->Load<MetaSimulation>(MetaSimulation::SimID().PersistenceID())->…
//     std::string next = store->RetrievePersistencyData();             // what nobody opened goes on as it was
//     store->EjectPersistencyRecord();                                 // everybody forgets the player
//
// A state that can't be read leaves the store as it was; one whose documents turn out to be damaged on the way in
// leaves it empty. A document that can't be read stays as it is stored, and can be tried again.
#include "runtime/collections/Dictionary.h"
#include "runtime/collections/HashSet.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Qz::DeferredSim {

class ArchiverRegistry;
class LazyRootObject;

// How many objects in a document others refer to.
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
    // Reads and later writes all documents: the numbers of objects that nobody refers to are free again then.
    void SetPersistencyDataAndCleanupRefs(std::string_view encodedData, bool directLoad) {
        Set(encodedData, directLoad, true);
    }
    std::string RetrievePersistencyData(PersistenceFlags including = PersistenceFlags::None,
                                        PersistenceFlags excluding = PersistenceFlags::None);
    void EjectPersistencyRecord();

    // Without reading any document.
    static std::string FilterEncodedPersistencyData(std::string_view encodedData, PersistenceFlags including,
                                                    PersistenceFlags excluding);
    // Without the temporary documents. The same text if there are none, or if it can't be read.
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
    void Flush();

    Ref<LazyRootObject> Find(const PersistenceID& id) const;
    Roots All() const; // for walks on which documents may come and go
    void NotifyRemoved(const PersistenceID& id, PersistenceRemovalType type);

    Ref<ArchiverRegistry> _archiverRegistry;
    HashSet<PersistenceID> _temporaryIDs;
    Dictionary<const Type*, PersistenceID> _uniqueTypeIDs;
    Dictionary<PersistenceID, RemovedEvent> _onRemoved;
    Dictionary<PersistenceID, Ref<LazyRootObject>> _roots;
};

} // namespace Qz::DeferredSim
