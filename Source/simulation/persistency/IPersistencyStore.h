#pragma once
// Stores the player's documents by id: the simulation, the shop, scheduled items, messages and more.
//
//     store->Save<Shop>(PersistenceID("shop"), shop);
//     Ref<Shop> shop = store->Load<Shop>(id, PersistentLoadOp::ReadOnly);    // or throws KeyNotFoundException
//     if (store->TryLoad<Shop>(id, PersistentLoadOp::ReadOnly, shop)) …
//     store->Load<Shop>()                          // for a type with a single id: see RegisterUniqueTypeID()
//     store->OnRemoved(id).Add({this, &StoreScreen::OnShopRemoved});
//
// A document is deserialized when it is first loaded. Later loads return the same object. Changes are stored only if
// the document was loaded as writable at least once. Documents that aren't objects, such as JSON in a `Value`, are
// returned as copies.
//
// A store may be used by only one thread at a time. CachedPersistencyItem.h caches a document. PersistencyRef.h refers
// to objects in other documents.
#include "core/weak/WeakEvent.h"
#include "simulation/PersistenceID.h"
#include "simulation/persistency/PersistentLoadOp.h"

namespace Qz::DeferredSim {

// The type that holds a document of type T: a Ref if T is a class or interface, otherwise T itself.
template<class T>
using Document = std::conditional_t<
    Qz::Detail::TypeKindOf<T>() == TypeKind::Class || Qz::Detail::TypeKindOf<T>() == TypeKind::Interface, Ref<T>, T>;

class IPersistencyStore {
public:
    using RemovedEvent = Core::WeakEvent<const PersistenceID&, PersistenceRemovalType>;

    virtual ~IPersistencyStore() = default;

    virtual void RegisterTemporaryID(const PersistenceID& id) = 0;
    virtual void RegisterUniqueTypeID(const Type& uniqueType, const PersistenceID& id) = 0;
    virtual const PersistenceID* TryGetUniqueTypePersistenceID(const Type& uniqueType) const = 0; // null if none is set

    virtual bool Contains(const PersistenceID& id) const = 0;
    // Returns the ids in the order in which the documents were saved, even after the state has been stored and loaded.
    virtual std::vector<PersistenceID> GetKeysOfMatchingFlags(PersistenceFlags including,
                                                              PersistenceFlags excluding) const = 0;
    std::vector<PersistenceID> Keys() const {
        return GetKeysOfMatchingFlags(PersistenceFlags::None, PersistenceFlags::None);
    }

    // Adds a document. Throws ArgumentException if a document with this id already exists.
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

    // Returns whether the document exists. If it exists but isn't a T, returns true and sets `data` to an empty value.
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

    // Removes a document. Returns false if it didn't exist.
    virtual bool Drop(const PersistenceID& id) = 0;
    bool Drop(const Type& uniqueType) {
        const PersistenceID* id = TryGetUniqueTypePersistenceID(uniqueType);
        return id && Drop(PersistenceID(*id));
    }
    virtual void DropAll(PersistenceFlags including, PersistenceFlags excluding) = 0;
    // Returns the event that is raised whenever a document with this id is removed. The document needn't exist yet.
    virtual RemovedEvent& OnRemoved(const PersistenceID& id) = 0;

    // Used by PersistencyRef. `refID` identifies an object in a document, and doesn't change when the document is
    // stored. It is 0 for the document's root object. CreateRefID() returns nullopt if the document doesn't exist or
    // `target` is empty.
    virtual std::optional<int64_t> CreateRefID(const PersistenceID& id, const WeakRef<Object>& target) = 0;
    virtual Ref<Object> GetRefTarget(const PersistenceID& id, int64_t refID, PersistentLoadOp loadOp) = 0;
    virtual void RecordRef(const PersistenceID& id, int64_t refID) = 0; // called for each reference that is stored

protected:
    virtual void SaveDocument(const Type& type, const PersistenceID& id, Value data, PersistenceFlags flags) = 0;
    virtual Value LoadDocument(const PersistenceID& id, PersistentLoadOp loadOp) = 0;
    virtual bool TryLoadDocument(const PersistenceID& id, PersistentLoadOp loadOp, Value& data) = 0;

private:
    PersistenceID UniqueID(const Type& uniqueType) const; // throws InvalidOperationException if there is none
};

} // namespace Qz::DeferredSim
