#pragma once
// One document of a LazyPersistencyStore. It holds the document's serialized data until the document is first loaded,
// and the document's value from then on.
//
// Documents are written in two steps, because writing a document may add references to other documents and thereby
// change them. First, the store writes all values until nothing changes any more (FlushRoot). Then, it writes each
// document's table of the objects that other documents refer to (FlushReferences).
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
    bool DataRemoved() const; // true if the game no longer has this type of document

    // Create() initializes a new document. Attach() connects a new or loaded document to its store and to the
    // archivers. Both must outlive the document.
    void Create(const PersistenceID& id, PersistenceFlags flags, Value value);
    void Attach(IPersistencyStore& owner, const ArchiverRegistry& archivers);
    // Converts a document from the old format, in which documents had neither ids nor tables of references.
    void UpdateFromOldForm(const PersistenceID& id);

    const Array<uint8_t>& SavedData() const noexcept { return _savedData; }
    // Passes the value as it was last stored to `look`, without loading the document.
    void Inspect(const std::function<void(Serialization::ITypeValue&)>& look) const;

    bool IsLoaded() const noexcept { return _state >= State::LoadedReadOnly; }
    const Value& GetOrLoadValue(PersistentLoadOp loadOp);
    Ref<Object> RootObject() const; // null if the value isn't an object, or isn't loaded
    // Returns the table of references into the document. The document must be loaded.
    const RefTable& Refs() const noexcept { return _refs; }
    // Destroyed objects get an entry, too. An object that was removed from the document may still exist on the client
    // but not on the server, and both must store the same table.
    int32_t GetOrCreateRefEntryIndex(const WeakRef<Object>& target);
    void MarkAllRefsUnused() { _refs.MarkAllUnused(); }
    void MarkRefUsed(size_t refIndex) { _refs.MarkUsed(refIndex); }
    void FreeUnusedRefs() { _refs.FreeUnused(); }

    void BeginFlush();
    bool FlushRoot(); // false if the document isn't writable or has already been written
    void FlushReferences();

protected:
    static void Describe(TypeDescription& type, Ref<Object> (*make)());

private:
    enum class State : uint8_t { NotLoaded, Loading, LoadedReadOnly, LoadedWritable };

    void Load(PersistentLoadOp loadOp);
    void Read(bool isDirect);
    void ReadAnyVersion();
    bool TryRecover();
    void FinishReading(Serialization::Reader& reader, Value value);
    Serialization::SerializationContext& Context();

    // Stored members. `_freeRefIndex` is no longer used. Older versions used it to link the free entries of the table.
    int32_t _freeRefIndex = RefEntry::cNone;
    PersistenceFlags _flags = PersistenceFlags::None;
    PersistenceID _persistenceID;
    Array<uint8_t> _savedData; // the value and the table of references into it

    IPersistencyStore* _owner = nullptr;
    const ArchiverRegistry* _archivers = nullptr;
    State _state = State::NotLoaded;
    bool _isOldForm = false;
    std::unique_ptr<Serialization::SerializationContext> _context; // kept for parts of the value that are read later
    Value _value;
    RefTable _refs;
    std::unique_ptr<Serialization::Writer> _writer; // holds the written value between the two steps
};

// A document of type T. The stored list of documents contains the name of this class with its T, so a document's type
// is known before the document is loaded.
template<class T> class LazilyLoadedRootObject final : public LazyRootObject {
public:
    static void Describe(DescriptionOf<LazilyLoadedRootObject>& type) {
        LazyRootObject::Describe(type, []() -> Ref<Object> { return New<LazilyLoadedRootObject>(); });
    }
};

// Replaces types of documents that the game no longer has.
struct RemovedRootObjectData {
    static void Describe(DescriptionOf<RemovedRootObjectData>& type);
};

} // namespace Qz::DeferredSim
