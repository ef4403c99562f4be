#pragma once
// Helpers that determine how the values of a version are stored, and that read plain values.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

inline bool IsWeakReference(const TypeVersionInfo& version) { return version.isBuiltin && !version.parameters.empty(); }
inline bool IsOptional(const TypeVersionInfo& version) { return version.isValueType && version.isAssignableFromNull; }

// Returns whether values are stored without a length and type in front of them.
inline bool IsPlain(const TypeVersionInfo& version) {
    return version.isEnum || (version.isBuiltin && version.whole.wire != Wire::Unknown);
}
// Returns whether values are plain but may be replaced with a reference to an earlier one. This applies to strings,
// byte arrays and character arrays.
inline bool IsSharedPlain(const TypeVersionInfo& version) { return IsPlain(version) && version.isAssignableFromNull; }
// Returns whether members declared with this version may hold any value.
inline bool CanHoldAnything(const TypeVersionInfo& version) {
    return version.isBuiltin && version.whole.wire == Wire::Unknown && version.parameters.empty();
}
// Returns whether members declared with this version share values. A shared value is written once and then referred to.
inline bool IsShared(const TypeVersionInfo& version) {
    return CanHoldAnything(version) || (!IsPlain(version) && !version.isValueType && !version.isCollection);
}

inline bool IsPlain(const Step& step) { return step.wire >= Wire::Bool && step.wire <= Wire::Text; }
// Reads a plain value. `place` must already hold a constructed value. A null string becomes an empty one.
void ReadPlain(Reader& reader, const Step& step, void* place);
// Returns an empty Value for null, and an integer for an enumerator of an older version.
Value ReadPlain(Reader& reader, const TypeVersionInfo& version);
// Returns how plain values are held in memory. Enumerators of older versions are held as integers.
const Storage& PlainStorage(const TypeVersionInfo& version);

// Reads the number of elements. Throws if the remaining data is too short for them.
int32_t ReadCount(Reader& reader, const TypeVersionInfo& collection);

} // namespace Qz::Serialization
