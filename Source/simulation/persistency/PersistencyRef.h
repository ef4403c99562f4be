#pragma once
// A reference from one stored document to another document, or to an object in it.
//
//     PersistencyRef<IGameTimerCallbackHandler> _handler(simID, quest);    // the quest is in the document `simID`
//     PersistencyRef<MetaSimulation> _sim(metaSimulation);                 // a document that knows its own id
//     if (Ref<IGameTimerCallbackHandler> handler = _handler.GetTarget(PersistentLoadOp::Writable)) …
//
// The reference doesn't keep its target alive, but the target's document does. After the state is loaded again, the
// target's document is read when the reference is first followed. If the target wasn't part of the document that the
// reference names, GetTarget() then returns null.
#include "serialization/handlers/TypeHandler.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Qz::Serialization {
class Writer;
}

namespace Qz::DeferredSim {

// A document that knows its id.
class IPersistencyIdentifiable {
public:
    virtual ~IPersistencyIdentifiable() = default;
    virtual const DeferredSim::PersistenceID& PersistenceID() const = 0;
};

// The part of PersistencyRef<T> that doesn't depend on T.
class AnyPersistencyRef {
public:
    AnyPersistencyRef() = default;

    const PersistenceID& PID() const noexcept { return _pid; }

    // References into the same document are equal until they have been stored and loaded.
    bool operator==(const AnyPersistencyRef& other) const noexcept {
        return _pid == other._pid && _refID == other._refID;
    }
    std::strong_ordering operator<=>(const AnyPersistencyRef& other) const noexcept {
        return _pid == other._pid ? _refID <=> other._refID : _pid <=> other._pid;
    }
    int32_t GetHashCode() const;

    // Makes the reference look up its target in `store`.
    void Bind(IPersistencyStore& store) { _store = WeakTo(&store); }
    void Write(Serialization::Writer& writer, IPersistencyStore& store) const;

protected:
    AnyPersistencyRef(const PersistenceID& pid, const Ref<Object>& target)
        : _pid(target ? pid : DeferredSim::PersistenceID()), _target(target) {}
    explicit AnyPersistencyRef(const Ref<Object>& target);
    static void Describe(TypeDescription& type);
    Ref<Object> Find(PersistentLoadOp loadOp) const;

private:
    int64_t _refID = 0;
    PersistenceID _pid;
    WeakRef<Object> _target; // the target, if the reference hasn't been stored yet
    WeakRef<IPersistencyStore> _store;
};

template<class T> class PersistencyRef : public AnyPersistencyRef {
public:
    PersistencyRef() = default;
    PersistencyRef(const PersistenceID& pid, const Ref<T>& target) : AnyPersistencyRef(pid, RefTo(target.AsObject())) {}
    explicit PersistencyRef(const Ref<T>& target) : AnyPersistencyRef(RefTo(target.AsObject())) {}
    static void Describe(DescriptionOf<PersistencyRef>& type) { AnyPersistencyRef::Describe(type); }

    // Returns the target, or null if it doesn't exist or isn't a T.
    Ref<T> GetTarget(PersistentLoadOp loadOp) const { return Find(loadOp).template As<T>(); }
};

// Makes the cache's handler for PersistencyRef read and write references into the documents of `store`. Returns false
// if the cache has no such handler.
bool TryRegisterHandlers(Serialization::TypeHandler::Cache& handlerCache, IPersistencyStore& store);

} // namespace Qz::DeferredSim
