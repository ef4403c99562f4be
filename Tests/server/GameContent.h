#pragma once
// What a build of the game contains: its content, and the versions of the types that it stores. The first call
// registers the types by name.
#include "runtime/json/JsonValue.h"

#include <cstdint>
#include <vector>

namespace Brackwen::Server {

const std::vector<uint8_t>& CompiledContent();
const Qz::JsonObject& TypeVersions();

} // namespace Brackwen::Server
