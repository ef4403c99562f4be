#pragma once
// The graphics card that draws the game, as its driver describes it.
//
//     const auto graphics = GraphicsDevice::Current();     // everything is empty while there is no window
#include <cstdint>
#include <string>

namespace Qz::Engine {

struct GraphicsDevice {
    static GraphicsDevice Current();

    std::string Name, Version;
    int32_t ShaderLevel = 0;     // 35 for shader model 3.5
    int32_t MemoryMegabytes = 0; // 0 if the driver doesn't tell
};

} // namespace Qz::Engine
