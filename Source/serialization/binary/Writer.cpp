#include "serialization/binary/Writer.h"

#include "runtime/text/Utf.h"
#include "serialization/binary/Nesting.h"
#include "serialization/binary/SharedForms.h"
#include "serialization/versions/Held.h"

namespace Qz::Serialization {

// A value that is written with its length in front. Booleans share bytes only within the same block.
class Writer::Block {
public:
    explicit Block(Writer& writer) : _writer(writer), _start(writer.Position()) {
        CheckNestingDepth(writer._depth);
        writer.Write<int32_t>(0);
        ++writer._depth;
        _boolCount = std::exchange(writer._boolCount, 0);
        _boolPosition = writer._boolPosition;
    }
    ~Block() {
        --_writer._depth;
        _writer._boolCount = _boolCount;
        _writer._boolPosition = _boolPosition;
    }
    void Close() {
        const auto length = static_cast<int32_t>(_writer.Position() - _start - sizeof(int32_t));
        std::memcpy(_writer._bytes.get() + _start, &length, sizeof length);
    }

private:
    Writer& _writer;
    size_t _start;
    size_t _boolPosition;
    uint32_t _boolCount;
};

void Writer::Grow(size_t size) {
    const size_t position = Position();
    if (position + size > INT32_MAX)
        throw InvalidOperationException("streams use 32-bit integers for indexing and cannot work with larger arrays");
    const size_t capacity = std::max({position + size, position * 2, size_t{256}});
    // realloc can move large blocks without copying them.
    auto* moved = static_cast<uint8_t*>(std::realloc(_bytes.get(), capacity));
    if (!moved) throw std::bad_alloc();
    static_cast<void>(_bytes.release());
    _bytes.reset(moved);
    _at = moved + position;
    _end = moved + capacity;
}

void Writer::ResetReferenceTracking() {
    _objects.Clear();
    _texts.Clear();
    _typeNames.Clear();
    _blocks.clear();
    _owned.reset();
}

void Writer::Reset() {
    ResetReferenceTracking();
    _at = _bytes.get();
    _boolCount = 0;
}

void Writer::WriteEncodedBool(bool value) {
    if (_boolCount == 0) {
        _boolPosition = Position();
        Write<uint8_t>(value);
    } else if (value) {
        _bytes[_boolPosition] |= static_cast<uint8_t>(1u << _boolCount);
    }
    _boolCount = (_boolCount + 1) % 8;
}

void Writer::Write7BitEncoded(uint64_t value) {
    for (; value > 0x7F; value >>= 7) Write<uint8_t>(static_cast<uint8_t>(value) | 0x80);
    Write<uint8_t>(static_cast<uint8_t>(value));
}

void Writer::Write7BitEncoded(int64_t value) {
    for (const int64_t sign = value >> 63; value >> 6 != sign; value >>= 7)
        Write<uint8_t>((static_cast<uint8_t>(value) & 0x7F) | 0x80);
    Write<uint8_t>(static_cast<uint8_t>(value) & 0x7F);
}

int32_t Writer::FindOrAddText(std::string_view text) {
    int32_t& known = _texts.Find(HashIndex::Spread(HashOf(text)), [&](int32_t position) {
        const std::span<const uint8_t> written = Bytes().subspan(static_cast<size_t>(position));
        // A string is stored as its length in UTF-16 units, its length in bytes, and the bytes.
        const uint8_t* at = written.data() + SizeOfHeader(written, TypeOf<std::string>()) + sizeof(int32_t);
        size_t length = text.size();
        for (; length > 0x7F; length >>= 7)
            if (*at++ != (static_cast<uint8_t>(length) | 0x80)) return false;
        return *at++ == length && static_cast<size_t>(_at - at) >= text.size() &&
               std::memcmp(at, text.data(), text.size()) == 0;
    });
    if (known >= 0) return known;
    known = static_cast<int32_t>(Position());
    return ObjectTable::cNone;
}

void Writer::WriteNewText(std::string_view text) {
    Write<int32_t>(CountUtf16(text));
    if (text.empty()) return;
    Write7BitEncoded(uint64_t{text.size()});
    WriteRaw(text.data(), text.size());
}

void Writer::WriteText(std::string_view text) {
    const int32_t known = text.empty() ? ObjectTable::cNone : FindOrAddText(text);
    if (known >= 0) return Write<int32_t>(ReferenceTo(known));
    WriteNewText(text);
}

void Writer::WriteTypeName(const Type& type) {
    const auto position = static_cast<int32_t>(Position());
    if (const int32_t* known = _typeNames.Find(&type)) return Write<int32_t>(ReferenceTo(*known));
    _typeNames.Add(&type, position);
    WriteNewText(type.FullName());
}

// Writes a string for a member that may hold any value. The string is shared like an object: later references lead to
// the whole block.
void Writer::SerializeTextValue(std::string_view text) {
    const int32_t known = text.empty() ? ObjectTable::cNone : FindOrAddText(text);
    if (known >= 0) return Write<int32_t>(ReferenceTo(known));
    Block block(*this);
    Write<int32_t>(_context.VersionOf(TypeOf<std::string>()).typeID);
    WriteNewText(text);
    block.Close();
}

void Writer::SerializeAnything(const ValueView& value) {
    if (value.IsEmpty()) return Write<int32_t>(-1);
    const TypeVersionInfo& object = _context.ObjectTypeVersion();
    if (value.GetType().IsHeldByRef())
        return SerializeObject(object, static_cast<Object*>(const_cast<void*>(value.Address())), ReferenceType::Normal);
    if (value.Is<std::string>()) return SerializeTextValue(value.As<std::string>());
    WriteBlock(object, _context.VersionOf(value.GetType()), value.Address());
}

void Writer::SerializeObject(const TypeVersionInfo& declared, Object* object, ReferenceType type) {
    if (!object) return Write<int32_t>(-1);
    if (type == ReferenceType::Weak && (_findsOwned || (_owned && !_owned->contains(object))))
        return Write<int32_t>(-1);
    const int32_t known = _objects.FindOrAdd(*object, static_cast<int32_t>(Position()));
    if (known >= 0) return Write<int32_t>(ReferenceTo(known));
    WriteBlock(declared, _context.VersionOf(object->GetType()), object);
}

void Writer::WriteBlock(const TypeVersionInfo& declared, const TypeVersionInfo& version, const void* value) {
    const size_t start = Position(), objects = _objects.Entries().size();
    Block block(*this);
    if (&declared == &version)
        Write<int32_t>(version.typeID);
    else
        WriteRaw(version.header.data(), version.header.size());
    SerializeData(version, value);
    block.Close();
    if (_optimizes) ReplaceRepeatedBlock(start, objects, declared.typeID);
}

void Writer::SerializeData(const TypeVersionInfo& version, const void* value) {
    if (const TypeHooks* hooks = _context.HooksOf(*version.record)) {
        if (hooks->preSerialize) hooks->preSerialize(Place(*version.type, const_cast<void*>(value)));
        if (hooks->write) return hooks->write(version, *this, ValueView(*version.type, value));
    }
    if (version.isCollection) return WriteElements(version, value);
    if (version.isBuiltin || version.isEnum) return WriteStep(version.whole, value);
    for (const Step& step : version.steps) WriteStep(step, static_cast<const uint8_t*>(value) + step.offset);
}

void Writer::WriteOtherStep(const Step& step, const void* value) {
    switch (step.wire) {
    case Wire::Raw: return WriteRaw(value, step.size);
    case Wire::Coded: return step.coding->write(*this, value);
    case Wire::Text: return WriteText(*static_cast<const std::string*>(value));
    case Wire::Record:
    case Wire::Collection: return WriteBlock(*step.version, *step.version, value);
    case Wire::Optional: return WriteOptional(step, value);
    case Wire::Link: return SerializeObject(*step.version, step.storage->ref->target(value), ReferenceType::Normal);
    case Wire::WeakLink: return SerializeObject(*step.version, step.storage->ref->target(value), ReferenceType::Weak);
    case Wire::Anything: return SerializeAnything(*static_cast<const Value*>(value));
    case Wire::Property: return WriteProperty(step, value);
    default: break;
    }
    throw SerializationException("unable to find type handler for type " + step.storage->type->FullName());
}

void Writer::WriteElements(const TypeVersionInfo& version, const void* collection) {
    const ElementAccess& access = *version.whole.storage->elements;
    const size_t count = access.count(collection);
    Write<int32_t>(static_cast<int32_t>(count));
    const Step& element = version.steps[0];
    if (access.first) {
        const auto* at = static_cast<const uint8_t*>(access.first(const_cast<void*>(collection)));
        if (element.wire == Wire::Raw4 || element.wire == Wire::Raw8 || element.wire == Wire::Raw)
            return count ? WriteRaw(at, count * element.storage->size) : void();
        for (size_t i = 0; i < count; ++i, at += element.storage->size) WriteStep(element, at);
        return;
    }

    struct Walk {
        Writer& writer;
        const TypeVersionInfo& version;
        size_t left;
    } walk{*this, version, count};
    access.walk(collection, &walk, [](void* context, const void* key, const void* value) {
        Walk& walk = *static_cast<Walk*>(context);
        --walk.left;
        if (!value) return walk.writer.WriteStep(walk.version.steps[0], key);
        Block pair(walk.writer);
        walk.writer.Write<int32_t>(walk.version.element->typeID);
        walk.writer.WriteStep(walk.version.steps[0], key);
        walk.writer.WriteStep(walk.version.steps[1], value);
        pair.Close();
    });
    if (walk.left != 0) throw SerializationException("incorrect number of items in collection");
}

void Writer::WriteOptional(const Step& step, const void* optional) {
    const void* content = step.storage->optional->find(optional);
    if (!content) return Write<int32_t>(-1);
    if (!step.version->isValueType)
        return WriteStep(*step.content, content); // strings and lists can be null themselves
    Block block(*this);
    Write<int32_t>(step.version->typeID);
    WriteStep(*step.content, content);
    block.Close();
}

void Writer::WriteProperty(const Step& step, const void* instance) {
    const Value value = step.property->Read(Place(*step.property->declaringType, const_cast<void*>(instance)));
    Held held(*step.storage);
    step.storage->write(held.Address(), value);
    WriteStep(*step.content, held.Address());
}

void Writer::TrackReferences(const Value& root) {
    Writer finder(_context);
    finder._findsOwned = true;
    finder.Serialize(root);
    _owned.emplace();
    for (const ObjectTable::Entry& entry : finder._objects.Entries()) _owned->insert(entry.object);
}

// Replaces the block with a reference if the same bytes were written before. Objects in the block get the corresponding
// positions in the earlier bytes. Strings need no new positions: each is written in full only once, so a block that
// contains one is never a repetition.
void Writer::ReplaceRepeatedBlock(size_t start, size_t objectsBefore, int32_t declaredID) {
    const size_t length = Position() - start;
    const std::string_view block(reinterpret_cast<const char*>(_bytes.get() + start), length);
    // The declared type is part of the key, because the meaning of the bytes depends on it.
    const uint64_t key = static_cast<uint64_t>(HashOf(block)) << 32 ^ static_cast<uint32_t>(declaredID);
    for (auto [twin, end] = _blocks.equal_range(key); twin != end; ++twin) {
        const size_t first = twin->second.first;
        if (twin->second.second != length || std::memcmp(_bytes.get() + first, block.data(), length) != 0) continue;

        // - 1, because the block's own object was added before `objectsBefore` was counted.
        std::span entries = std::span(_objects.Entries()).subspan(objectsBefore - (objectsBefore > 0));
        for (ObjectTable::Entry& entry : entries)
            if (entry.position >= static_cast<int32_t>(start)) entry.position -= static_cast<int32_t>(start - first);
        std::erase_if(_blocks, [&](const auto& known) { return known.second.first >= start; });
        _at = _bytes.get() + start;
        return Write<int32_t>(ReferenceTo(static_cast<int32_t>(first)));
    }
    _blocks.emplace(key, std::pair(start, length));
}

} // namespace Qz::Serialization
