#pragma once
// What a build of the game brings along: its content, and the versions of the types that it stores. The types are known
// by name from the first call on.
#include "runtime/json/JsonValue.h"

#include <cstdint>
#include <vector>

namespace Brackwen::Server {

const std::vector<uint8_t>& CompiledContent();
const Qz::JsonObject& TypeVersions();

} // namespace Brackwen::Server
