#include "serialization/binary/ReadMessage.h"

#include "serialization/SerializationException.h"

#include <algorithm>
#include <cstring>

namespace Qz::Serialization {

static void ReadExactly(Core::IO::Stream& stream, std::span<uint8_t> bytes) {
    while (!bytes.empty()) {
        const size_t count = stream.Read(bytes);
        if (count == 0) throw EndOfStreamException();
        bytes = bytes.subspan(count);
    }
}

std::vector<uint8_t> ReadMessage(Core::IO::Stream& stream, int32_t maxSize) {
    std::vector<uint8_t> bytes(sizeof(int32_t));
    ReadExactly(stream, bytes);
    int32_t length;
    std::memcpy(&length, bytes.data(), sizeof length);
    if (length > maxSize)
        throw SerializationException("unable to read data of size " + std::to_string(length) + " (max " +
                                     std::to_string(maxSize) + ")");
    // Allocates memory only as data arrives, so that a forged length can't reserve gigabytes.
    constexpr size_t cStep = 1 << 20;
    for (size_t left = static_cast<size_t>(std::max(length, 0)); left > 0;) {
        const size_t step = std::min(left, std::max(cStep, bytes.size()));
        const size_t start = bytes.size();
        bytes.resize(start + step);
        ReadExactly(stream, std::span(bytes).subspan(start));
        left -= step;
    }
    return bytes;
}

} // namespace Qz::Serialization
