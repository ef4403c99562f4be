#pragma once
// A stored value as a tree of its parts: to look into data without making objects of it, and to bring that of older
// builds up to date. Nothing is read before it is asked for.
//
//     cache->GetHandler(TypeOf<Album>()).hooks.loadNode = [](ITypeValue& album) -> Value {
//         int32_t year = album.Item(0).GetValue().As<int32_t>();        // members first, in the order of the version
//         ITypeValue& photos = album.Item(1);                           // a dictionary
//         for (int32_t i = 0; i < photos.ElementCount(); ++i)
//             later[photos.Element(i).Item(0).GetValue().As<int32_t>()] = photos.Element(i).Item(1).Keep();
//         …
//     };
//     Ref<Photo> photo = later[5]->GetValue().As<Ref<Photo>>();         // also after the reader is gone
//
// To convert data, put a value of the newer version together from parts of the old one, which stay what they are:
//
//     ITypeValue& made = old.Tree().Make(newer);
//     made.SetItem(0, old.Item(2));
//     made.SetItem(1, old.Tree().MakeLeaf(*newer.members[1].version, Value(5)));
//
// Nodes belong to their tree and live as long as it does. A tree lives as long as a load goes on or somebody keeps one
// of its nodes; its context must outlive it. It is used by one thread at a time.
//
// An object is made once, and all places that refer to it get the same one. A tree holds on to its objects while the
// outermost GetValue() runs; after that they live as long as somebody else holds them.
#include "serialization/tree/MessageNode.h"
#include "serialization/tree/ValueTree.h"

namespace Qz::Serialization {

class ITypeValue {
public:
    using Kind = NodeKind;

    ITypeValue(ValueTree& tree, Kind kind, const TypeVersionInfo& expected, int32_t position);
    ~ITypeValue();
    ITypeValue(const ITypeValue&) = delete;

    ValueTree& Tree() const noexcept { return *_tree; }
    Kind GetKind() const noexcept { return _kind; }
    const TypeVersionInfo& ExpectedType() const noexcept { return *_expected; } // what its place is declared as
    const TypeVersionInfo& SerializedType();                                    // what it is
    int32_t PositionInStream() const noexcept { return _position; }             // -1 if it was made
    int32_t Size() const noexcept { return _size; }                             // of its block in bytes; or 0
    ITypeValue& Reference(); // the value that a reference leads to, also a weak one; for all others the value itself
    // From now on the value counts as one of this version, whatever its data says. Raises if somebody has looked into
    // it already.
    void ReadAs(const TypeVersionInfo& version);
    // Whether a weak reference is where its object is stored.
    bool OwnsReference() const noexcept { return _kind == Kind::Weak && _other->_kind == Kind::Stored; }
    bool IsNull();
    std::string DebugDisplay();

    // Members in the order of SerializedType().members, elements behind them.
    int32_t Count() { return MemberCount() + ElementCount(); }
    int32_t MemberCount();
    int32_t ElementCount();
    ITypeValue& Item(int32_t index);     // raises if there is none
    ITypeValue* FindItem(int32_t index); // null for a member that nobody set in a value that was made
    ITypeValue& Element(int32_t index) { return Item(MemberCount() + index); }
    ITypeValue& Member(std::string_view name);
    ITypeValue* TryGetMember(std::string_view name);

    // The value in the current version of its type.
    Value GetValue();
    // The same into a place that holds something already. With `keepsObject` an object there is filled, not replaced.
    void LoadInto(const Storage& storage, void* place, bool keepsObject = false);
    bool HasLoadedValue() const noexcept;
    const Value& StoredValue(); // of a leaf: as it is, an enumerator of an older version as its integer

    // Of values that were made; those of the stream stay as they are, which raises. False: the version doesn't fit.
    bool TrySetItem(int32_t index, ITypeValue& value);
    void SetItem(int32_t index, ITypeValue& value); // raises instead
    bool TrySetMember(std::string_view name, ITypeValue& value);
    void SetElements(std::span<ITypeValue* const> elements);

    // Keeps the tree, and with it this node.
    std::shared_ptr<ITypeValue> Keep();

    // Whether both hold the same data, whatever would be made of it. Cycles are fine.
    bool IsEquivalentTo(ITypeValue& other);
    // Where the stored bytes differ, for people to read. Nothing if they don't.
    std::optional<MessageNode> FindDifferences(ITypeValue& other);

private:
    friend class ValueTree;
    friend class ValueLoader;
    friend class ValueComparison;

    // What was read of a value that somebody looked into, or given to one that was made.
    struct Parts {
        std::vector<ITypeValue*> items;
        int32_t members = 0;
        int32_t elements = 0;
    };

    const Type& LeafType();
    Parts& LoadParts();
    void ReadItems(int32_t count);
    const TypeVersionInfo& VersionOfItem(size_t index);
    ITypeValue* FindItemAround(int32_t position); // the one in whose bytes the position lies
    bool CanBeReferredTo() const;                 // references lead to values, and never to other references
    void RequireMade() const;

    ValueTree* _tree;
    const TypeVersionInfo* _expected;
    const TypeVersionInfo* _serialized = nullptr; // once it is known
    int32_t _position;
    int32_t _size = 0;
    int32_t _target = -1; // of a reference
    Kind _kind;
    bool _isLoading = false;
    bool _isLoaded = false;        // `_value` is it
    bool _isSeen = false;          // whether others than the loader know this node
    ITypeValue* _other = nullptr;  // what a reference leads to; else this value in its current version
    Value _value;                  // of a leaf, and while a load goes on
    WeakRef<Object> _object;       // the object that was made in an earlier load
    std::optional<Reader> _data;   // of a stored one: what wasn't read yet
    std::unique_ptr<Parts> _parts; // once somebody looked into it
};

} // namespace Qz::Serialization
