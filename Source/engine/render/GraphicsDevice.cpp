#include "engine/render/GraphicsDevice.h"

#include <GLES3/gl3.h>
#include <string_view>

namespace Qz::Engine {

static constexpr GLenum cDedicatedKilobytes = 0x9047; // from the extension "GL_NVX_gpu_memory_info"

static std::string GetString(GLenum what) {
    const auto* text = reinterpret_cast<const char*>(glGetString(what));
    return text ? text : "";
}

// Returns the shader model that corresponds to a version of OpenGL ES.
static int32_t ShaderLevelOf(int32_t version) {
    return version >= 32 ? 50 : version == 31 ? 45 : version == 30 ? 35 : 0;
}

GraphicsDevice GraphicsDevice::Current() {
    GraphicsDevice device{.Name = GetString(GL_RENDERER), .Version = GetString(GL_VERSION)};
    if (device.Version.empty()) return device;
    GLint major = 0, minor = 0, extensions = 0, kilobytes = 0;
    glGetIntegerv(GL_MAJOR_VERSION, &major);
    glGetIntegerv(GL_MINOR_VERSION, &minor);
    device.ShaderLevel = ShaderLevelOf(major * 10 + minor);
    glGetIntegerv(GL_NUM_EXTENSIONS, &extensions);
    for (GLint i = 0; i < extensions; ++i)
        if (reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, static_cast<GLuint>(i))) ==
            std::string_view("GL_NVX_gpu_memory_info"))
            glGetIntegerv(cDedicatedKilobytes, &kilobytes);
    device.MemoryMegabytes = kilobytes / 1024;
    return device;
}

} // namespace Qz::Engine
