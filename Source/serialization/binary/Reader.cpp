#include "serialization/binary/Reader.h"

#include "runtime/io/Base64.h"
#include "serialization/binary/DirectLoader.h"
#include "serialization/binary/Nesting.h"
#include "serialization/binary/SharedForms.h"
#include "serialization/tree/LoadTree.h"
#include "serialization/versions/GenericVersions.h"
#include "serialization/versions/TypeNames.h"

namespace Qz::Serialization {

// Limits how much data may be read repeatedly because of references: a fixed amount, plus an amount for each received
// byte. Otherwise, a short message full of references could exhaust the memory. With
// SerializationContext::limitsReferences, `maxRereadSize` is the limit instead.
static constexpr size_t cMaxRereadSize = 1 << 20, cMaxRereadSizePerByte = 256;
// Upper bound for how much larger lists and records are in memory than in serialized form. Strings and arrays don't
// grow.
static constexpr size_t cGrowth = 8;

Reader::Reader(SerializationContext& context, std::vector<uint8_t> bytes)
    : _context(&context), _stream(std::make_shared<ReadStream>()) {
    if (bytes.size() > INT32_MAX)
        throw InvalidOperationException("streams use 32-bit integers for indexing and cannot work with larger arrays");
    _stream->bytes = std::move(bytes);
    _at = _stream->bytes.data();
    _end = _at + _stream->bytes.size();
}

Reader::Reader(Reader& parent, int32_t size)
    : _context(parent._context), _stream(parent._stream), _at(parent.TakeBytes(static_cast<size_t>(std::max(size, 0)))),
      _end(parent._at), _depth(parent._depth + 1) {}

Value Reader::DeserializeAs(const TypeVersionInfo& version) { return DeserializeAnything(&version); }

Value Reader::DeserializeAnything(const TypeVersionInfo* version) {
    if (_context->isReading)
        throw SerializationException(
            "unable to start deserialization with another deserialization already in progress");
    struct Run {
        Reader& reader;
        ~Run() {
            reader._context->isReading = false;
            reader._stream->objects.clear();
        }
    } run{*this};
    _context->isReading = true;
    const int32_t position = Position();
    _stream->roots.push_back(position);
    try {
        Value value = _context->directLoad ? LoadDirectly(*this) : LoadThroughTree(*this, version);
        if (Remaining() > 0)
            for (const ReadStream::LoadedObject& loaded : _stream->objects)
                _stream->earlierObjects.push_back({loaded.position, loaded.object});
        return value;
    } catch (Exception& failure) {
        AddEncodedData(failure, position);
        throw;
    }
}

const TypeVersionInfo* Reader::PeekVersion() const {
    Reader ahead = *this;
    return ahead.Read<int32_t>() < 0 ? nullptr : &ahead.ReadTypeVersion(_context->ObjectTypeVersion());
}

void Reader::RequireType(const Value& value, const Type& wanted) const {
    if (_context->directLoad || value.IsEmpty() || value.GetType().IsA(wanted))
        return; // after a direct load, Value::As() checks the type
    throw SerializationException("invalid cast: unable to assign type " + wanted.FullName() + " from type " +
                                 value.GetType().FullName());
}

void Reader::AddEncodedData(Exception& failure, int32_t position) const {
    const std::span<const uint8_t> bytes = std::span(_stream->bytes).subspan(static_cast<size_t>(position));
    int32_t length = 0;
    if (bytes.size() >= sizeof length) std::memcpy(&length, bytes.data(), sizeof length);
    const size_t size = std::min(bytes.size(), sizeof length + static_cast<size_t>(std::max(length, 0)));
    const bool isShort = size / 3 * 4 <= static_cast<size_t>(_context->maxExceptionDataSize);
    if (!isShort && !_context->handleLargeExceptionData) return;
    std::string encoded = EncodeBase64(bytes.first(size));
    if (encoded.size() <= static_cast<size_t>(_context->maxExceptionDataSize))
        failure.Data()["encoded_data"] = std::move(encoded);
    else if (_context->handleLargeExceptionData)
        _context->handleLargeExceptionData({{"exception", failure.Message()}, {"encoded_data", std::move(encoded)}});
}

void Reader::Close() {
    std::vector<ReadStream::Call> calls = std::move(_stream->callsAtEnd);
    _stream->callsAtEnd.clear();
    for (const ReadStream::Call& call : calls) call.hooks->postDeserializeStream(Place(*call.object));
}

void Reader::ResetCache() {
    _stream->earlierObjects.clear();
    _stream->roots.clear();
    _stream->untyped.clear();
}

void Reader::RaiseEnd() const {
    if (_end == _stream->bytes.data() + _stream->bytes.size()) throw EndOfStreamException();
    throw SerializationException("read outside the bounds of the segment");
}

void Reader::RaiseInvalidReference(int32_t reference) {
    throw SerializationException("invalid reference id " + std::to_string(reference) +
                                 " (pos: " + std::to_string(PositionOf(reference)));
}

bool Reader::ReadEncodedBool() {
    if (_bools <= 1) _bools = Read<uint8_t>() | 0x100u;
    const bool value = _bools & 1;
    _bools >>= 1;
    return value;
}

uint64_t Reader::Read7Bit(int32_t width, bool isSigned) {
    uint64_t value = 0;
    for (int32_t shift = 0; shift < width; shift += 7) {
        const auto byte = Read<uint8_t>();
        value |= static_cast<uint64_t>(byte & 0x7F) << shift;
        if (byte & 0x80) continue;
        if (isSigned && (byte & 0x40) && shift + 7 < 64) value |= ~uint64_t{0} << (shift + 7);
        return value;
    }
    throw FormatException(std::string("invalid 7bit ") + (isSigned ? "int" : "uint") + std::to_string(width));
}

void Reader::ReadText(std::string& text) {
    const auto units = Read<int32_t>();
    if (units < -1) {
        Detour detour(*this, units, true);
        if (ReadSharedLength(TypeOf<std::string>(), units) == 0) return text.clear();
        const uint32_t size = Read7BitEncodedUInt32();
        text.assign(reinterpret_cast<const char*>(TakeBytes(size)), size);
    } else if (units > 0) {
        uint32_t size = Read<uint8_t>();
        if (size > 0x7F) {
            --_at;
            size = Read7BitEncodedUInt32();
        }
        text.assign(reinterpret_cast<const char*>(TakeBytes(size)), size);
    } else {
        text.clear();
    }
}

int32_t Reader::ReadSharedLength(const Type& type, int32_t reference) {
    TakeBytes(SizeOfHeader({_at, Remaining()}, type));
    const auto length = Read<int32_t>();
    if (length < 0) RaiseInvalidReference(reference);
    return length;
}

Reader::Block::Block(Reader& reader, int32_t length)
    : _reader(reader), _end(reader._end), _bools(std::exchange(reader._bools, 0)) {
    if (length < 0 || static_cast<size_t>(length) > reader.Remaining()) reader.RaiseEnd();
    CheckNestingDepth(reader._depth);
    ++reader._depth;
    reader._end = reader._at + length;
}

Reader::Block::~Block() {
    --_reader._depth;
    _reader._end = _end;
    _reader._bools = _bools;
}

void Reader::Block::Close() {
    if (_reader._at != _reader._end)
        throw SerializationException("unused serialization data in direct load at position " +
                                     std::to_string(_reader.Position()));
}

Reader::Detour::Detour(Reader& reader, int32_t reference, bool isPlain)
    : _reader(reader), _at(reader._at), _end(reader._end), _bools(std::exchange(reader._bools, 0)), _isPlain(isPlain) {
    // The target must end before the reference begins.
    const auto behind = static_cast<size_t>(reader.Position()) - sizeof reference;
    const auto position = static_cast<size_t>(PositionOf(reference));
    if (position + sizeof reference > behind) RaiseInvalidReference(reference);
    const ReadStream& stream = *reader._stream;
    const size_t most = reader._context->limitsReferences
                            ? reader._context->maxRereadSize
                            : cMaxRereadSize + cMaxRereadSizePerByte * stream.bytes.size();
    if (stream.rereadSize > most) throw SerializationException("too many values refer to the same data");
    _start = stream.bytes.data() + position;
    int32_t first;
    std::memcpy(&first, _start, sizeof first);
    if (first < -1) RaiseInvalidReference(reference); // a reference can't lead to another reference
    reader._at = _start;
    reader._end = reader._stream->bytes.data() + behind;
}

Reader::Detour::~Detour() {
    _reader._stream->rereadSize += static_cast<size_t>(_reader._at - _start) * (_isPlain ? 1 : cGrowth);
    _reader._at = _at;
    _reader._end = _end;
    _reader._bools = _bools;
}

const TypeVersionInfo& Reader::ReadTypeVersion(const TypeVersionInfo& declared) {
    const auto typeID = Read<int32_t>();
    return typeID == declared.typeID ? declared : ReadVersionOf(typeID, 0);
}

const TypeVersionInfo& Reader::ReadVersionOf(int32_t typeID, int32_t depth) {
    if (depth > 64) throw SerializationException("the parameters of a type are nested too deeply");
    if (typeID == TypeNames::cArray)
        return TypeRegistry::ArrayVersion(ReadVersionOf(Read<int32_t>(), depth + 1), _context->limitsReferences);
    const TypeRecord* record = _context->RecordOf(typeID);
    if (!record) throw SerializedVersionNotFoundException("no handler found for type " + std::to_string(typeID));
    if (record->current && record->current->isBuiltin) return *record->current;
    // The block was written for a member that is declared as this list or array type. Such a block only contains the id
    // of the whole type, without a version or type arguments. A member that may hold any value can still refer to it.
    if (_context->directLoad && record->current && record->current->isCollection &&
        !record->current->isGenericDefinition)
        return *record->current;

    const auto number = Read<int32_t>();
    const TypeVersionInfo* version = record->current;
    if (!_context->directLoad && !_context->onlyAllowCurrentVersion)
        version = &record->GetVersion(number);
    else if (!version)
        throw SerializedVersionNotCurrentException("type " + record->fullName +
                                                   " no longer has a current version; unable to read data serialized "
                                                   "at version " +
                                                   std::to_string(number));
    else if (version->version != number)
        throw SerializedVersionNotCurrentException("type " + record->fullName + " version " + std::to_string(number) +
                                                   " does not match the current version of " +
                                                   std::to_string(version->version));
    if (!version->isGenericDefinition) return *version;

    std::vector<const TypeVersionInfo*> parameters;
    for (size_t i = 0; i < version->parameters.size(); ++i)
        parameters.push_back(&ReadVersionOf(Read<int32_t>(), depth + 1));
    return TypeRegistry::InstanceVersion(*version, parameters, _context->limitsReferences);
}

} // namespace Qz::Serialization
