#include "runtime/io/ByteWriter.h"

#include "runtime/Exception.h"

#include <bit>

namespace Qz {

static_assert(std::endian::native == std::endian::little, "Numbers are copied as they are in memory");

void ByteWriter::WriteRaw(const void* from, size_t size) {
    auto* bytes = static_cast<const uint8_t*>(from);
    _bytes.insert(_bytes.end(), bytes, bytes + size);
}

void ByteWriter::PatchRaw(size_t position, const void* from, size_t size) {
    if (position > _bytes.size() || size > _bytes.size() - position)
        throw ArgumentOutOfRangeException("position", "Only bytes that were written before can be patched.");
    if (size) std::memcpy(_bytes.data() + position, from, size);
}

void ByteWriter::Write7Bit(uint64_t value) {
    for (; value >= 0x80; value >>= 7) _bytes.push_back(static_cast<uint8_t>(value | 0x80));
    _bytes.push_back(static_cast<uint8_t>(value));
}

void ByteWriter::WriteText(std::string_view text) {
    if (text.size() > INT32_MAX) throw ArgumentException("The text is too long for its 32-bit length.", "text");
    Write7Bit(text.size());
    WriteRaw(text.data(), text.size());
}

} // namespace Qz
