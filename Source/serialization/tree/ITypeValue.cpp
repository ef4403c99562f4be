#include "serialization/tree/ITypeValue.h"

#include "core/logging/QzLogger.h"
#include "serialization/tree/StoredForms.h"

#include <algorithm>

namespace Qz::Serialization {

ITypeValue::ITypeValue(ValueTree& tree, Kind kind, const TypeVersionInfo& expected, int32_t position)
    : _tree(&tree), _expected(&expected), _position(position), _kind(kind) {}
ITypeValue::~ITypeValue() = default;

ITypeValue& ITypeValue::Reference() {
    if (_kind == Kind::Weak) return _resolved->Reference();
    if (_kind != Kind::Reference) return *this;
    if (!_resolved) _resolved = &_tree->Find(_target);
    return *_resolved;
}

const TypeVersionInfo& ITypeValue::SerializedType() {
    if (_serialized) return *_serialized;
    if (_kind == Kind::Reference) return Reference().SerializedType();
    Reader reader = *_data;
    const TypeVersionInfo& version = reader.ReadTypeVersion(*_expected);
    if (IsPlain(version)) _value = ReadPlain(reader, version);
    _data = std::move(reader);
    return *(_serialized = &version);
}

void ITypeValue::ReadAs(const TypeVersionInfo& version) {
    SerializedType(); // advances `_data` past the type
    if (_kind != Kind::Stored || _parts || _isLoaded)
        throw InvalidOperationException("the value has been read already");
    Core::QzLogger::LogWarning("Serialization", "WARNING - overriding TypeValue.SerializedType");
    _serialized = &version;
}

bool ITypeValue::CanBeReferredTo() const {
    if (_kind != Kind::Leaf) return _kind == Kind::Stored;
    if (_position < _tree->Start()) return true; // an object of an earlier root value
    int32_t length;
    std::memcpy(&length, _tree->_startReader->Stream().bytes.data() + _position, sizeof length);
    return _serialized && IsSharedPlain(*_serialized) && length > 0;
}

bool ITypeValue::IsNull() {
    const ITypeValue& value = Reference();
    return value._kind == Kind::Leaf && value._value.IsEmpty() && value._object.IsEmpty();
}

const Value& ITypeValue::StoredValue() {
    ITypeValue& value = Reference();
    if (value._kind != Kind::Leaf && !IsPlain(value.SerializedType()))
        throw NotSupportedException(value.SerializedType().fullName + " has parts");
    return value._value;
}

bool ITypeValue::HasLoadedValue() const noexcept {
    if (_kind == Kind::Reference || _kind == Kind::Weak) return _resolved && _resolved->HasLoadedValue();
    if (_kind == Kind::Leaf || _isLoaded || _object.IsAlive()) return true;
    if (_serialized && IsPlain(*_serialized)) return true;
    return _resolved && _resolved != this && _resolved->HasLoadedValue();
}

std::shared_ptr<ITypeValue> ITypeValue::GetShared() { return {_tree->shared_from_this(), this}; }

ITypeValue::Parts& ITypeValue::LoadParts() {
    if (_parts) return *_parts;
    auto parts = std::make_unique<Parts>();
    const TypeVersionInfo& version = SerializedType();
    if (_kind != Kind::Leaf) parts->members = static_cast<int32_t>(version.members.size());
    if (_kind == Kind::Stored && version.isCollection) parts->elements = ReadCount(*_data, version);
    _parts = std::move(parts);
    return *_parts;
}

void ITypeValue::ReadItems(int32_t count) {
    while (static_cast<int32_t>(_parts->items.size()) < count) {
        Reader reader = *_data; // a copy, so that a failed read can be repeated
        _parts->items.push_back(&_tree->ReadItem(reader, VersionOfItem(_parts->items.size())));
        _data = std::move(reader);
    }
}

const TypeVersionInfo& ITypeValue::VersionOfItem(size_t index) {
    const TypeVersionInfo& version = SerializedType();
    const bool isMember = index < version.members.size();
    const TypeVersionInfo* item = isMember ? version.members[index].version : version.element;
    if (item) return *item;
    throw SerializationException("unable to find type handler for " +
                                 (isMember ? "member " + version.members[index].name : "elements") + " of type " +
                                 version.fullName);
}

// Items are stored in order, so `position` is in the last item that doesn't begin after it.
ITypeValue* ITypeValue::FindItemContaining(int32_t position) {
    if (_kind != Kind::Stored || position < _position || position - _position - 4 >= _size) return nullptr;
    Parts& parts = LoadParts();
    if (const TypeVersionInfo* element = SerializedType().element;
        element && IsPlain(*element) && !IsSharedPlain(*element))
        return nullptr;
    while (_data->Position() <= position) {
        if (static_cast<int32_t>(parts.items.size()) == parts.members + parts.elements) return nullptr;
        ReadItems(static_cast<int32_t>(parts.items.size()) + 1);
    }
    auto behind = std::upper_bound(parts.items.begin(), parts.items.end(), position,
                                   [](int32_t at, const ITypeValue* item) { return at < item->_position; });
    if (behind == parts.items.begin()) return nullptr;
    ITypeValue* item = behind[-1];
    // If a weak reference contains its target, `position` is in the target.
    return item->ContainsTarget() ? item->_resolved : item;
}

int32_t ITypeValue::MemberCount() { return Reference().LoadParts().members; }
int32_t ITypeValue::ElementCount() { return Reference().LoadParts().elements; }

ITypeValue* ITypeValue::FindItem(int32_t index) {
    ITypeValue& value = Reference();
    const Parts& parts = value.LoadParts();
    if (value._kind == Kind::Leaf) throw NotSupportedException("builtin types do not have sub items");
    if (index < 0 || index >= parts.members + parts.elements) throw IndexOutOfRangeException();
    if (value._kind == Kind::Stored) value.ReadItems(index + 1);
    return parts.items[static_cast<size_t>(index)];
}

ITypeValue& ITypeValue::Item(int32_t index) {
    if (ITypeValue* item = FindItem(index)) return *item;
    throw SerializationException("member " + SerializedType().members[static_cast<size_t>(index)].name + " of type " +
                                 SerializedType().fullName + " was not set");
}

ITypeValue* ITypeValue::TryGetMember(std::string_view name) {
    ITypeValue& value = Reference();
    const int32_t index = value._kind == Kind::Leaf ? -1 : value.SerializedType().FindMember(name);
    return index < 0 ? nullptr : value.FindItem(index);
}

ITypeValue& ITypeValue::Member(std::string_view name) {
    if (Reference()._kind == Kind::Leaf) throw NotSupportedException("builtin types do not have members");
    if (ITypeValue* member = TryGetMember(name)) return *member;
    throw ArgumentOutOfRangeException({}, std::string(name) + " is not a valid member");
}

void ITypeValue::RequireMade() const {
    if (_kind == Kind::Reference || _kind == Kind::Weak)
        throw NotSupportedException("unable to overwrite data on a reference");
    if (_kind != Kind::Made) throw SerializationException("unable to set values on a serialized ITypeValue");
}

bool ITypeValue::TrySetItem(int32_t index, ITypeValue& value) {
    if (_kind == Kind::Leaf) return false;
    RequireMade();
    if (index < 0 || index >= static_cast<int32_t>(_parts->items.size())) throw ArgumentOutOfRangeException("index");
    if (!VersionOfItem(static_cast<size_t>(index)).IsAssignableFrom(&value.SerializedType())) return false;
    _parts->items[static_cast<size_t>(index)] = &value;
    return true;
}

void ITypeValue::SetItem(int32_t index, ITypeValue& value) {
    if (_kind == Kind::Leaf) throw NotSupportedException("builtin types do not have sub items");
    if (TrySetItem(index, value)) return;
    const TypeVersionInfo &given = value.SerializedType(), &wanted = VersionOfItem(static_cast<size_t>(index));
    throw SerializationException("version " + std::to_string(given.version) + " of type " + given.fullName +
                                 " cannot be assigned to version " + std::to_string(wanted.version) + " of type " +
                                 wanted.fullName);
}

bool ITypeValue::TrySetMember(std::string_view name, ITypeValue& value) {
    if (_kind == Kind::Leaf) return false;
    RequireMade();
    const int32_t index = SerializedType().FindMember(name);
    return index >= 0 && TrySetItem(index, value);
}

void ITypeValue::SetElements(std::span<ITypeValue* const> elements) {
    if (_kind == Kind::Leaf) throw NotSupportedException("builtin types do not have elements");
    RequireMade();
    if (!SerializedType().isCollection)
        throw SerializationException(SerializedType().fullName + " is not a collection type");
    _parts->items.resize(static_cast<size_t>(_parts->members) + elements.size());
    _parts->elements = static_cast<int32_t>(elements.size());
    for (size_t i = 0; i < elements.size(); ++i) SetItem(_parts->members + static_cast<int32_t>(i), *elements[i]);
}

// Returns the builtin type of a leaf. For an enumeration, this is its underlying type.
const Type& ITypeValue::LeafType() {
    if (!IsPlain(SerializedType())) return TypeOf<Object>();
    const Type& type = *PlainStorage(SerializedType()).type;
    return type.UnderlyingType() ? *type.UnderlyingType() : type;
}

std::string ITypeValue::DebugDisplay() {
    switch (_kind) {
    case Kind::Leaf: return "built-in " + LeafType().FullName();
    case Kind::Reference: return "reference " + SerializedType().fullName;
    case Kind::Weak: return "weak reference " + SerializedType().fullName;
    default: return SerializedType().fullName;
    }
}

} // namespace Qz::Serialization
