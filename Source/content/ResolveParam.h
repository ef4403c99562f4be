#pragma once
// Whether null references are accepted when references are looked up or checked.
#include <cstdint>

namespace Qz::DeferredSim {

enum class ResolveParam : int32_t { NoNull, AllowNull };

} // namespace Qz::DeferredSim
