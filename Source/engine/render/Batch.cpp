#include "engine/render/Batch.h"

#include "engine/render/Program.h"
#include "engine/render/Shaders.h"
#include "engine/space/SpaceDrawer.h"

#include <GLES3/gl3.h>
#include <cmath>

namespace Qz::Engine {

namespace {

constexpr size_t cVertices = 65532; // as many as 16-bit indices can address, in whole quads

uint32_t MakeProgramFor(size_t masks) {
    const std::string options =
        "#version 300 es\n" + (masks ? "#define MASKS " + std::to_string(masks) + "\n" : std::string());
    return MakeProgram(options + cVertexShader, options + cFragmentShader);
}

uint32_t MakePage() {
    GLuint name;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, Atlas::cSize, Atlas::cSize);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    return name;
}

uint32_t Pack(const Color& color, const Quad& quad) {
    const uint32_t packed = color.Packed(quad.alpha);
    if (quad.glow <= 0) return packed;
    const auto alpha = static_cast<uint32_t>(static_cast<float>(packed >> 24) * std::max(0.0f, 1 - quad.glow));
    return (packed & 0xffffff) | alpha << 24;
}

} // namespace

Color Mix(const Color& from, const Color& to, float t) {
    return {from.r + (to.r - from.r) * t, from.g + (to.g - from.g) * t, from.b + (to.b - from.b) * t,
            from.a + (to.a - from.a) * t};
}

float PixelsPerUnit(const Matrix& toClip, Vec2 screen) {
    const float x = std::hypot(toClip.x.x * screen.x, toClip.x.y * screen.y);
    const float y = std::hypot(toClip.y.x * screen.x, toClip.y.y * screen.y);
    return std::max(x, y) / 2 / std::max(toClip.o.w, 1e-6f);
}

Batch::Batch(ThreadPool* background) : _atlas(background) {
    glGenVertexArrays(1, &_objects[0]);
    glBindVertexArray(_objects[0]);
    glGenBuffers(2, &_objects[1]);
    glBindBuffer(GL_ARRAY_BUFFER, _objects[1]);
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
    std::vector<uint16_t> indices; // two triangles per quad
    indices.reserve(cVertices / 4 * 6);
    for (size_t v = 0; v < cVertices; v += 4)
        for (size_t i : {0, 1, 2, 2, 1, 3}) indices.push_back(static_cast<uint16_t>(v + i));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, _objects[2]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * 2), indices.data(), GL_STATIC_DRAW);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    _pages.push_back(MakePage());
}

Batch::~Batch() {
    for (const uint32_t program : _programs) glDeleteProgram(program);
    glDeleteTextures(static_cast<GLsizei>(_pages.size()), _pages.data());
    glDeleteBuffers(2, &_objects[1]);
    glDeleteVertexArrays(1, &_objects[0]);
}

SpaceDrawer& Batch::GetSpaceDrawer() {
    if (!_space) _space = std::make_unique<SpaceDrawer>();
    return *_space;
}

void Batch::Begin(Vec2 screen) {
    _atlas.BeginFrame();
    _screen = screen;
    DrawCalls = 0;
    Quads = 0;
    glViewport(0, 0, static_cast<GLsizei>(screen.x), static_cast<GLsizei>(screen.y));
}

void Batch::End() { Flush(); }

Batch::Vertex Batch::MakeVertex(const Quad& quad) const {
    const Vec2 half = quad.area.size * 0.5f;
    const float radius = std::min({quad.radius, half.x, half.y});
    return {.half = {quad.kind == Quad::Glyph ? quad.glyphSpread : half.x, half.y},
            .radius = quad.kind == Quad::Glyph     ? -1
                      : quad.kind == Quad::Picture ? -2 - radius
                                                   : radius,
            .border = quad.kind == Quad::Picture ? quad.gray : quad.border,
            .edge = Pack(quad.edge, quad),
            .softness = quad.softness};
}

void Batch::PlaceVertex(Vertex& vertex, const Matrix& toClip, const Quad& quad, Vec2 fromCenter) const {
    const Vec2 part{fromCenter.x / quad.area.size.x + 0.5f, fromCenter.y / quad.area.size.y + 0.5f};
    const Rect& source = quad.source.source;
    vertex.clip = toClip.Place(quad.area.Center() + fromCenter);
    vertex.local = fromCenter;
    vertex.uv = {source.min.x + part.x * source.size.x, source.min.y + (1 - part.y) * source.size.y};
    vertex.fill = Pack(Mix(quad.bottom, quad.top, std::clamp(part.y, 0.0f, 1.0f)), quad);
}

// Returns whether a polygon may be visible on the screen and in the innermost mask. Transparent polygons, such as areas
// that only take taps, are never visible. Others that extend behind the viewer always count as visible.
bool Batch::IsSeen(const Vertex* corners, size_t count) const {
    const auto isTransparent = [](const Vertex& corner) { return !corner.fill && !(corner.border > 0 && corner.edge); };
    if (std::all_of(corners, corners + count, isTransparent)) return false;
    const Vec2 low = _masks.empty() ? Vec2{-1, -1} : _masks.back().low;
    const Vec2 high = _masks.empty() ? Vec2{1, 1} : _masks.back().high;
    bool isLeft = true, isRight = true, isBelow = true, isAbove = true;
    for (size_t i = 0; i < count; ++i) {
        const Vec4& p = corners[i].clip;
        if (p.w <= 0) return true;
        isLeft &= p.x < low.x * p.w;
        isRight &= p.x > high.x * p.w;
        isBelow &= p.y < low.y * p.w;
        isAbove &= p.y > high.y * p.w;
    }
    return !(isLeft || isRight || isBelow || isAbove);
}

// Flushes the batch if it is full, or if the quad needs another page. Boxes can be drawn with any page.
void Batch::PrepareFor(const Quad& quad) {
    const bool hasPage = quad.kind != Quad::Box;
    if (_vertices.size() == cVertices || (hasPage && _page != cNoPage && quad.source.page != _page)) Flush();
    if (hasPage) _page = quad.source.page;
}

void Batch::Add(const Matrix& toClip, const Quad& quad) {
    if (quad.area.size.x <= 0 || quad.area.size.y <= 0) return;
    const float grown = quad.kind == Quad::Box ? 1 + quad.softness : 0; // one more for the antialiased edge
    const Vec2 reach = quad.area.size * 0.5f + Vec2{grown, grown};
    Vertex corners[4] = {MakeVertex(quad)};
    corners[1] = corners[2] = corners[3] = corners[0];
    PlaceVertex(corners[0], toClip, quad, {-reach.x, -reach.y});
    PlaceVertex(corners[1], toClip, quad, {reach.x, -reach.y});
    PlaceVertex(corners[2], toClip, quad, {-reach.x, reach.y});
    PlaceVertex(corners[3], toClip, quad, reach);
    if (!IsSeen(corners, 4)) return;
    PrepareFor(quad);
    _vertices.insert(_vertices.end(), corners, corners + 4);
    ++Quads;
}

void Batch::Add(const Matrix& toClip, const Quad& quad, std::span<const Vec2> corners) {
    if (corners.size() < 3 || quad.area.size.x <= 0 || quad.area.size.y <= 0) return;
    std::vector<Vertex> placed(corners.size(), MakeVertex(quad));
    for (size_t i = 0; i < corners.size(); ++i) PlaceVertex(placed[i], toClip, quad, corners[i] - quad.area.Center());
    if (!IsSeen(placed.data(), placed.size())) return;
    for (size_t i = 1; i + 1 < placed.size(); i += 2) { // two triangles of the fan around the first corner
        PrepareFor(quad);
        _vertices.insert(_vertices.end(),
                         {placed[i], placed[0], placed[i + 1], placed[std::min(i + 2, placed.size() - 1)]});
        ++Quads;
    }
}

// A projective transformation maps the mask's local points to the screen. The shader needs its inverse.
void Batch::PushMask(const Matrix& toClip, Rect area, float radius) {
    Flush();
    Mask mask{.half = {area.size.x / 2, area.size.y / 2},
              .radius = std::min({radius, area.size.x / 2, area.size.y / 2})};
    const Vec2 center = area.Center(), half = _screen * 0.5f;
    const auto column = [&](Vec4 c) { return std::array{(c.x + c.w) * half.x, (c.y + c.w) * half.y, c.w}; };
    const auto a = column(toClip.x), b = column(toClip.y), c = column(toClip.Place(center));
    const float inverse[] = {b[1] * c[2] - c[1] * b[2], c[1] * a[2] - a[1] * c[2], a[1] * b[2] - b[1] * a[2],
                             c[0] * b[2] - b[0] * c[2], a[0] * c[2] - c[0] * a[2], b[0] * a[2] - a[0] * b[2],
                             b[0] * c[1] - c[0] * b[1], c[0] * a[1] - a[0] * c[1], a[0] * b[1] - b[0] * a[1]};
    const float determinant = a[0] * inverse[0] + b[0] * inverse[1] + c[0] * inverse[2];
    std::ranges::transform(inverse, mask.toLocal, [&](float v) { return v / determinant; });

    mask.low = {1, 1};
    mask.high = {-1, -1};
    for (const Vec2 corner :
         {area.min, area.min + area.size, area.min + Vec2{area.size.x, 0}, area.min + Vec2{0, area.size.y}}) {
        const Vec4 p = toClip.Place(corner);
        if (p.w <= 0) {
            mask.low = {-1, -1};
            mask.high = {1, 1};
        }
        if (p.w <= 0) break;
        mask.low = {std::min(mask.low.x, p.x / p.w), std::min(mask.low.y, p.y / p.w)};
        mask.high = {std::max(mask.high.x, p.x / p.w), std::max(mask.high.y, p.y / p.w)};
    }
    const Vec2 low = _masks.empty() ? Vec2{-1, -1} : _masks.back().low;
    const Vec2 high = _masks.empty() ? Vec2{1, 1} : _masks.back().high;
    mask.low = {std::max(mask.low.x, low.x), std::max(mask.low.y, low.y)};
    mask.high = {std::min(mask.high.x, high.x), std::min(mask.high.y, high.y)};
    if (determinant == 0) { // the mask is seen edge-on, so nothing in it is visible
        mask.low = {2, 2};
        mask.high = {-2, -2};
    }
    _masks.push_back(mask);
}

void Batch::PopMask() {
    Flush();
    _masks.pop_back();
}

void Batch::Upload() {
    for (const Atlas::Upload& upload : _atlas.TakeUploads()) {
        while (static_cast<size_t>(upload.page) >= _pages.size()) _pages.push_back(MakePage());
        glBindTexture(GL_TEXTURE_2D, _pages[upload.page]);
        glTexSubImage2D(GL_TEXTURE_2D, 0, upload.x, upload.y, upload.bitmap.width, upload.bitmap.height, GL_RGBA,
                        GL_UNSIGNED_BYTE, upload.bitmap.pixels.data());
    }
}

uint32_t Batch::ProgramFor(size_t masks) {
    if (_programs.size() <= masks) _programs.resize(masks + 1);
    if (!_programs[masks]) _programs[masks] = MakeProgramFor(masks);
    return _programs[masks];
}

void Batch::Flush() {
    if (_vertices.empty()) return;
    Upload();
    const uint32_t program = ProgramFor(_masks.size());
    glUseProgram(program);
    for (size_t i = 0; i < _masks.size(); ++i) {
        const std::string index = "[" + std::to_string(i) + "]";
        const Mask& mask = _masks[i];
        glUniformMatrix3fv(glGetUniformLocation(program, ("maskPlace" + index).c_str()), 1, GL_FALSE, mask.toLocal);
        glUniform3f(glGetUniformLocation(program, ("maskShape" + index).c_str()), mask.half[0], mask.half[1],
                    mask.radius);
    }
    const int page = std::exchange(_page, cNoPage);
    glBindTexture(GL_TEXTURE_2D, page < cNoPage ? Atlas::TextureOf(page) : _pages[std::max(0, page)]);
    glBindVertexArray(_objects[0]);
    glBindBuffer(GL_ARRAY_BUFFER, _objects[1]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(_vertices.size() * sizeof(Vertex)), _vertices.data(),
                 GL_STREAM_DRAW);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(_vertices.size() / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    _vertices.clear();
    ++DrawCalls;
}

} // namespace Qz::Engine
