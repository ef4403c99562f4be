#pragma once
// Properties of the graphics card, as reported by its driver.
//
//     const auto graphics = GraphicsDevice::Current();     // all fields are empty if there is no window
#include <cstdint>
#include <string>

namespace Qz::Engine {

struct GraphicsDevice {
    static GraphicsDevice Current();

    std::string Name, Version;
    int32_t ShaderLevel = 0;     // such as 35 for shader model 3.5
    int32_t MemoryMegabytes = 0; // 0 if the driver doesn't report it
};

} // namespace Qz::Engine
