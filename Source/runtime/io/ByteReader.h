#pragma once
// Reads the binary data that ByteWriter writes. A ByteReader doesn't own the bytes. They may come from an untrusted
// source.
//
//     ByteReader reader(bytes);
//     int32_t length = reader.Read<int32_t>();
//     std::string name = reader.ReadText();
//     std::span<const uint8_t> rest = reader.ReadBytes(reader.Remaining());   // a view, not a copy
//
// Reading past the end throws EndOfStreamException. The position stays the same, and no memory is allocated for the
// data.
#include "runtime/io/ByteWriter.h"

#include <string>

namespace Qz {

class ByteReader {
public:
    explicit ByteReader(std::span<const uint8_t> bytes) noexcept : _bytes(bytes) {}

    size_t Position() const noexcept { return _position; }
    size_t Remaining() const noexcept { return _bytes.size() - _position; }
    void MoveTo(size_t position);

    template<FixedWidth T> T Read() {
        const uint8_t* from = ReadBytes(sizeof(T)).data();
        if constexpr (std::same_as<T, bool>)
            return *from != 0;
        else {
            T value;
            std::memcpy(&value, from, sizeof value);
            return value;
        }
    }
    std::span<const uint8_t> ReadBytes(size_t count);
    std::string ReadText();

    // Reads a number written by Write7Bit. Throws FormatException if it doesn't fit into 32 or 64 bits.
    uint32_t Read7Bit32() { return static_cast<uint32_t>(Read7Bit(32)); }
    uint64_t Read7Bit64() { return Read7Bit(64); }

private:
    uint64_t Read7Bit(int width);

    std::span<const uint8_t> _bytes;
    size_t _position = 0;
};

} // namespace Qz
