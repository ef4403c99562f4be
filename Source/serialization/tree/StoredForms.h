#pragma once
// How values of a version lie in a stream.
#include "serialization/binary/Reader.h"

namespace Qz::Serialization {

inline bool IsWeakReference(const TypeVersionInfo& version) { return version.isBuiltin && !version.parameters.empty(); }
inline bool IsOptional(const TypeVersionInfo& version) { return version.isValueType && version.isAssignableFromNull; }

// Without a length and a type in front.
inline bool IsPlain(const TypeVersionInfo& version) {
    return version.isEnum || (version.isBuiltin && version.whole.wire != Wire::Unknown);
}
// Where any value may stand.
inline bool IsAnything(const TypeVersionInfo& version) {
    return version.isBuiltin && version.whole.wire == Wire::Unknown && version.parameters.empty();
}
// Whether what stands there is written once, and referred to from then on.
inline bool IsShared(const TypeVersionInfo& version) {
    return IsAnything(version) || (!IsPlain(version) && !version.isValueType && !version.isCollection);
}

inline bool IsPlain(const Step& step) { return step.wire >= Wire::Bool && step.wire <= Wire::Text; }
// Into a place that holds a value. Null text becomes empty.
void ReadPlain(Reader& reader, const Step& step, void* place);
// Null text stays nothing, and an enumerator of an older version is its integer.
Value ReadPlain(Reader& reader, const TypeVersionInfo& version);
// How values of a plain version are held: those of older enumerations as what they were based on.
const Storage& PlainStorage(const TypeVersionInfo& version);

// The number of elements that follows. Raises if there can't be as many.
int32_t ReadCount(Reader& reader, const TypeVersionInfo& collection);

} // namespace Qz::Serialization
