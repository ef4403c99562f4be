#pragma once
// Reads what Writer.h writes, from bytes that nobody vouches for.
//
//     Reader reader(context, std::move(bytes));
//     Ref<Player> player = reader.Deserialize<Ref<Player>>();    // the next value; raises if it is something else
//     reader.Close();                                            // calls what types want to be called at the very end
//
// Whatever the bytes say, reading gives a value or raises, and what was made until then is dropped. An object that
// nobody holds but weak references is gone when its value has been read. A failure carries the bytes as "encoded_data".
//
// The parts of this class that read single numbers are for what is read by code. Readers made from another one read a
// part of the same bytes; all positions are counted from the beginning of the first one's.
#include "serialization/binary/SerializationContext.h"

#include <cstring>

namespace Qz::Serialization {

// What the readers of one run of bytes have in common.
struct ReadStream {
    struct Loaded {
        int32_t position;
        Ref<Object> object;
    };
    struct Earlier {
        int32_t position;
        WeakRef<Object> object;
    };
    struct Call {
        Ref<Object> object;
        const TypeHooks* hooks;
    };

    std::vector<uint8_t> bytes;
    std::vector<Loaded> objects;  // of the value that is being read, by position
    std::vector<Earlier> earlier; // of those before it
    std::vector<Call> callsAtEnd;
    size_t unfolded = 0; // how many bytes were read once more because something referred to them
};

class Reader {
public:
    Reader(SerializationContext& context, std::vector<uint8_t> bytes);
    // Reads the next `size` bytes of `parent`, which moves behind them.
    Reader(Reader& parent, int32_t size);

    template<class T> T Deserialize() {
        constexpr bool cCanBeNull =
            Detail::IsRefLike<T>::value || Detail::IsOptional<T>::value || std::same_as<T, Value>;
        const int32_t position = Position();
        Value value = DeserializeAnything();
        try {
            if (!cCanBeNull && value.IsEmpty())
                throw SerializationException("unable to cast null to type " + TypeOf<T>().FullName());
            return T(value.As<T>());
        } catch (Exception& failure) {
            AddData(failure, position);
            throw;
        }
    }
    void Close();
    // What comes next doesn't refer to what was read.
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
    void ReadText(std::string& text); // nothing is empty text

    // The version that a block's first number names: what is declared, or another type, whose description follows.
    const TypeVersionInfo& ReadTypeVersion(const TypeVersionInfo& declared);

    // A value with its length in front: reading can't leave it. Booleans in it share bytes among themselves alone.
    class Block {
    public:
        Block(Reader& reader, int32_t length);
        ~Block();
        Block(const Block&) = delete;
        void Close(); // raises unless everything was read

    private:
        Reader& _reader;
        const uint8_t* _end;
        uint32_t _bools;
    };
    // Goes back to where `reference` leads, and on behind it afterwards. For what is held by value.
    class Detour {
    public:
        Detour(Reader& reader, int32_t reference);
        ~Detour();
        Detour(const Detour&) = delete;

    private:
        Reader& _reader;
        const uint8_t* _at;
        const uint8_t* _end;
        uint32_t _bools;
        const uint8_t* _start;
    };

    static int32_t PositionOf(int32_t reference) noexcept { return -reference - 2; } // and the other way round
    [[noreturn]] static void RaiseInvalidReference(int32_t reference);

private:
    Value DeserializeAnything();
    void AddData(Exception& failure, int32_t position) const;
    const TypeVersionInfo& ReadNamedVersion(int32_t typeID, int32_t depth);
    uint64_t Read7Bit(int32_t width, bool isSigned);
    [[noreturn]] void RaiseEnd() const;

    SerializationContext* _context;
    std::shared_ptr<ReadStream> _stream;
    const uint8_t* _at;
    const uint8_t* _end;
    uint32_t _bools = 0; // the rest of the current byte of them, below a 1 that shows how many are left
    int32_t _depth = 0;
};

} // namespace Qz::Serialization
