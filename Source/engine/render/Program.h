#pragma once
#include <cstdint>
#include <string>

namespace Qz::Engine {

uint32_t MakeProgram(const std::string& vertexShader, const std::string& fragmentShader); // raises what the driver says

} // namespace Qz::Engine
