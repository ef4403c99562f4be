#pragma once
#include <cstdint>
#include <string>

namespace Qz::Engine {

// Compiles and links a shader program. If this fails, throws an InvalidOperationException with the driver's message.
uint32_t MakeProgram(const std::string& vertexShader, const std::string& fragmentShader);

} // namespace Qz::Engine
