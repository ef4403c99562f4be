#include "runtime/io/ByteReader.h"

#include "runtime/Exception.h"

namespace Qz {

void ByteReader::MoveTo(size_t position) {
    if (position > _bytes.size()) throw EndOfStreamException();
    _position = position;
}

std::span<const uint8_t> ByteReader::ReadBytes(size_t count) {
    if (count > Remaining()) throw EndOfStreamException();
    std::span<const uint8_t> bytes = _bytes.subspan(_position, count);
    _position += count;
    return bytes;
}

uint64_t ByteReader::Read7Bit(int width) {
    uint64_t value = 0;
    size_t position = _position;
    for (int shift = 0;; shift += 7) {
        if (position == _bytes.size()) throw EndOfStreamException();
        uint8_t byte = _bytes[position++];
        int bitsLeft = width - shift;
        if (bitsLeft < 8 && byte >> bitsLeft)
            throw FormatException("Too many bytes in what should have been a 7 bit encoded Int" +
                                  std::to_string(width) + ".");
        value |= static_cast<uint64_t>(byte & 0x7F) << shift;
        if (byte < 0x80) break;
    }
    _position = position;
    return value;
}

std::string ByteReader::ReadText() {
    size_t start = _position;
    size_t length = Read7Bit32();
    if (length > Remaining()) {
        _position = start;
        throw EndOfStreamException();
    }
    std::span<const uint8_t> bytes = ReadBytes(length);
    return {bytes.begin(), bytes.end()};
}

} // namespace Qz
