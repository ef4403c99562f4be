#include "engine/render/Program.h"

#include <GLES3/gl3.h>

namespace Qz::Engine {

uint32_t MakeProgram(const std::string& vertexShader, const std::string& fragmentShader) {
    const uint32_t program = glCreateProgram();
    for (const auto& [kind, text] :
         {std::pair(GL_VERTEX_SHADER, vertexShader.c_str()), {GL_FRAGMENT_SHADER, fragmentShader.c_str()}}) {
        const uint32_t shader = glCreateShader(kind);
        glShaderSource(shader, 1, &text, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
        glDeleteShader(shader); // the shader is deleted together with the program
    }
    glLinkProgram(program);
    GLint isLinked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isLinked);
    if (isLinked) return program;
    char log[1000] = "";
    glGetProgramInfoLog(program, sizeof log, nullptr, log);
    throw InvalidOperationException("The graphics driver refuses our shaders: " + std::string(log));
}

} // namespace Qz::Engine
