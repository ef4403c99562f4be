#pragma once
// The tree of a serialized value. It owns the nodes (ITypeValue.h) and creates new ones.
#include "serialization/binary/Reader.h"

#include "runtime/collections/Dictionary.h"

#include <list>

namespace Qz::Serialization {

class ITypeValue;

enum class NodeKind : uint8_t {
    Leaf,      // a number, a string, an enumerator, or null
    Stored,    // a value in a block of the stream
    Made,      // a new value, built from other nodes
    Reference, // a reference to a value elsewhere in the stream
    Weak,      // a reference that doesn't own its target
};

class ValueTree : public std::enable_shared_from_this<ValueTree> {
public:
    explicit ValueTree(SerializationContext& context);
    ValueTree(const ValueTree&) = delete;
    ~ValueTree();

    // Reads the next value and advances the reader past it.
    static std::shared_ptr<ITypeValue> Read(Reader& reader);

    SerializationContext& Context() const noexcept { return _context; }

    // Creates a value whose members can be set. Members that aren't set keep the value from the constructor.
    ITypeValue& Make(const TypeVersionInfo& version, std::span<ITypeValue* const> elements = {});
    // Creates a value of a builtin type or an enumeration, or null. For an enumeration, an int32_t is converted to the
    // enumerator, or to the underlying type if the version is an older one.
    ITypeValue& MakeLeaf(const TypeVersionInfo& version, Value value);
    // Creates a weak reference to an object.
    ITypeValue& MakeWeak(const TypeVersionInfo& version, ITypeValue& target, int32_t position = -1);

    // Returns the objects that were created from stored values and are still alive, sorted by position.
    std::vector<ReadStream::LoadedObject> LoadedObjects() const;

private:
    friend class ITypeValue;
    friend class ValueLoader;

    ITypeValue& Add(NodeKind kind, const TypeVersionInfo& expected, int32_t position);
    void Drop(ITypeValue& node);
    ITypeValue& ReadItem(Reader& reader, const TypeVersionInfo& declared);
    ITypeValue& ReadLink(Reader& reader, const TypeVersionInfo& declared);
    ITypeValue& ReadBlock(Reader& reader, int32_t length, const TypeVersionInfo& declared);
    ITypeValue& Find(int32_t position);
    ITypeValue* FindEarlierObject(int32_t position);
    ITypeValue& FindInEarlierValue(Reader& reader, int32_t reference);
    int32_t Start() const noexcept { return _startReader ? _startReader->Position() : 0; }
    size_t RereadSize() const noexcept { return _startReader ? _startReader->Stream().rereadSize : 0; }

    // The progress of a load. If a value can't be loaded, RollBackTo() undoes everything that was loaded since.
    struct Progress {
        size_t loaded, rootCalls, streamCalls;
    };
    struct Call {
        ITypeValue* object;
        const TypeHooks* hooks;
    };
    void SetLoadedValue(ITypeValue& value, Value loaded);
    Progress GetProgress() const noexcept { return {_loaded.size(), _rootCalls.size(), _streamCalls.size()}; }
    void RollBackTo(const Progress& progress);
    void CallHooks();
    void ReleaseLoadedValues();

    SerializationContext& _context;
    std::list<ITypeValue> _nodes; // a list, because pointers to the nodes must stay valid
    std::vector<ITypeValue*> _unused;
    std::optional<Reader> _startReader; // copy of the reader at the start of this value
    ITypeValue* _root = nullptr;
    std::vector<std::shared_ptr<ITypeValue>> _earlierRoots; // earlier root values whose strings or lists this one uses
    Dictionary<int32_t, ITypeValue*> _shared;               // nodes that several references can share, by position
    int32_t _depth = 0;                                     // nesting depth of the value being loaded
    std::vector<ITypeValue*> _loaded; // nodes whose values the tree keeps alive, in order of creation
    std::vector<Call> _rootCalls;
    std::vector<Call> _streamCalls;
};

} // namespace Qz::Serialization
