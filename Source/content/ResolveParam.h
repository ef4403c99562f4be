#pragma once
// Whether a reference to nothing will do, where references are looked up or checked.
#include <cstdint>

namespace Qz::DeferredSim {

enum class ResolveParam : int32_t { NoNull, AllowNull };

} // namespace Qz::DeferredSim
