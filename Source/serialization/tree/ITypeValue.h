#pragma once
// A node in the tree of a serialized value. Use it to inspect data without creating objects, or to convert data from
// older builds. All data is read lazily.
//
//     cache->GetHandler(TypeOf<Album>()).hooks.loadNode = [](ITypeValue& album) -> Value {
//         int32_t year = album.Item(0).GetValue().As<int32_t>();        // members come first, in serialization order
//         ITypeValue& photos = album.Item(1);                           // a dictionary
//         for (int32_t i = 0; i < photos.ElementCount(); ++i)
//             later[photos.Element(i).Item(0).GetValue().As<int32_t>()] = photos.Element(i).Item(1).GetShared();
//         …
//     };
//     Ref<Photo> photo = later[5]->GetValue().As<Ref<Photo>>();         // works even after the reader is destroyed
//
// To convert data, create a value of the newer version from parts of the old one. The old value isn't modified:
//
//     ITypeValue& made = old.Tree().Make(newer);
//     made.SetItem(0, old.Item(2));
//     made.SetItem(1, old.Tree().MakeLeaf(*newer.members[1].version, Value(5)));
//
// A tree owns its nodes. It lives until the load has finished and all pointers from GetShared() are released. Its
// context must outlive it. Only one thread at a time may use a tree.
//
// Each object is created only once, and all references to it share it. A tree keeps its objects alive only during the
// outermost GetValue(). After that, the caller must do so.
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
    const TypeVersionInfo& ExpectedType() const noexcept { return *_expected; } // declared type of the item
    const TypeVersionInfo& SerializedType();                                    // actual type of the value
    int32_t PositionInStream() const noexcept { return _position; }             // -1 for a created value
    int32_t Size() const noexcept { return _size; }                             // size of its block in bytes, or 0
    ITypeValue& Reference(); // the target of a strong or weak reference, or else the value itself
    // Overrides the version that is stored with the value. Throws if the value's parts have already been read, or if
    // the value isn't stored in the stream.
    void ReadAs(const TypeVersionInfo& version);
    // Returns whether this is a weak reference that also contains its target.
    bool ContainsTarget() const noexcept { return _kind == Kind::Weak && _resolved->_kind == Kind::Stored; }
    bool IsNull();
    std::string DebugDisplay();

    // Items are the members, in the order of SerializedType().members, followed by the elements.
    int32_t Count() { return MemberCount() + ElementCount(); }
    int32_t MemberCount();
    int32_t ElementCount();
    ITypeValue& Item(int32_t index);     // throws if there is no such item
    ITypeValue* FindItem(int32_t index); // null for a member that wasn't set in a created value
    ITypeValue& Element(int32_t index) { return Item(MemberCount() + index); }
    ITypeValue& Member(std::string_view name);
    ITypeValue* TryGetMember(std::string_view name);

    // Returns the value, converted to the current version of its type.
    Value GetValue();
    // Loads the value. `place` must already hold a constructed value. With `keepsObject`, an existing object is filled
    // instead of replaced.
    void LoadInto(const Storage& storage, void* place, bool keepsObject = false);
    bool HasLoadedValue() const noexcept;
    const Value& StoredValue(); // the stored value of a leaf; an integer for enumerators of older versions

    // These modify a created value, and throw for values from the stream. If `value` doesn't fit, TrySetItem() and
    // TrySetMember() return false, and the others throw.
    bool TrySetItem(int32_t index, ITypeValue& value);
    void SetItem(int32_t index, ITypeValue& value);
    bool TrySetMember(std::string_view name, ITypeValue& value);
    void SetElements(std::span<ITypeValue* const> elements);

    // Returns a pointer that keeps the whole tree alive, including this node.
    std::shared_ptr<ITypeValue> GetShared();

    // Returns whether both values are deeply equal. A shared object equals two copies of it. Cycles are allowed.
    bool IsEquivalentTo(ITypeValue& other);
    // Returns a readable report of the differences between the stored bytes, or an empty optional if they are equal.
    std::optional<MessageNode> FindDifferences(ITypeValue& other);

private:
    friend class ValueTree;
    friend class ValueLoader;
    friend class ValueComparison;

    // The members and elements that were read from a stored value or set in a created one.
    struct Parts {
        std::vector<ITypeValue*> items;
        int32_t members = 0;
        int32_t elements = 0;
    };

    const Type& LeafType();
    Parts& LoadParts();
    void ReadItems(int32_t count);
    const TypeVersionInfo& VersionOfItem(size_t index);
    ITypeValue* FindItemContaining(int32_t position); // the item whose bytes contain `position`, or null
    bool CanBeReferredTo() const;                     // whether a reference may have this node as its target
    void RequireMade() const;

    ValueTree* _tree;
    const TypeVersionInfo* _expected;
    const TypeVersionInfo* _serialized = nullptr; // null until the type has been read
    int32_t _position;
    int32_t _size = 0;
    int32_t _target = -1; // position of a reference's target
    Kind _kind;
    bool _isLoading = false;
    bool _isLoaded = false;          // whether `_value` is the loaded value
    bool _isExposed = false;         // whether code outside the loader may hold this node
    ITypeValue* _resolved = nullptr; // target of a reference; for other nodes, the value in its current version
    size_t _rereadSize = 0;          // memory used by values that were read repeatedly to load this one
    Value _value;                    // value of a leaf, or the loaded value during a load
    WeakRef<Object> _object;         // the object that an earlier load created
    std::optional<Reader> _data;     // the unread rest of a stored value
    std::unique_ptr<Parts> _parts;   // created on first use
};

} // namespace Qz::Serialization
