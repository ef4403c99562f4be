#include "engine/render/Batch.h"

#include <GLES3/gl3.h>

namespace Qz::Engine {

namespace {

constexpr const char* cVertexShader = R"(
layout(location=0) in vec4 clip; layout(location=1) in vec4 place; layout(location=2) in vec4 shape;
layout(location=3) in vec4 fill; layout(location=4) in vec4 edge; layout(location=5) in float softness;
out vec4 vPlace; out vec4 vFill; flat out vec4 vShape; flat out vec4 vEdge; flat out float vSoftness;
void main() { gl_Position = clip; vPlace = place; vShape = shape; vFill = fill; vEdge = edge; vSoftness = softness; })";

// Radius -1: a glyph, whose texture holds distances; -2: a picture.
constexpr const char* cFragmentShader = R"(precision highp float;
uniform sampler2D atlas; uniform vec4 maskBox; uniform float maskRadius;
in vec4 vPlace; in vec4 vFill; flat in vec4 vShape; flat in vec4 vEdge; flat in float vSoftness;
out vec4 color;
float box(vec2 p, vec2 h, float r) { vec2 q = abs(p) - h + r; return min(max(q.x, q.y), 0.0) + length(max(q, 0.0)) - r; }
void main() {
    vec4 texel = texture(atlas, vPlace.zw);
    vec2 w = fwidth(vPlace.xy);
    float pixel = 0.5 * (w.x + w.y);
    float d = vShape.z == -1.0 ? (0.5 - texel.a) * 2.0 * vShape.x - vShape.w : box(vPlace.xy, vShape.xy, vShape.z);
    float all = clamp(0.5 - d / max(pixel, 2.0 * vSoftness), 0.0, 1.0);
    float inner = vShape.w > 0.0 ? clamp(0.5 - (d + vShape.w) / pixel, 0.0, 1.0) : 1.0;
    if (vSoftness > 0.0) all *= all * (3.0 - 2.0 * all);
    color = vShape.z == -2.0 ? texel * vFill : mix(vEdge, vFill, inner) * all;
#ifdef MASKED
    color *= clamp(0.5 - box(gl_FragCoord.xy - maskBox.xy, maskBox.zw, maskRadius), 0.0, 1.0);
#endif
})";

uint32_t MakeProgram(const char* options) {
    const uint32_t program = glCreateProgram();
    for (const auto& [kind, text] :
         {std::pair(GL_VERTEX_SHADER, cVertexShader), {GL_FRAGMENT_SHADER, cFragmentShader}}) {
        const uint32_t shader = glCreateShader(kind);
        const char* texts[] = {"#version 300 es\n", options, text};
        glShaderSource(shader, 3, texts, nullptr);
        glCompileShader(shader);
        glAttachShader(program, shader);
    }
    glLinkProgram(program);
    GLint isFine = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &isFine);
    if (!isFine) throw InvalidOperationException("The shaders don't compile.");
    return program;
}

} // namespace

Batch::Batch() : _plain(MakeProgram("")), _masked(MakeProgram("#define MASKED\n")) {
    GLuint names[4];
    glGenTextures(1, &names[0]);
    glBindTexture(GL_TEXTURE_2D, names[0]);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, cAtlas, cAtlas);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glGenVertexArrays(1, &names[1]);
    glBindVertexArray(names[1]);
    glGenBuffers(2, &names[2]);
    glBindBuffer(GL_ARRAY_BUFFER, names[2]);
    const auto attribute = [](GLuint i, GLint count, GLenum type, size_t offset) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<void*>(offset));
    };
    attribute(0, 4, GL_FLOAT, offsetof(Vertex, clip));
    attribute(1, 4, GL_FLOAT, offsetof(Vertex, local));
    attribute(2, 4, GL_FLOAT, offsetof(Vertex, half));
    attribute(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, fill));
    attribute(4, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, edge));
    attribute(5, 1, GL_FLOAT, offsetof(Vertex, softness));
    std::vector<uint16_t> indices; // two triangles a quad
    for (uint16_t v = 0; v < 65532; v += 4)
        for (int i : {0, 1, 2, 2, 1, 3}) indices.push_back(static_cast<uint16_t>(v + i));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, names[3]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Batch::Put(int x, int y, int width, int height, const uint32_t* pixels) {
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

void Batch::Begin(Vec2 screen) {
    DrawCalls = 0;
    Quads = 0;
    glViewport(0, 0, static_cast<GLsizei>(screen.x), static_cast<GLsizei>(screen.y));
}

void Batch::PushMask(Rect pixels, float radius) {
    Flush();
    if (!_masks.empty()) {
        const Rect& outer = _masks.back().box;
        const Vec2 high{std::min(pixels.min.x + pixels.size.x, outer.min.x + outer.size.x),
                        std::min(pixels.min.y + pixels.size.y, outer.min.y + outer.size.y)};
        pixels.min = {std::max(pixels.min.x, outer.min.x), std::max(pixels.min.y, outer.min.y)};
        pixels.size = {std::max(0.0f, high.x - pixels.min.x), std::max(0.0f, high.y - pixels.min.y)};
    }
    _masks.push_back({pixels, radius});
}
void Batch::PopMask() {
    Flush();
    _masks.pop_back();
}

void Batch::Add(const Matrix& toClip, const Quad& quad) {
    const bool isGlyph = quad.kind == Quad::Glyph;
    const float grown = quad.kind == Quad::Box ? 1 + quad.softness : 0; // a pixel for the smooth edge
    const Vec2 center = quad.area.Center(), half = quad.area.size * 0.5f;
    Vertex v{.half = {isGlyph ? quad.glyphSpread : half.x, half.y},
             .radius = isGlyph                      ? -1
                       : quad.kind == Quad::Picture ? -2
                                                    : std::min({quad.radius, half.x, half.y}),
             .border = quad.border,
             .edge = quad.edge.Packed(quad.alpha),
             .softness = quad.softness};
    const uint32_t top = quad.top.Packed(quad.alpha), bottom = quad.bottom.Packed(quad.alpha);
    for (const Vec2 corner : {Vec2{-1, -1}, Vec2{1, -1}, Vec2{-1, 1}, Vec2{1, 1}}) {
        v.local = corner * (half + Vec2{grown, grown});
        v.clip = toClip.Place(center + v.local);
        v.uv = quad.source.min + (corner * 0.5f + Vec2{0.5f, 0.5f}) * quad.source.size;
        v.fill = corner.y > 0 ? top : bottom;
        _vertices.push_back(v);
    }
    ++Quads;
    if (_vertices.size() == 65532) Flush();
}

void Batch::Flush() {
    if (_vertices.empty()) return;
    const uint32_t program = _masks.empty() ? _plain : _masked;
    glUseProgram(program);
    if (!_masks.empty()) {
        const auto& [box, radius] = _masks.back();
        glUniform4f(glGetUniformLocation(program, "maskBox"), box.Center().x, box.Center().y, box.size.x / 2,
                    box.size.y / 2);
        glUniform1f(glGetUniformLocation(program, "maskRadius"), radius);
    }
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_vertices.size() * sizeof(Vertex)), _vertices.data(),
                 GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(_vertices.size() / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    _vertices.clear();
    ++DrawCalls;
}

} // namespace Qz::Engine
