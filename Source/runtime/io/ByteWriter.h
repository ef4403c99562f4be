#pragma once
// Writes binary data to a growing buffer. Numbers are always little-endian.
//
//     ByteWriter writer;
//     size_t at = writer.Position();
//     writer.Write<int32_t>(0);                            // any integer, enumeration, bool, float or double
//     writer.WriteText("hi");                              // 02 68 69: the length (see Write7Bit), then UTF-8
//     writer.Patch<int32_t>(at, writer.Position() - 4);    // replaces the 0 with the length of the text
//     std::vector<uint8_t> bytes = writer.TakeBytes();
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

namespace Qz {

template<class T>
concept FixedWidth = std::is_arithmetic_v<T> || std::is_enum_v<T>;

class ByteWriter {
public:
    size_t Position() const noexcept { return _bytes.size(); }
    std::span<const uint8_t> Bytes() const noexcept { return _bytes; }
    std::vector<uint8_t> TakeBytes() noexcept { return std::exchange(_bytes, {}); }
    void Clear() noexcept { _bytes.clear(); }

    template<FixedWidth T> void Write(std::type_identity_t<T> value) { WriteRaw(&value, sizeof value); }
    void WriteBytes(std::span<const uint8_t> bytes) { WriteRaw(bytes.data(), bytes.size()); }
    void WriteText(std::string_view text);
    // Writes a number in groups of seven bits, one per byte, lowest group first. All bytes except the last have the
    // high bit set.
    void Write7Bit(uint64_t value);

    // Overwrites the bytes at `position`. Throws ArgumentOutOfRangeException if the value would extend past the end of
    // the buffer.
    template<FixedWidth T> void Patch(size_t position, std::type_identity_t<T> value) {
        PatchRaw(position, &value, sizeof value);
    }

private:
    void WriteRaw(const void* from, size_t size);
    void PatchRaw(size_t position, const void* from, size_t size);

    std::vector<uint8_t> _bytes;
};

} // namespace Qz
