#include "serialization/binary/DirectLoader.h"

#include "serialization/binary/CreateObject.h"
#include "serialization/binary/LoadObject.h"
#include "serialization/versions/Held.h"

#include <algorithm>

namespace Qz::Serialization {

namespace {

class DirectLoader {
public:
    explicit DirectLoader(Reader& reader) : _reader(reader), _context(reader.Context()), _stream(reader.Stream()) {}

    Value ReadAnything();
    void CallRootHooks();

private:
    struct Call {
        size_t objectIndex;
        const TypeHooks* hooks;
    };

    // Reads one value. `place` must point to a constructed value of the step's type.
    void ReadStep(const Step& step, void* place);
    void ReadData(const TypeVersionInfo& version, void* value);
    void ReadElements(const TypeVersionInfo& version, void* collection);
    void ReadList(const Step& element, const Storage& list, void* at, size_t count);
    void ReadBlock(const Step& step, void* value);
    void ReadOptional(const Step& step, void* optional);
    void ReadProperty(const Step& step, void* instance);
    void ReadWithHooks(const TypeVersionInfo& version, const Storage& storage, void* value);
    LoadObject ReadParts(const TypeVersionInfo& version);
    const TypeHooks* FindHooks(const TypeVersionInfo& version) {
        const TypeHooks* hooks = _context.HooksOf(*version.record);
        if (hooks && hooks->loadNode) [[unlikely]]
            throw SerializationException(version.fullName + " cannot use a custom load method during a direct load");
        return hooks;
    }

    // These return raw pointers, because the stream keeps the objects alive until the whole value has been read.
    Object* ReadObject(const TypeVersionInfo& declared, Object* existing);
    Object* MakeObject(const TypeVersionInfo& version, int32_t position, Object* existing);
    // Finds the object at `position`. Returns false if there is none. `object` becomes null if the object hasn't been
    // created yet, because its parts are still being read.
    bool TryFindObject(int32_t position, Object*& object) const;
    // Returns whether the data at `position` has been read before. Records and lists aren't shared, so each reference
    // to one reads it again, including all objects in it.
    bool WasRead(int32_t position) const {
        return !_stream.objects.empty() && position <= _stream.objects.back().position;
    }

    // Records the type of the string or array at the current position. The type isn't stored with the data, but is
    // needed if a member that may hold any value refers to this position later.
    void RememberUntyped(const Step& step) {
        const int32_t position = _reader.Position();
        if (_stream.untyped.empty() || _stream.untyped.back().position < position)
            _stream.untyped.push_back({position, step.version});
    }
    const TypeVersionInfo* FindUntyped(int32_t position) const;

    Reader& _reader;
    SerializationContext& _context;
    ReadStream& _stream;
    std::vector<Call> _rootCalls;

    // Speeds up FindLoaded(). Entry i is the index of the first object that begins in the i-th stretch of 64 bytes or
    // later. The first stretch begins at the first object.
    std::vector<uint32_t> _firstObjects;
    size_t StretchOf(int32_t position) const {
        return static_cast<size_t>(position - _stream.objects.front().position) / 64;
    }
    const ReadStream::LoadedObject* FindLoaded(int32_t position) const;
};

[[noreturn]] void RaiseNull(const TypeVersionInfo& declared) {
    throw SerializationException("cannot assign null to non-nullable value type " + declared.fullName);
}
[[noreturn]] void RaiseUnassignable(const TypeVersionInfo& declared, const TypeVersionInfo& version) {
    throw SerializationException("invalid cast: unable to assign type " + declared.fullName + " from type " +
                                 version.fullName);
}

template<class Entry> const Entry* FindAt(int32_t position, const std::vector<Entry>& entries) {
    const auto found = std::lower_bound(entries.begin(), entries.end(), position,
                                        [](const Entry& entry, int32_t at) { return entry.position < at; });
    return found != entries.end() && found->position == position ? &*found : nullptr;
}

const TypeVersionInfo* DirectLoader::FindUntyped(int32_t position) const {
    const ReadStream::Untyped* untyped = FindAt(position, _stream.untyped);
    return untyped ? untyped->version : nullptr;
}

const ReadStream::LoadedObject* DirectLoader::FindLoaded(int32_t position) const {
    const std::vector<ReadStream::LoadedObject>& objects = _stream.objects;
    if (!WasRead(position) || position < objects.front().position) return nullptr;
    size_t at = _firstObjects[StretchOf(position)];
    while (objects[at].position < position) ++at;
    return objects[at].position == position ? &objects[at] : nullptr;
}

bool DirectLoader::TryFindObject(int32_t position, Object*& object) const {
    if (const ReadStream::LoadedObject* loaded = FindLoaded(position))
        object = loaded->object.Get();
    else if (const ReadStream::EarlierObject* earlier = FindAt(position, _stream.earlierObjects))
        object = earlier->object.Lock().Get();
    else
        return false;
    return true;
}

Object* DirectLoader::ReadObject(const TypeVersionInfo& declared, Object* existing) {
    const int32_t position = _reader.Position();
    const auto length = _reader.Read<int32_t>();
    Object* object = nullptr;
    if (length == -1) return object;
    if (length < -1 || WasRead(position)) {
        const int32_t reference = length < -1 ? length : Reader::PositionOf(position);
        if (!TryFindObject(Reader::PositionOf(reference), object)) Reader::RaiseInvalidReference(reference);
        if (length > 0) _reader.TakeBytes(static_cast<size_t>(length));
        return object;
    }
    Reader::Block block(_reader, length);
    const TypeVersionInfo& version = _reader.ReadTypeVersion(declared);
    if (!version.type || !version.type->IsHeldByRef()) RaiseUnassignable(declared, version);
    object = MakeObject(version, position, existing);
    block.Close();
    return object;
}

Object* DirectLoader::MakeObject(const TypeVersionInfo& version, int32_t position, Object* existing) {
    if (WasRead(position)) Reader::RaiseInvalidReference(Reader::PositionOf(position));
    const TypeHooks* hooks = FindHooks(version);
    const size_t index = _stream.objects.size();
    _stream.objects.push_back({position, {}});
    if (StretchOf(position) >= _firstObjects.size())
        _firstObjects.resize(StretchOf(position) + 1, static_cast<uint32_t>(index));
    if (hooks && hooks->postDeserializeRoot) _rootCalls.push_back({index, hooks});

    Object* object;
    if (hooks && hooks->load) {
        auto made = hooks->load(ReadParts(version)).As<Ref<Object>>();
        object = made.Get();
        if (!object) throw SerializationException("no valid constructor for type " + version.fullName);
        _stream.objects[index].object = std::move(made);
    } else {
        const bool keepsExisting = existing && &existing->GetType() == version.type;
        Ref<Object> made = keepsExisting ? RefTo(existing) : CreateObject(version, hooks);
        object = made.Get();
        _stream.objects[index].object = std::move(made);
        ReadData(version, object);
    }
    if (!hooks) return object;
    if (hooks->postDeserialize) hooks->postDeserialize(Place(*object));
    if (hooks->postDeserializeStream) _stream.callsAtEnd.push_back({RefTo(object), hooks});
    return object;
}

void DirectLoader::CallRootHooks() {
    for (const Call& call : _rootCalls)
        call.hooks->postDeserializeRoot(Place(*_stream.objects[call.objectIndex].object));
}

Value DirectLoader::ReadAnything() {
    const int32_t position = _reader.Position();
    const auto length = _reader.Read<int32_t>();
    Object* object = nullptr;
    if (length == -1) return {};
    if (length < -1) {
        if (TryFindObject(Reader::PositionOf(length), object)) return Value(RefTo(object));
        const TypeVersionInfo* untyped = FindUntyped(Reader::PositionOf(length));
        Reader::Detour detour(_reader, length);
        if (!untyped) return ReadAnything();
        Held held(*untyped->whole.storage);
        ReadStep(untyped->whole, held.Address());
        return held.Read();
    }
    if (WasRead(position) && TryFindObject(position, object)) {
        _reader.TakeBytes(static_cast<size_t>(length));
        return Value(RefTo(object));
    }
    Reader::Block block(_reader, length);
    const TypeVersionInfo& version = _reader.ReadTypeVersion(_context.ObjectTypeVersion());
    if (!version.type) RaiseUnassignable(_context.ObjectTypeVersion(), version);
    Value value;
    if (version.type->IsHeldByRef()) {
        value = Value(RefTo(MakeObject(version, position, nullptr)));
    } else {
        const Storage& storage = *version.type->ValueStorage();
        Held held(storage);
        ReadWithHooks(version, storage, held.Address());
        value = held.Read();
    }
    block.Close();
    return value;
}

// Reads a value that isn't held by a Ref, and calls the hooks of its type. The value's length and type must already
// have been read.
void DirectLoader::ReadWithHooks(const TypeVersionInfo& version, const Storage& storage, void* value) {
    const TypeHooks* hooks = FindHooks(version);
    if (hooks && hooks->load && !version.isCollection)
        storage.write(value, hooks->load(ReadParts(version)));
    else
        ReadData(version, value);
    if (hooks && hooks->postDeserialize) hooks->postDeserialize(Place(*version.type, value));
}

void DirectLoader::ReadData(const TypeVersionInfo& version, void* value) {
    if (version.isCollection) return ReadElements(version, value);
    if (version.isBuiltin || version.isEnum) return ReadStep(version.whole, value);
    for (const Step& step : version.steps) ReadStep(step, static_cast<uint8_t*>(value) + step.offset);
}

void DirectLoader::ReadStep(const Step& step, void* place) {
    switch (step.wire) {
    case Wire::Bool: *static_cast<bool*>(place) = _reader.ReadEncodedBool(); return;
    case Wire::Raw4: return _reader.ReadBytes(place, 4);
    case Wire::Raw8: return _reader.ReadBytes(place, 8);
    case Wire::Raw: return _reader.ReadBytes(place, step.size);
    case Wire::Coded:
        if (step.storage->elements) RememberUntyped(step);
        return step.coding->read(_reader, place);
    case Wire::Text: RememberUntyped(step); return _reader.ReadText(*static_cast<std::string*>(place));
    case Wire::Record:
    case Wire::Collection: return ReadBlock(step, place);
    case Wire::Optional: return ReadOptional(step, place);
    case Wire::Link: {
        Object* existing = step.keepsObject ? step.storage->ref->target(place) : nullptr;
        return step.storage->ref->set(place, ReadObject(*step.version, existing));
    }
    case Wire::WeakLink: return step.storage->ref->set(place, ReadObject(*step.version, nullptr));
    case Wire::Anything: *static_cast<Value*>(place) = ReadAnything(); return;
    case Wire::Property: return ReadProperty(step, place);
    case Wire::Unknown: break;
    }
    throw SerializationException("unable to find type handler for type " + step.storage->type->FullName());
}

void DirectLoader::ReadBlock(const Step& step, void* value) {
    const auto length = _reader.Read<int32_t>();
    if (length == -1) {
        if (step.version->isValueType) RaiseNull(*step.version);
        return step.storage->elements->clear(value);
    }
    if (length < -1) {
        Reader::Detour detour(_reader, length);
        return ReadBlock(step, value);
    }
    Reader::Block block(_reader, length);
    const TypeVersionInfo& version = _reader.ReadTypeVersion(*step.version);
    if (&version != step.version) RaiseUnassignable(*step.version, version);
    ReadWithHooks(version, *step.storage, value);
    block.Close();
}

void DirectLoader::ReadOptional(const Step& step, void* optional) {
    const OptionalAccess& access = *step.storage->optional;
    if (_reader.Peek<int32_t>() == -1) {
        _reader.TakeBytes(sizeof(int32_t));
        return access.reset(optional);
    }
    // Strings and lists can be null themselves, so an optional one has no additional block.
    if (!step.version->isValueType) return ReadStep(*step.content, access.emplace(optional));
    const auto length = _reader.Read<int32_t>();
    if (length < -1) {
        Reader::Detour detour(_reader, length);
        return ReadOptional(step, optional);
    }
    Reader::Block block(_reader, length);
    const TypeVersionInfo& version = _reader.ReadTypeVersion(*step.version);
    if (&version != step.version) RaiseUnassignable(*step.version, version);
    ReadStep(*step.content, access.emplace(optional));
    block.Close();
}

void DirectLoader::ReadProperty(const Step& step, void* instance) {
    Held held(*step.storage);
    ReadStep(*step.content, held.Address());
    step.property->Write(Place(*step.property->declaringType, instance), held.Read());
}

// Returns the minimum size of a serialized value in bytes.
size_t SmallestSize(const Step& step) {
    switch (step.wire) {
    case Wire::Raw: return step.size;
    case Wire::Raw8: return 8;
    case Wire::Coded: return 1;
    default: return 4;
    }
}

void DirectLoader::ReadElements(const TypeVersionInfo& version, void* collection) {
    const Storage& storage = *version.whole.storage;
    const ElementAccess& access = *storage.elements;
    access.clear(collection);
    const auto count = static_cast<size_t>(std::max(_reader.Read<int32_t>(), 0));
    const Step& element = version.steps[0];
    const size_t max =
        element.wire == Wire::Bool ? _reader.Remaining() * 8 : _reader.Remaining() / SmallestSize(element);
    if (count > max) throw SerializationException("a collection has more elements than there is data for");
    if (access.first) return ReadList(element, storage, collection, count);

    for (size_t i = 0; i < count; ++i) {
        Held key(*access.element);
        if (!access.value) {
            ReadStep(element, key.Address());
            access.add(collection, key.Address(), nullptr);
            continue;
        }
        Held value(*access.value);
        Reader::Block pair(_reader, _reader.Read<int32_t>());
        if (const TypeVersionInfo& stored = _reader.ReadTypeVersion(*version.element); &stored != version.element)
            RaiseUnassignable(*version.element, stored);
        ReadStep(element, key.Address());
        ReadStep(version.steps[1], value.Address());
        pair.Close();
        access.add(collection, key.Address(), value.Address());
    }
}

void DirectLoader::ReadList(const Step& element, const Storage& list, void* at, size_t count) {
    const size_t size = element.storage->size;
    auto address = [&](size_t index) { return static_cast<uint8_t*>(list.elements->first(at)) + index * size; };
    if (element.wire == Wire::Raw4 || element.wire == Wire::Raw8 || element.wire == Wire::Raw) {
        list.resize(at, count);
        return count ? _reader.ReadBytes(address(0), count * size) : void();
    }
    // Grows the list while elements are read, so that a short message can't cause a huge allocation.
    for (size_t filled = 0; filled < count;) {
        const size_t newCount = std::min(count, std::max(filled * 2, _reader.Remaining() * 4 / size + 1));
        list.resize(at, newCount);
        for (uint8_t* place = address(filled); filled < newCount; ++filled, place += size) ReadStep(element, place);
    }
}

LoadObject DirectLoader::ReadParts(const TypeVersionInfo& version) {
    std::vector<Value> parts;
    parts.reserve(version.steps.size());
    for (const Step& step : version.steps) {
        Held held(*step.storage);
        ReadStep(step.wire == Wire::Property ? *step.content : step, held.Address());
        parts.push_back(held.Read());
    }
    return {version, std::move(parts)};
}

} // namespace

Value LoadDirectly(Reader& reader) {
    DirectLoader loader(reader);
    Value value = loader.ReadAnything();
    loader.CallRootHooks();
    return value;
}

} // namespace Qz::Serialization
