#pragma once
// A stored value as a tree of its parts, for looking into data without creating objects, and for bringing data of older
// builds up to date. Nothing is read before it is needed.
//
//     cache->GetHandler(TypeOf<Album>()).hooks.loadNode = [](ITypeValue& album) -> Value {
//         int32_t year = album.Item(0).GetValue().As<int32_t>();        // members first, in the order of the version
//         ITypeValue& photos = album.Item(1);                           // a dictionary
//         for (int32_t i = 0; i < photos.ElementCount(); ++i)
//             later[photos.Element(i).Item(0).GetValue().As<int32_t>()] = photos.Element(i).Item(1).Keep();
//         …
//     };
//     Ref<Photo> photo = later[5]->GetValue().As<Ref<Photo>>();         // even after the reader is destroyed
//
// To convert data, create a value of the newer version from parts of the old one, which aren't changed:
//
//     ITypeValue& made = old.Tree().Make(newer);
//     made.SetItem(0, old.Item(2));
//     made.SetItem(1, old.Tree().MakeLeaf(*newer.members[1].version, Value(5)));
//
// Nodes belong to their tree and live as long as it does. A tree lives until the load has ended and none of its nodes
// is kept any more; its context must outlive it. It is used by one thread at a time.
//
// An object is created once, and all places that refer to it get the same one. A tree keeps its objects alive while the
// outermost GetValue() runs; after that, something else has to.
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
    const TypeVersionInfo& SerializedType();                                    // the type that it really has
    int32_t PositionInStream() const noexcept { return _position; }             // -1 if it was made
    int32_t Size() const noexcept { return _size; }                             // the bytes of its block, or 0
    ITypeValue& Reference(); // the target of a reference, even of a weak one; for all others the value itself
    // From now on the value is treated as one of this version, whatever its data says. Throws if its parts were read
    // already, or if it isn't stored in the stream.
    void ReadAs(const TypeVersionInfo& version);
    // Whether this is a weak reference that also contains its object.
    bool ContainsTarget() const noexcept { return _kind == Kind::Weak && _other->_kind == Kind::Stored; }
    bool IsNull();
    std::string DebugDisplay();

    // Members in the order of SerializedType().members, then the elements.
    int32_t Count() { return MemberCount() + ElementCount(); }
    int32_t MemberCount();
    int32_t ElementCount();
    ITypeValue& Item(int32_t index);     // throws if there is none
    ITypeValue* FindItem(int32_t index); // null for a member that wasn't set in a created value
    ITypeValue& Element(int32_t index) { return Item(MemberCount() + index); }
    ITypeValue& Member(std::string_view name);
    ITypeValue* TryGetMember(std::string_view name);

    // The value in the current version of its type.
    Value GetValue();
    // The same, but loads the value into a place that already holds one. With `keepsObject` an object there is filled,
    // not replaced.
    void LoadInto(const Storage& storage, void* place, bool keepsObject = false);
    bool HasLoadedValue() const noexcept;
    const Value& StoredValue(); // a leaf's value as it is stored; for an enumerator of an older version, its integer

    // These only work for created values, and throw for those of the stream. They return false if the version doesn't
    // fit.
    bool TrySetItem(int32_t index, ITypeValue& value);
    void SetItem(int32_t index, ITypeValue& value); // throws instead
    bool TrySetMember(std::string_view name, ITypeValue& value);
    void SetElements(std::span<ITypeValue* const> elements);

    // Keeps the tree alive, and with it this node.
    std::shared_ptr<ITypeValue> Keep();

    // Whether both hold equal data. A shared object equals two copies of it. Cycles are allowed.
    bool IsEquivalentTo(ITypeValue& other);
    // A readable report of where the stored bytes differ. Empty if they don't.
    std::optional<MessageNode> FindDifferences(ITypeValue& other);

private:
    friend class ValueTree;
    friend class ValueLoader;
    friend class ValueComparison;

    // The parts that were read from a stored value, or set in a created one.
    struct Parts {
        std::vector<ITypeValue*> items;
        int32_t members = 0;
        int32_t elements = 0;
    };

    const Type& LeafType();
    Parts& LoadParts();
    void ReadItems(int32_t count);
    const TypeVersionInfo& VersionOfItem(size_t index);
    ITypeValue* FindItemAround(int32_t position); // the item in whose bytes the position is
    bool CanBeReferredTo() const;                 // references lead to values, and never to other references
    void RequireMade() const;

    ValueTree* _tree;
    const TypeVersionInfo* _expected;
    const TypeVersionInfo* _serialized = nullptr; // null until it is known
    int32_t _position;
    int32_t _size = 0;
    int32_t _target = -1; // the position that a reference refers to
    Kind _kind;
    bool _isLoading = false;
    bool _isLoaded = false;        // `_value` is the loaded value
    bool _isSeen = false;          // whether code other than the loader has this node
    ITypeValue* _other = nullptr;  // what a reference leads to; else this value in its current version
    size_t _unfolded = 0;          // how much was read again for this value because of references
    Value _value;                  // for a leaf, and while a load is under way
    WeakRef<Object> _object;       // the object that was made in an earlier load
    std::optional<Reader> _data;   // the unread rest of a stored value
    std::unique_ptr<Parts> _parts; // null until they are needed
};

} // namespace Qz::Serialization
