#pragma once
// The tree of a stored value: it owns the nodes (ITypeValue.h) and makes new ones.
#include "serialization/binary/Reader.h"

#include "runtime/collections/Dictionary.h"

#include <list>

namespace Qz::Serialization {

class ITypeValue;

enum class NodeKind : uint8_t {
    Leaf,      // a number, a text, an enumerator, or nothing at all
    Stored,    // what lies in a block of the stream
    Made,      // put together from other nodes
    Reference, // leads to a value elsewhere in the stream, and shows what that one shows
    Weak,      // leads to an object that it doesn't own
};

class ValueTree : public std::enable_shared_from_this<ValueTree> {
public:
    explicit ValueTree(SerializationContext& context);
    ValueTree(const ValueTree&) = delete;
    ~ValueTree();

    // The next value of the reader, which moves behind it.
    static std::shared_ptr<ITypeValue> Read(Reader& reader);

    SerializationContext& Context() const noexcept { return _context; }

    // A value whose members are to be set. Those that nobody sets stay what a new object has.
    ITypeValue& Make(const TypeVersionInfo& version, std::span<ITypeValue* const> elements = {});
    // A value of a builtin type, or nothing. For an enumeration an int32_t does: it becomes an enumerator of the
    // current version, or the integer that stands for one of an older version.
    ITypeValue& MakeLeaf(const TypeVersionInfo& version, Value value);
    // One that leads to an object and doesn't own it.
    ITypeValue& MakeWeak(const TypeVersionInfo& version, ITypeValue& target, int32_t position = -1);

    // The objects that were made of stored ones and are still alive, in the order of their positions.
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

    // How far a load has come. A failure takes back all that came after this.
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
    std::list<ITypeValue> _nodes; // they stay where they are
    std::vector<ITypeValue*> _unused;
    std::optional<Reader> _before; // what was read, from its beginning
    ITypeValue* _root = nullptr;
    std::vector<std::shared_ptr<ITypeValue>> _earlierRoots; // as far as this value refers to texts or lists in them
    Dictionary<int32_t, ITypeValue*> _shared;               // what several places may refer to, by position
    int32_t _depth = 0;                                     // of the value that is being loaded
    std::vector<ITypeValue*> _loaded; // those whose values the tree holds on to, in the order of their making
    std::vector<Call> _rootCalls;
    std::vector<Call> _streamCalls;
};

} // namespace Qz::Serialization
