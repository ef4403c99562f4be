#pragma once
// Says whether a reference to no content is good enough where references are looked up or checked.
#include <cstdint>

namespace Qz::DeferredSim {

enum class ResolveParam : int32_t { NoNull, AllowNull };

} // namespace Qz::DeferredSim
