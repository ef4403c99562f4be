#pragma once
// Exceptions thrown while values are serialized or deserialized. Invalid data is never repaired: the call throws and
// discards everything that it has read so far.
//
//     catch (const SerializedVersionNotCurrentException&) { … }   // data from another build: discard the record
#include "runtime/Exception.h"

namespace Qz::Serialization {

QZ_EXCEPTION(SerializationException, Exception, "serialization failed");
QZ_EXCEPTION(SerializationDataException, Exception, "invalid serialization metadata");
QZ_EXCEPTION(SerializedVersionNotFoundException, Exception, "unknown serialized version");
QZ_EXCEPTION(SerializedVersionNotCurrentException, Exception, "the serialized version isn't current");

} // namespace Qz::Serialization
