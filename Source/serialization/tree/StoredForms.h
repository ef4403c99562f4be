#pragma once
// Functions that tell how the values of a version are stored, and that read plain values.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

inline bool IsWeakReference(const TypeVersionInfo& version) { return version.isBuiltin && !version.parameters.empty(); }
inline bool IsOptional(const TypeVersionInfo& version) { return version.isValueType && version.isAssignableFromNull; }

// Whether values have neither a length nor a type in front.
inline bool IsPlain(const TypeVersionInfo& version) {
    return version.isEnum || (version.isBuiltin && version.whole.wire != Wire::Unknown);
}
// Strings, and arrays of bytes or characters: they are plain, but a reference to an earlier value may replace them.
inline bool IsSharedPlain(const TypeVersionInfo& version) { return IsPlain(version) && version.isAssignableFromNull; }
// Whether a member that is declared with this version may hold any value.
inline bool IsAnything(const TypeVersionInfo& version) {
    return version.isBuiltin && version.whole.wire == Wire::Unknown && version.parameters.empty();
}
// Whether members that are declared with this version share values: each value is written once, and then referred to.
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
