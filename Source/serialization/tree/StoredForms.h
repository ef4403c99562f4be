#pragma once
// Tells in which form the values of a version are in a stream, and reads the plain ones.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

inline bool IsWeakReference(const TypeVersionInfo& version) { return version.isBuiltin && !version.parameters.empty(); }
inline bool IsOptional(const TypeVersionInfo& version) { return version.isValueType && version.isAssignableFromNull; }

// Whether values have neither a length nor a type in front.
inline bool IsPlain(const TypeVersionInfo& version) {
    return version.isEnum || (version.isBuiltin && version.whole.wire != Wire::Unknown);
}
// Texts and arrays of bytes or characters: plain, but written once and then referred to.
inline bool IsSharedPlain(const TypeVersionInfo& version) { return IsPlain(version) && version.isAssignableFromNull; }
// Whether the version is that of a place that may hold any value.
inline bool IsAnything(const TypeVersionInfo& version) {
    return version.isBuiltin && version.whole.wire == Wire::Unknown && version.parameters.empty();
}
// Whether a value at such a place is written once, and referred to by all further places.
inline bool IsShared(const TypeVersionInfo& version) {
    return IsAnything(version) || (!IsPlain(version) && !version.isValueType && !version.isCollection);
}

inline bool IsPlain(const Step& step) { return step.wire >= Wire::Bool && step.wire <= Wire::Text; }
// Reads into a place that holds a value already. A null string becomes an empty one.
void ReadPlain(Reader& reader, const Step& step, void* place);
// Returns an empty Value for a null string, and the integer for an enumerator of an older version.
Value ReadPlain(Reader& reader, const TypeVersionInfo& version);
// How values of a plain version are held in memory. Those of older enumerations are held as their integers.
const Storage& PlainStorage(const TypeVersionInfo& version);

// Reads the number of elements. Throws if there aren't enough bytes left for them.
int32_t ReadCount(Reader& reader, const TypeVersionInfo& collection);

} // namespace Qz::Serialization
