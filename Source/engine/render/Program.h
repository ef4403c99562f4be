#pragma once
#include <cstdint>
#include <string>

namespace Qz::Engine {

uint32_t MakeProgram(const std::string& vertexShader, const std::string& fragmentShader); // throws what the driver says

} // namespace Qz::Engine
