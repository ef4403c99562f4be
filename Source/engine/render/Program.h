#pragma once
#include <cstdint>
#include <string>

namespace Qz::Engine {

// Throws InvalidOperationException with the driver's message if the driver refuses the shaders.
uint32_t MakeProgram(const std::string& vertexShader, const std::string& fragmentShader);

} // namespace Qz::Engine
