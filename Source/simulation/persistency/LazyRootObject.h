#pragma once
// A LazyRootObject is one document of a LazyPersistencyStore. It holds the document's bytes until the document is first
// loaded, and the object from then on.
//
// Documents are written in two steps, because writing one may add references into others and so change them. First the
// store writes all values (FlushRoot), until nothing changes any more. Then it writes for each document the table of
// the objects in it that are referred to (FlushReferences).
#include "simulation/persistency/IPersistencyStore.h"
#include "simulation/persistency/RefTable.h"

namespace Qz::Serialization {
class ITypeValue;
class SerializationContext;
} // namespace Qz::Serialization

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
    bool DataRemoved() const; // the game no longer has this type of document

    // Create() fills a new document. Attach() connects a document, whether new or loaded, to its store and to the
    // archivers. Both must outlive the document.
    void Create(const PersistenceID& id, PersistenceFlags flags, Value value);
    void Attach(IPersistencyStore& owner, const ArchiverRegistry& archivers);
    // For a document of an old state, in which documents didn't know their ids and had no table of references.
    void UpdateFromOldForm(const PersistenceID& id);

    const Array<uint8_t>& SavedData() const noexcept { return _savedData; }
    // Shows the value as it was last stored, without loading it.
    void Inspect(const std::function<void(Serialization::ITypeValue&)>& look) const;

    bool IsLoaded() const noexcept { return _state >= State::LoadedReadOnly; }
    const Value& GetOrLoadValue(PersistentLoadOp loadOp);
    Ref<Object> RootObject() const; // null if the value isn't an object, or isn't loaded
    // The table of references into the document, which must be loaded.
    const RefTable& Refs() const noexcept { return _refs; }
    // Objects that no longer exist get an entry, too: an object that left the document may still exist on the client,
    // but not on the server, and both must store the same table.
    int32_t GetOrCreateRefEntryIndex(const WeakRef<Object>& target);
    void MarkAllRefsUnused() { _refs.MarkAllUnused(); }
    void MarkRefUsed(size_t refIndex) { _refs.MarkUsed(refIndex); }
    void FreeUnusedRefs() { _refs.FreeUnused(); }

    void BeginFlush();
    bool FlushRoot(); // false if the document is unchanged, or written already
    void FlushReferences();

protected:
    static void Describe(TypeDescription& type, Ref<Object> (*make)());

private:
    enum class State : uint8_t { NotLoaded, Loading, LoadedReadOnly, LoadedWritable };

    void Load(PersistentLoadOp loadOp);
    void Read(bool isDirect);
    void ReadOfAnyVersion();
    bool TryRecover();
    void Accept(Serialization::Reader& reader, Value value);
    Serialization::SerializationContext& Context();

    // These members are stored. `_freeRefIndex` linked the free places in the tables of older games, and isn't used any
    // more.
    int32_t _freeRefIndex = RefEntry::cNone;
    PersistenceFlags _flags = PersistenceFlags::None;
    PersistenceID _persistenceID;
    Array<uint8_t> _savedData; // the value, and the table of references into it

    IPersistencyStore* _owner = nullptr;
    const ArchiverRegistry* _archivers = nullptr;
    State _state = State::NotLoaded;
    bool _isOldForm = false;
    std::unique_ptr<Serialization::SerializationContext> _context; // kept for parts of the value that are read later
    Value _value;
    RefTable _refs;
    std::unique_ptr<Serialization::Writer> _writer; // has the written value between the two steps
};

// A document of type T. The stored list of documents contains this class's name with T in it, so a document's type is
// known before it is loaded.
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
