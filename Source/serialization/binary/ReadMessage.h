#pragma once
// Receives the next serialized value from a connection, as input for a Reader.
//
//     std::vector<uint8_t> bytes = ReadMessage(*stream, context.maxBinarySize);      // blocks until the data arrives
//     std::lock_guard lock(_contextLock);
//     Value message = Reader(context, std::move(bytes)).Deserialize<Value>();
//
// Throws EndOfStreamException if the connection is closed, and SerializationException if the value is larger than
// `maxSize`. No program uses this header yet.
#include "core/utilities/Stream.h"

#include <vector>

namespace Qz::Serialization {

std::vector<uint8_t> ReadMessage(Core::IO::Stream& stream, int32_t maxSize);

} // namespace Qz::Serialization
