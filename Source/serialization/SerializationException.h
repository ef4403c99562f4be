#pragma once
// Exceptions from reading and writing stored data. Nothing is repaired: the call throws, and what it has read so far is
// dropped.
//
//     catch (const SerializedVersionNotCurrentException&) { … }   // data of another build: drop the record
#include "runtime/Exception.h"

namespace Qz::Serialization {

QZ_EXCEPTION(SerializationException, Exception, "serialization failed");
QZ_EXCEPTION(SerializationDataException, Exception, "invalid serialization metadata");
QZ_EXCEPTION(SerializedVersionNotFoundException, Exception, "unknown serialized version");
QZ_EXCEPTION(SerializedVersionNotCurrentException, Exception, "the serialized version isn't current");

} // namespace Qz::Serialization
