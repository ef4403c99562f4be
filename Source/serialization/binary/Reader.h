#pragma once
// Deserializes values that a Writer has written. The data may come from an untrusted source.
//
//     Reader reader(context, std::move(bytes));
//     Ref<Player> player = reader.Deserialize<Ref<Player>>();    // the next value; throws if the type doesn't match
//     reader.Close();                                            // calls the postDeserializeStream hooks
//
// Deserialize() is safe for arbitrary data: it returns a value, or throws and discards all objects that it has created.
// Exceptions contain the data of the value as "encoded_data". An object that is only referenced weakly is destroyed as
// soon as the whole value has been read.
//
// The functions that read single numbers are for types with custom serialization code. A reader that was created from
// another one reads part of the same data. Its positions are still relative to the start of the whole data.
#include "serialization/binary/SerializationContext.h"

#include <cstring>

namespace Qz::Serialization {

// State shared by all readers of the same data.
struct ReadStream {
    struct LoadedObject {
        int32_t position;
        Ref<Object> object;
    };
    struct EarlierObject {
        int32_t position;
        WeakRef<Object> object;
    };
    struct Untyped {
        int32_t position;
        const TypeVersionInfo* version;
    };
    struct Call {
        Ref<Object> object;
        const TypeHooks* hooks;
    };

    std::vector<uint8_t> bytes;
    std::vector<int32_t> roots;                // start positions of all root values, including the current one
    std::vector<LoadedObject> objects;         // objects of the current root value, sorted by position
    std::vector<EarlierObject> earlierObjects; // objects of earlier root values, sorted by position
    std::vector<Untyped> untyped;              // strings and arrays stored without a type; only for direct loads
    std::vector<Call> callsAtEnd;
    size_t rereadSize = 0; // memory used by values that were read repeatedly (see Detour)
};

class Reader {
public:
    Reader(SerializationContext& context, std::vector<uint8_t> bytes);
    // Creates a reader for the next `size` bytes of `parent`, and advances `parent` past them.
    Reader(Reader& parent, int32_t size);

    template<class T> T Deserialize() {
        constexpr bool cCanBeNull =
            Detail::IsRefLike<T>::value || Detail::IsOptional<T>::value || std::same_as<T, Value>;
        const int32_t position = Position();
        Value value = DeserializeAnything();
        try {
            if (!cCanBeNull && value.IsEmpty())
                throw SerializationException("unable to cast null to type " + TypeOf<T>().FullName());
            if constexpr (!std::same_as<T, Value>) RequireType(value, TypeOf<T>());
            return T(value.As<T>());
        } catch (Exception& failure) {
            AddEncodedData(failure, position);
            throw;
        }
    }
    // Returns the type version of the next value without reading the value. Returns null if the value is null or a
    // reference.
    const TypeVersionInfo* PeekVersion() const;
    // Reads the next value as if it had been written in this version. Direct loads ignore the version.
    Value DeserializeAs(const TypeVersionInfo& version);
    void Close();
    // Forgets all values that were read so far. The next values must not refer to them.
    void ResetCache();

    SerializationContext& Context() const noexcept { return *_context; }
    ReadStream& Stream() const noexcept { return *_stream; }
    int32_t Position() const noexcept { return static_cast<int32_t>(_at - _stream->bytes.data()); }
    size_t Remaining() const noexcept { return static_cast<size_t>(_end - _at); }

    template<class T>
        requires std::is_arithmetic_v<T> || std::is_enum_v<T>
    T Read() {
        T value;
        std::memcpy(&value, TakeBytes(sizeof value), sizeof value);
        return value;
    }
    template<class T> T Peek() {
        T value = Read<T>();
        _at -= sizeof value;
        return value;
    }
    void ReadBytes(void* to, size_t size) { std::memcpy(to, TakeBytes(size), size); }
    const uint8_t* TakeBytes(size_t size) {
        if (Remaining() < size) [[unlikely]]
            RaiseEnd();
        return std::exchange(_at, _at + size);
    }
    bool ReadEncodedBool();
    uint32_t Read7BitEncodedUInt32() { return static_cast<uint32_t>(Read7Bit(32, false)); }
    uint64_t Read7BitEncodedUInt64() { return Read7Bit(64, false); }
    int32_t Read7BitEncodedInt32() { return static_cast<int32_t>(Read7Bit(32, true)); }
    int64_t Read7BitEncodedInt64() { return static_cast<int64_t>(Read7Bit(64, true)); }
    void ReadText(std::string& text); // null becomes an empty string

    // Reads the type at the start of a block: just an id if it is the declared type, and a full description otherwise.
    const TypeVersionInfo& ReadTypeVersion(const TypeVersionInfo& declared);

    // Restricts the reader to one value, the next `length` bytes, until the Block is destroyed. Booleans share bytes
    // only within the same block.
    class Block {
    public:
        Block(Reader& reader, int32_t length);
        ~Block();
        Block(const Block&) = delete;
        void Close(); // throws if there is unread data

    private:
        Reader& _reader;
        const uint8_t* _end;
        uint32_t _bools;
    };
    // Moves the reader to the target of `reference` until the Detour is destroyed. Values other than shared objects are
    // read again for each reference to them. The constructor throws if this exceeds the limit.
    class Detour {
    public:
        Detour(Reader& reader, int32_t reference, bool isPlain = false);
        ~Detour();
        Detour(const Detour&) = delete;

    private:
        Reader& _reader;
        const uint8_t* _at;
        const uint8_t* _end;
        uint32_t _bools;
        const uint8_t* _start;
        bool _isPlain;
    };

    // Reads the length of a string or array during a Detour to it. Accepts both forms in which it may be stored
    // (SharedForms.h).
    int32_t ReadSharedLength(const Type& type, int32_t reference);

    static int32_t PositionOf(int32_t reference) noexcept { return -reference - 2; } // also converts positions back
    [[noreturn]] static void RaiseInvalidReference(int32_t reference);

private:
    Value DeserializeAnything(const TypeVersionInfo* version = nullptr);
    void RequireType(const Value& value, const Type& wanted) const;
    void AddEncodedData(Exception& failure, int32_t position) const;
    const TypeVersionInfo& ReadVersionOf(int32_t typeID, int32_t depth);
    uint64_t Read7Bit(int32_t width, bool isSigned);
    [[noreturn]] void RaiseEnd() const;

    SerializationContext* _context;
    std::shared_ptr<ReadStream> _stream;
    const uint8_t* _at;
    const uint8_t* _end;
    uint32_t _bools = 0; // unread bits of the current byte of booleans, below a 1 that marks the end
    int32_t _depth = 0;
};

} // namespace Qz::Serialization
