#pragma once
// The tree of a stored value: it owns the nodes (ITypeValue.h) and makes new ones.
#include "serialization/binary/Reader.h"

#include "runtime/collections/Dictionary.h"

#include <list>

namespace Qz::Serialization {

class ITypeValue;

enum class NodeKind : uint8_t {
    Leaf,      // a number, a string, an enumerator, or null
    Stored,    // what is in a block of the stream
    Made,      // put together from other nodes
    Reference, // refers to a value elsewhere in the stream, and has the same content
    Weak,      // refers to an object that it doesn't own
};

class ValueTree : public std::enable_shared_from_this<ValueTree> {
public:
    explicit ValueTree(SerializationContext& context);
    ValueTree(const ValueTree&) = delete;
    ~ValueTree();

    // Reads the next value, and moves the reader past it.
    static std::shared_ptr<ITypeValue> Read(Reader& reader);

    SerializationContext& Context() const noexcept { return _context; }

    // Creates a value whose members can be set. Members that aren't set keep the value that they have in a new object.
    ITypeValue& Make(const TypeVersionInfo& version, std::span<ITypeValue* const> elements = {});
    // Creates a value of a builtin type, or null. For an enumeration, `value` may be an int32_t, which becomes an
    // enumerator of the current version, or an integer of an older version's underlying type.
    ITypeValue& MakeLeaf(const TypeVersionInfo& version, Value value);
    // Creates a weak reference to an object.
    ITypeValue& MakeWeak(const TypeVersionInfo& version, ITypeValue& target, int32_t position = -1);

    // The objects that were created from stored ones and are still alive, in the order of their positions.
    std::vector<ReadStream::Loaded> LoadedObjects() const;

private:
    friend class ITypeValue;
    friend class ValueLoader;

    ITypeValue& Add(NodeKind kind, const TypeVersionInfo& expected, int32_t position);
    void Drop(ITypeValue& node);
    ITypeValue& ReadItem(Reader& reader, const TypeVersionInfo& declared);
    ITypeValue& ReadLink(Reader& reader, const TypeVersionInfo& declared);
    ITypeValue& Store(Reader& reader, int32_t length, const TypeVersionInfo& declared);
    ITypeValue& Find(int32_t position);
    ITypeValue* FindEarlier(int32_t position);
    ITypeValue& FindInEarlierValue(Reader& reader, int32_t reference);
    int32_t Start() const noexcept { return _before ? _before->Position() : 0; }
    size_t Unfolded() const noexcept { return _before ? _before->Stream().unfolded : 0; }

    // How far a load has come. If it fails, everything that came after this is undone.
    struct Progress {
        size_t loaded, rootCalls, streamCalls;
    };
    struct Call {
        ITypeValue* object;
        const TypeHooks* hooks;
    };
    void Hold(ITypeValue& value, Value loaded);
    Progress GetProgress() const noexcept { return {_loaded.size(), _rootCalls.size(), _streamCalls.size()}; }
    void TakeBack(const Progress& progress);
    void CallHooks();
    void LetGo();

    SerializationContext& _context;
    std::list<ITypeValue> _nodes; // pointers to them stay valid
    std::vector<ITypeValue*> _unused;
    std::optional<Reader> _before; // the reader, as it was before it read this value
    ITypeValue* _root = nullptr;
    std::vector<std::shared_ptr<ITypeValue>> _earlierRoots; // earlier values with strings or lists that this one uses
    Dictionary<int32_t, ITypeValue*> _shared;               // nodes that several places may refer to, by position
    int32_t _depth = 0;                                     // the depth of the value that is being loaded
    std::vector<ITypeValue*> _loaded; // the nodes whose values the tree keeps alive, in the order of their creation
    std::vector<Call> _rootCalls;
    std::vector<Call> _streamCalls;
};

} // namespace Qz::Serialization
