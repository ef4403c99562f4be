#pragma once
// Limits how deeply values may be nested. Reading and writing are recursive, so without a limit, a few kilobytes of
// untrusted data could overflow the stack.
//
//     CheckNestingDepth(_depth);
//     ++_depth;
#include <cstdint>

namespace Qz::Serialization {

// Also applies to writers, so that everything they write can be read again.
inline constexpr int32_t cMaxNestingDepth = 1000;

// Throws SerializationException if a value can't be nested inside `depth` others. On threads with a small stack, the
// limit may be lower than cMaxNestingDepth.
void CheckNestingDepth(int32_t depth);

} // namespace Qz::Serialization
