#pragma once
// Receives the next written value from a connection, as bytes for a Reader.
//
//     std::vector<uint8_t> bytes = ReadMessage(*stream, context.maxBinarySize);      // waits for it
//     std::lock_guard lock(_contextLock);
//     Value message = Reader(context, std::move(bytes)).Deserialize<Value>();
//
// Throws EndOfStreamException when the connection ends, and SerializationException if a value is longer than allowed.
// No program uses this header yet.
#include "core/utilities/Stream.h"

#include <vector>

namespace Qz::Serialization {

std::vector<uint8_t> ReadMessage(Core::IO::Stream& stream, int32_t maxSize);

} // namespace Qz::Serialization
