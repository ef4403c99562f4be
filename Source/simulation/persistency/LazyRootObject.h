#pragma once
// One stored document: its bytes until somebody asks for it, and the object from then on. For LazyPersistencyStore.
//
// It is written in two steps. Writing a value may add references to other documents and so change those, too: all
// values come first (FlushRoot), until nothing changes any more, and then what is referred to in each
// (FlushReferences).
#include "simulation/persistency/IPersistencyStore.h"
#include "simulation/persistency/RefTable.h"

namespace Qz::Serialization {
class SerializationContext;
}

namespace Qz::DeferredSim {

class ArchiverRegistry;

class LazyRootObject : public Object {
public:
    LazyRootObject();
    ~LazyRootObject() override;
    static void Describe(DescriptionOf<LazyRootObject>& type);

    const PersistenceID& ID() const noexcept { return _persistenceID; }
    PersistenceFlags Flags() const noexcept { return _flags; }
    const Type& ValueType() const { return *GetType().GenericArguments()[0]; }
    bool DataRemoved() const; // what it was is no part of the game any more

    // One that was made, or that was just read with a list of them. Both outlive it.
    void Create(const PersistenceID& id, PersistenceFlags flags, Value value);
    void Attach(IPersistencyStore& owner, const ArchiverRegistry& archivers);
    // Of a state in which documents didn't know their ids, and nothing referred into them.
    void UpdateFromOldForm(const PersistenceID& id);

    bool IsLoaded() const noexcept { return _state >= State::LoadedReadOnly; }
    const Value& GetOrLoadValue(PersistentLoadOp loadOp);
    Ref<Object> RootObject() const; // empty for a value that isn't an object, or isn't loaded
    // Of a loaded one.
    const RefTable& Refs() const noexcept { return _refs; }
    // An object that is gone gets an entry as well: one that left the document may live on for a while, on one side
    // only.
    int32_t GetOrCreateRefEntryIndex(const WeakRef<Object>& target);
    void MarkAllRefsUnused() { _refs.MarkAllUnused(); }
    void MarkRefUsed(size_t refIndex) { _refs.MarkUsed(refIndex); }

    void BeginFlush();
    bool FlushRoot(); // false if there is nothing to do, or no longer
    void FlushReferences();

protected:
    static void Describe(TypeDescription& type, Ref<Object> (*make)());

private:
    enum class State : uint8_t { NotLoaded, Loading, LoadedReadOnly, LoadedWritable };

    void Load(PersistentLoadOp loadOp);
    void Read(bool isDirect);
    bool TryRecover();
    void Accept(Serialization::Reader& reader, Value value);
    Serialization::SerializationContext& Context();

    // What is stored. The first is how tables of references link their free places: it says that none is linked.
    int32_t _freeRefIndex = RefEntry::cNone;
    PersistenceFlags _flags = PersistenceFlags::None;
    PersistenceID _persistenceID;
    Array<uint8_t> _savedData; // the value, and the table of references into it

    IPersistencyStore* _owner = nullptr;
    const ArchiverRegistry* _archivers = nullptr;
    State _state = State::NotLoaded;
    bool _isOldForm = false;
    std::unique_ptr<Serialization::SerializationContext> _context; // also for parts that are read later
    Value _value;
    RefTable _refs;
    std::unique_ptr<Serialization::Writer> _writer; // between the two steps
};

// Says in the stored list what the document is.
template<class T> class LazilyLoadedRootObject final : public LazyRootObject {
public:
    static void Describe(DescriptionOf<LazilyLoadedRootObject>& type) {
        LazyRootObject::Describe(type, []() -> Ref<Object> { return New<LazilyLoadedRootObject>(); });
    }
};

// Stands for types of documents that the game no longer has.
struct RemovedRootObjectData {
    static void Describe(DescriptionOf<RemovedRootObjectData>& type);
};

} // namespace Qz::DeferredSim
