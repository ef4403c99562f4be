#pragma once
// The store has the player's documents: the simulation, the shop, scheduled items, messages and more, each under an id.
//
//     store->Save<Shop>(PersistenceID("shop"), shop);
//     Ref<Shop> shop = store->Load<Shop>(id, PersistentLoadOp::ReadOnly);    // KeyNotFoundException without one
//     if (store->TryLoad<Shop>(id, PersistentLoadOp::ReadOnly, shop)) …
//     store->Load<Shop>()                          // of a type with one id: see RegisterUniqueTypeID
//     store->OnRemoved(id).Add({this, &StoreScreen::OnShopRemoved});
//
// A document is read when it is first loaded, and every load returns the same object from then on. Changes to it are
// stored only if it was opened writable at least once. Documents that aren't objects, such as JSON in a `Value`, are
// returned as copies.
//
// One thread at a time may use the store. CachedPersistencyItem.h keeps a document at hand, PersistencyRef.h leads from
// one into another.
#include "core/weak/WeakEvent.h"
#include "simulation/PersistenceID.h"
#include "simulation/persistency/PersistentLoadOp.h"

namespace Qz::DeferredSim {

// The type in which a document of type T is held.
template<class T>
using Document = std::conditional_t<
    Qz::Detail::TypeKindOf<T>() == TypeKind::Class || Qz::Detail::TypeKindOf<T>() == TypeKind::Interface, Ref<T>, T>;

class IPersistencyStore {
public:
    using RemovedEvent = Core::WeakEvent<const PersistenceID&, PersistenceRemovalType>;

    virtual ~IPersistencyStore() = default;

    virtual void RegisterTemporaryID(const PersistenceID& id) = 0;
    virtual void RegisterUniqueTypeID(const Type& uniqueType, const PersistenceID& id) = 0;
    virtual const PersistenceID* TryGetUniqueTypePersistenceID(const Type& uniqueType) const = 0; // null if it has none

    virtual bool Contains(const PersistenceID& id) const = 0;
    // The ids come in the order in which the documents were saved, also after the state was stored and loaded.
    virtual std::vector<PersistenceID> GetKeysOfMatchingFlags(PersistenceFlags including,
                                                              PersistenceFlags excluding) const = 0;
    std::vector<PersistenceID> Keys() const {
        return GetKeysOfMatchingFlags(PersistenceFlags::None, PersistenceFlags::None);
    }

    // Adds a document. Throws ArgumentException if there is one with that id already.
    template<class T>
    void Save(const PersistenceID& id, Document<T> data, PersistenceFlags flags = PersistenceFlags::None) {
        SaveDocument(TypeOf<T>(), id, Value(std::move(data)), flags);
    }
    template<class T> void Save(Document<T> data, PersistenceFlags flags = PersistenceFlags::None) {
        Save<T>(UniqueID(TypeOf<T>()), std::move(data), flags);
    }

    template<class T> Document<T> Load(const PersistenceID& id, PersistentLoadOp loadOp = PersistentLoadOp::Writable) {
        return LoadDocument(id, loadOp).As<Document<T>>();
    }
    template<class T> Document<T> Load(PersistentLoadOp loadOp = PersistentLoadOp::Writable) {
        return Load<T>(UniqueID(TypeOf<T>()), loadOp);
    }

    // Returns whether there is such a document. If the document isn't a T, the result is true, but `data` is empty.
    template<class T> bool TryLoad(const PersistenceID& id, PersistentLoadOp loadOp, Document<T>& data) {
        Value document;
        const bool isThere = TryLoadDocument(id, loadOp, document);
        if constexpr (std::same_as<T, Value>)
            data = std::move(document);
        else
            data = document.Is<T>() ? Document<T>(document.As<Document<T>>()) : Document<T>();
        return isThere;
    }
    template<class T> bool TryLoad(PersistentLoadOp loadOp, Document<T>& data) {
        return TryLoad<T>(UniqueID(TypeOf<T>()), loadOp, data);
    }
    template<class T> bool TryLoad(const PersistenceID& id, Document<T>& data) {
        return TryLoad<T>(id, PersistentLoadOp::Writable, data);
    }
    template<class T> bool TryLoad(Document<T>& data) { return TryLoad<T>(PersistentLoadOp::Writable, data); }

    // Removes a document. The result is false if there was none.
    virtual bool Drop(const PersistenceID& id) = 0;
    bool Drop(const Type& uniqueType) {
        const PersistenceID* id = TryGetUniqueTypePersistenceID(uniqueType);
        return id && Drop(PersistenceID(*id));
    }
    virtual void DropAll(PersistenceFlags including, PersistenceFlags excluding) = 0;
    // The event is raised whenever a document with that id is removed. The document needn't exist yet.
    virtual RemovedEvent& OnRemoved(const PersistenceID& id) = 0;

    // PersistencyRef uses these three. `refID` identifies an object in a document, and stays the same when it is
    // stored. It is 0 for the document's own object. CreateRefID returns an empty result if there is no such document,
    // or no target.
    virtual std::optional<int64_t> CreateRefID(const PersistenceID& id, const WeakRef<Object>& target) = 0;
    virtual Ref<Object> GetRefTarget(const PersistenceID& id, int64_t refID, PersistentLoadOp loadOp) = 0;
    virtual void RecordRef(const PersistenceID& id, int64_t refID) = 0; // called for each reference that is stored

protected:
    virtual void SaveDocument(const Type& type, const PersistenceID& id, Value data, PersistenceFlags flags) = 0;
    virtual Value LoadDocument(const PersistenceID& id, PersistentLoadOp loadOp) = 0;
    virtual bool TryLoadDocument(const PersistenceID& id, PersistentLoadOp loadOp, Value& data) = 0;

private:
    PersistenceID UniqueID(const Type& uniqueType) const; // InvalidOperationException if it has none
};

} // namespace Qz::DeferredSim
