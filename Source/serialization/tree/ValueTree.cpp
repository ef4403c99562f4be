#include "serialization/tree/ValueTree.h"

#include "core/algorithms/Sorting.h"
#include "serialization/binary/Nesting.h"
#include "serialization/tree/ITypeValue.h"
#include "serialization/tree/StoredForms.h"
#include "serialization/versions/Held.h"

#include <algorithm>

namespace Qz::Serialization {

ValueTree::ValueTree(SerializationContext& context) : _context(context) {}
ValueTree::~ValueTree() = default;

std::shared_ptr<ITypeValue> ValueTree::Read(Reader& reader) {
    auto tree = std::make_shared<ValueTree>(reader.Context());
    tree->_startReader = reader;
    tree->_root = &tree->ReadLink(reader, reader.Context().ObjectTypeVersion());
    return tree->_root->GetShared();
}

ITypeValue& ValueTree::Add(NodeKind kind, const TypeVersionInfo& expected, int32_t position) {
    if (_unused.empty()) return _nodes.emplace_back(*this, kind, expected, position);
    ITypeValue* node = _unused.back();
    _unused.pop_back();
    std::destroy_at(node);
    return *std::construct_at(node, *this, kind, expected, position);
}

// Releases the node for reuse, unless it may still be needed.
void ValueTree::Drop(ITypeValue& node) {
    if (node._kind == NodeKind::Stored) {
        const bool isConverted = node._resolved && node._resolved != &node;
        if (IsShared(*node._expected) || node._parts || node._isLoaded || node._isExposed || isConverted) return;
    } else if (node._resolved && !(node._kind == NodeKind::Reference && IsShared(*node._expected))) {
        Drop(*node._resolved);
    }
    _unused.push_back(&node);
}

ITypeValue& ValueTree::Make(const TypeVersionInfo& version, std::span<ITypeValue* const> elements) {
    ITypeValue& value = Add(NodeKind::Made, version, -1);
    value._serialized = &version;
    value.LoadParts().items.resize(version.members.size());
    if (!elements.empty()) value.SetElements(elements);
    return value;
}

ITypeValue& ValueTree::MakeLeaf(const TypeVersionInfo& version, Value value) {
    ITypeValue& leaf = Add(NodeKind::Leaf, version, -1);
    leaf._serialized = &version;
    if (version.isEnum && value.Is<int32_t>()) {
        const Storage& storage = PlainStorage(version);
        Held held(storage);
        const int64_t number = value.As<int32_t>();
        std::memcpy(held.Address(), &number, storage.size);
        value = held.Read();
    }
    leaf._value = std::move(value);
    return leaf;
}

ITypeValue& ValueTree::MakeWeak(const TypeVersionInfo& version, ITypeValue& target, int32_t position) {
    ITypeValue& weak = Add(NodeKind::Weak, version, position);
    weak._serialized = &version;
    weak._resolved = &target;
    return weak;
}

// Reads the next item and advances the reader past it. `declared` is the version of the member's or element's declared
// type.
ITypeValue& ValueTree::ReadItem(Reader& reader, const TypeVersionInfo& declared) {
    const int32_t position = reader.Position();
    if (IsPlain(declared)) {
        ITypeValue& leaf = MakeLeaf(declared, ReadPlain(reader, declared));
        leaf._position = position;
        return leaf;
    }
    if (!IsWeakReference(declared)) return ReadLink(reader, declared);
    return MakeWeak(declared, ReadLink(reader, *declared.parameters[0]), position);
}

ITypeValue& ValueTree::ReadLink(Reader& reader, const TypeVersionInfo& declared) {
    const int32_t position = reader.Position();
    const auto length = reader.Read<int32_t>();
    if (length >= 0) return ReadBlock(reader, length, declared);
    if (length == -1) {
        if (declared.isValueType && !declared.isAssignableFromNull && !CanHoldAnything(declared))
            throw SerializationException("cannot assign null to non-nullable value type " + declared.fullName);
        ITypeValue& nothing = MakeLeaf(declared, {});
        nothing._position = position;
        return nothing;
    }
    ITypeValue& reference = Add(NodeKind::Reference, declared, position);
    reference._target = Reader::PositionOf(length);
    if (reference._target >= position) Reader::RaiseInvalidReference(length);
    const bool isEarlier = reference._target < Start() && !FindEarlierObject(reference._target);
    if (isEarlier && CanHoldAnything(declared)) reference._resolved = &FindInEarlierValue(reader, length);
    const bool isShared = IsShared(declared);
    if (isShared && !_context.limitsReferences) return reference;
    // Values that aren't shared are read again for each reference. The Detour throws if this exceeds the limit.
    Reader::Detour detour(reader, length);
    const auto size = reader.Read<int32_t>();
    if (size < 0) Reader::RaiseInvalidReference(length);
    // A shared value isn't read again, but still counts towards the limit. TakeBytes() throws if the value contains
    // this reference.
    if (isShared) {
        reader.TakeBytes(static_cast<size_t>(size));
        return reference;
    }
    reference._resolved = &ReadBlock(reader, size, declared);
    return reference;
}

// Returns the node for the value in the next `length` bytes. The length itself must already have been read.
ITypeValue& ValueTree::ReadBlock(Reader& reader, int32_t length, const TypeVersionInfo& declared) {
    const int32_t position = reader.Position() - 4;
    Reader data(reader, length);
    if (IsShared(declared))
        if (ITypeValue** known = _shared.Find(position)) return **known;
    ITypeValue& value = Add(NodeKind::Stored, declared, position);
    value._size = length;
    value._data = std::move(data);
    if (IsShared(declared)) _shared.Add(position, &value);
    return value;
}

// Returns the target of a reference. If the target hasn't been read yet, the values that contain it are read first.
ITypeValue& ValueTree::Find(int32_t position) {
    ITypeValue** known = _shared.Find(position);
    ITypeValue* value = known ? *known : position < Start() ? FindEarlierObject(position) : _root;
    while (value && value->_position != position) value = value->FindItemContaining(position);
    if (!value || !value->CanBeReferredTo()) Reader::RaiseInvalidReference(Reader::PositionOf(position));
    return *value;
}

// Finds a value other than an object, such as a string, in an earlier root value. The root value is read again.
ITypeValue& ValueTree::FindInEarlierValue(Reader& reader, int32_t reference) {
    const int32_t position = Reader::PositionOf(reference);
    const std::vector<int32_t>& starts = reader.Stream().roots;
    const auto behind = std::upper_bound(starts.begin(), starts.end(), position);
    if (behind == starts.begin()) Reader::RaiseInvalidReference(reference);
    CheckNestingDepth(0); // limits the recursion: that root value may refer to an even earlier one
    for (const std::shared_ptr<ITypeValue>& root : _earlierRoots)
        if (root->PositionInStream() == behind[-1]) return root->Tree().Find(position);
    Reader::Detour detour(reader, Reader::PositionOf(behind[-1]));
    return _earlierRoots.emplace_back(Read(reader))->Tree().Find(position);
}

// Returns the object at this position in an earlier root value, or null.
ITypeValue* ValueTree::FindEarlierObject(int32_t position) {
    const std::vector<ReadStream::EarlierObject>& all = _startReader->Stream().earlierObjects;
    auto found = std::lower_bound(all.begin(), all.end(), position,
                                  [](const ReadStream::EarlierObject& each, int32_t at) { return each.position < at; });
    if (found == all.end() || found->position != position) return nullptr;
    const Ref<Object> object = found->object.Lock(); // null if the object has been destroyed
    ITypeValue& value = MakeLeaf(object ? _context.VersionOf(object->GetType()) : _context.ObjectTypeVersion(), {});
    value._position = position;
    value._object = object;
    return _shared[position] = &value;
}

void ValueTree::SetLoadedValue(ITypeValue& value, Value loaded) {
    value._value = std::move(loaded);
    // If an object in a list refers back to the list, the list has already been loaded and added through that
    // reference.
    if (!std::exchange(value._isLoaded, true)) _loaded.push_back(&value);
}

void ValueTree::RollBackTo(const Progress& progress) {
    for (; _loaded.size() > progress.loaded; _loaded.pop_back()) {
        _loaded.back()->_isLoaded = false;
        _loaded.back()->_value = {};
    }
    _rootCalls.resize(std::min(_rootCalls.size(), progress.rootCalls));
    _streamCalls.resize(std::min(_streamCalls.size(), progress.streamCalls));
}

void ValueTree::CallHooks() {
    for (size_t i = 0; i < _rootCalls.size(); ++i) { // hooks may load more values and thus add more calls
        const auto [value, hooks] = _rootCalls[i];
        hooks->postDeserializeRoot(Place(*value->_value.As<Ref<Object>>()));
    }
    for (size_t i = 0; i < _streamCalls.size(); ++i) {
        const auto [value, hooks] = _streamCalls[i];
        Ref<Object> object = value->_value.As<Ref<Object>>();
        if (_startReader && _context.isReading)
            _startReader->Stream().callsAtEnd.push_back({std::move(object), hooks});
        else
            hooks->postDeserializeStream(Place(*object)); // the reader may already have been closed
    }
}

void ValueTree::ReleaseLoadedValues() {
    std::vector<Value> values;
    for (ITypeValue* value : _loaded) {
        if (value->_value.GetType().IsHeldByRef()) value->_object = value->_value.As<Ref<Object>>();
        value->_isLoaded = false;
        values.push_back(std::exchange(value->_value, {}));
    }
    _loaded.clear();
    _rootCalls.clear();
    _streamCalls.clear();
}

std::vector<ReadStream::LoadedObject> ValueTree::LoadedObjects() const {
    std::vector<ReadStream::LoadedObject> loaded;
    for (const auto& [position, value] : _shared) {
        if (position < Start()) continue;
        ITypeValue& current = value->_resolved ? *value->_resolved : *value;
        if (Ref<Object> object = current._object.Lock()) loaded.push_back({position, std::move(object)});
    }
    Core::Algorithms::MergeSort(loaded, [](const ReadStream::LoadedObject& a, const ReadStream::LoadedObject& b) {
        return a.position - b.position;
    });
    return loaded;
}

} // namespace Qz::Serialization
