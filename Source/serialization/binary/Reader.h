#pragma once
// Reads the values that a Writer has written. The bytes may come from an untrusted source.
//
//     Reader reader(context, std::move(bytes));
//     Ref<Player> player = reader.Deserialize<Ref<Player>>();    // the next value; throws if it has another type
//     reader.Close();                                            // calls the types' hooks for the end of the stream
//
// Whatever the bytes contain, a call returns a value or throws. If it throws, the objects that it has created are
// dropped. An object with only weak references to it is destroyed as soon as the whole value has been read. Exceptions
// carry the bytes of the value as "encoded_data".
//
// The functions that read single numbers are for types that read their data with their own code. A reader that was
// created from another one reads a part of the same bytes; its positions are counted from the beginning of all bytes.
#include "serialization/binary/SerializationContext.h"

#include <cstring>

namespace Qz::Serialization {

// The state that all readers of the same bytes share.
struct ReadStream {
    struct Loaded {
        int32_t position;
        Ref<Object> object;
    };
    struct Earlier {
        int32_t position;
        WeakRef<Object> object;
    };
    struct Bare {
        int32_t position;
        const TypeVersionInfo* version;
    };
    struct Call {
        Ref<Object> object;
        const TypeHooks* hooks;
    };

    std::vector<uint8_t> bytes;
    std::vector<int32_t> roots;   // the start of each root value, including the one that is being read
    std::vector<Loaded> objects;  // the objects of the value that is being read, by position
    std::vector<Earlier> earlier; // the objects of earlier root values
    std::vector<Bare> bare;       // strings and arrays that a direct load has read, and that have no type in front
    std::vector<Call> callsAtEnd;
    size_t unfolded = 0; // how much was read again because of references: see Detour
};

class Reader {
public:
    Reader(SerializationContext& context, std::vector<uint8_t> bytes);
    // Reads the next `size` bytes of `parent`, which moves past them.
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
            AddData(failure, position);
            throw;
        }
    }
    // The version with which the next value is stored. Null if the value is null or a reference.
    const TypeVersionInfo* PeekVersion() const;
    // Reads the next value as if it was stored with this version. Not for direct loads.
    Value DeserializeAs(const TypeVersionInfo& version);
    void Close();
    // Forgets the values that were read. Call this if the next values don't refer to them.
    void ResetCache();

    SerializationContext& Context() const noexcept { return *_context; }
    ReadStream& Stream() const noexcept { return *_stream; }
    int32_t Position() const noexcept { return static_cast<int32_t>(_at - _stream->bytes.data()); }
    size_t Remaining() const noexcept { return static_cast<size_t>(_end - _at); }

    template<class T>
        requires std::is_arithmetic_v<T> || std::is_enum_v<T>
    T Read() {
        T value;
        std::memcpy(&value, Take(sizeof value), sizeof value);
        return value;
    }
    template<class T> T Peek() {
        T value = Read<T>();
        _at -= sizeof value;
        return value;
    }
    void ReadBytes(void* to, size_t size) { std::memcpy(to, Take(size), size); }
    const uint8_t* Take(size_t size) {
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

    // Reads the type at the beginning of a block: the id of the declared type, or the full description of another one.
    const TypeVersionInfo& ReadTypeVersion(const TypeVersionInfo& declared);

    // Limits the reader to the next `length` bytes, which are one value, until the Block is destroyed. The booleans of
    // a block share bytes with each other and with no others.
    class Block {
    public:
        Block(Reader& reader, int32_t length);
        ~Block();
        Block(const Block&) = delete;
        void Close(); // throws unless everything was read

    private:
        Reader& _reader;
        const uint8_t* _end;
        uint32_t _bools;
    };
    // Moves the reader back to the target of `reference` until the Detour is destroyed. Values that aren't shared
    // objects are read again there for each reference to them; if that becomes too much, the constructor throws.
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

    // Reads the length of a string or an array, during a detour to it. It may be stored in either form: see
    // SharedForms.h.
    int32_t ReadSharedLength(const Type& type, int32_t reference);

    static int32_t PositionOf(int32_t reference) noexcept { return -reference - 2; } // its own inverse
    [[noreturn]] static void RaiseInvalidReference(int32_t reference);

private:
    Value DeserializeAnything(const TypeVersionInfo* version = nullptr);
    void RequireType(const Value& value, const Type& wanted) const;
    void AddData(Exception& failure, int32_t position) const;
    const TypeVersionInfo& ReadNamedVersion(int32_t typeID, int32_t depth);
    uint64_t Read7Bit(int32_t width, bool isSigned);
    [[noreturn]] void RaiseEnd() const;

    SerializationContext* _context;
    std::shared_ptr<ReadStream> _stream;
    const uint8_t* _at;
    const uint8_t* _end;
    uint32_t _bools = 0; // the unread bits of the current byte of booleans, with a 1 above them that marks their end
    int32_t _depth = 0;
};

} // namespace Qz::Serialization
