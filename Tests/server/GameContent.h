#pragma once
// The compiled content of this build, and the versions of the types that the build stores. The first call to either
// function registers the types.
#include "runtime/json/JsonValue.h"

#include <cstdint>
#include <vector>

namespace Brackwen::Server {

const std::vector<uint8_t>& CompiledContent();
const Qz::JsonObject& TypeVersions();

} // namespace Brackwen::Server
