#include "toolkit/utilities/BinaryStreams.h"

#include "runtime/text/Utf.h"

#include <algorithm>
#include <bit>

namespace Qz::Core::Serialization {

void BinaryWriter::Flush() {
    _stream->Write(_bytes.Bytes());
    _bytes.Clear();
}

void BinaryWriter::Write(const Decimal& value) {
    for (int32_t word : value.ToBits()) _bytes.Write<int32_t>(word);
    Flush();
}

void BinaryWriter::WriteText(std::string_view text) {
    _bytes.WriteText(text);
    Flush();
}

void BinaryWriter::WriteChars(std::string_view text) {
    WriteBytes({reinterpret_cast<const uint8_t*>(text.data()), text.size()});
}

std::vector<uint8_t> BinaryReader::ReadBytes(int32_t count) {
    if (count < 0) throw ArgumentOutOfRangeException("count");
    constexpr size_t cFirstStep = 4096;
    const auto wanted = static_cast<size_t>(count);
    std::vector<uint8_t> bytes;
    size_t filled = 0;
    while (filled < wanted) {
        if (filled == bytes.size()) bytes.resize(std::min(wanted, std::max(cFirstStep, 2 * filled)));
        const size_t read = _stream->Read(std::span(bytes).subspan(filled));
        if (read == 0) break;
        filled += read;
    }
    bytes.resize(filled);
    return bytes;
}

std::vector<uint8_t> BinaryReader::ReadExactly(int32_t count) {
    std::vector<uint8_t> bytes = ReadBytes(count);
    if (bytes.size() < static_cast<size_t>(count)) throw EndOfStreamException();
    return bytes;
}

Decimal BinaryReader::ReadDecimal() {
    std::array<int32_t, 4> bits;
    for (int32_t& word : bits) word = Read<int32_t>();
    return Decimal::FromBits(bits);
}

std::string BinaryReader::ReadText() {
    std::vector<uint8_t> prefix;
    do {
        prefix.push_back(Read<uint8_t>());
    } while (prefix.back() >= 0x80 && prefix.size() < 5);
    const uint32_t length = ByteReader(prefix).Read7Bit32();
    if (length > INT32_MAX) throw FormatException("A text can't be " + std::to_string(length) + " bytes long.");
    const std::vector<uint8_t> bytes = ReadExactly(static_cast<int32_t>(length));
    return ReplaceInvalidUtf8({bytes.begin(), bytes.end()});
}

std::string BinaryReader::ReadChars(int32_t count) {
    std::string text;
    for (std::vector<uint8_t> first; count > 0 && !(first = ReadBytes(1)).empty();) {
        const int32_t length = std::countl_one(first[0]); // 0 for ASCII, otherwise the character's length in bytes
        text += static_cast<char>(first[0]);
        for (uint8_t byte : ReadBytes(std::clamp(length - 1, 0, 3))) text += static_cast<char>(byte);
        count -= length == 4 ? 2 : 1;
    }
    return ReplaceInvalidUtf8(std::move(text));
}

} // namespace Qz::Core::Serialization
