#include "engine/space/SpaceDrawer.h"

#include "engine/render/Camera.h"
#include "engine/render/Program.h"
#include "engine/space/DisableCameraFog.h"
#include "engine/space/SpaceShaders.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <GLES3/gl3.h>

namespace Qz::Engine {

QZ_COMPONENT(DisableCameraFog, Component)

namespace {

// Redirects drawing to a texture, with antialiasing. The destructor completes the texture, and restores the screen's
// framebuffer and viewport.
class TextureTarget {
public:
    TextureTarget(uint32_t texture, int width, int height) : _width(width), _height(height) {
        glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &_screen);
        glGetIntegerv(GL_VIEWPORT, _viewport);
        GLint samples = 0;
        glGetIntegerv(GL_MAX_SAMPLES, &samples);
        glGenFramebuffers(2, _frames);
        glBindFramebuffer(GL_FRAMEBUFFER, _frames[1]);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture, 0);
        glBindFramebuffer(GL_FRAMEBUFFER, _frames[0]);
        glGenRenderbuffers(2, _buffers);
        for (const auto& [buffer, format, use] : {std::tuple(_buffers[0], GL_RGBA8, GL_COLOR_ATTACHMENT0),
                                                  {_buffers[1], GL_DEPTH_COMPONENT16, GL_DEPTH_ATTACHMENT}}) {
            glBindRenderbuffer(GL_RENDERBUFFER, buffer);
            glRenderbufferStorageMultisample(GL_RENDERBUFFER, std::min(samples, 4), format, width, height);
            glFramebufferRenderbuffer(GL_FRAMEBUFFER, use, GL_RENDERBUFFER, buffer);
        }
        glViewport(0, 0, width, height);
        glEnable(GL_DEPTH_TEST);
        glClearColor(0, 0, 0, 0);
        glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    }
    ~TextureTarget() {
        glDisable(GL_DEPTH_TEST);
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, _frames[1]);
        glBlitFramebuffer(0, 0, _width, _height, 0, 0, _width, _height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
        glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(_screen));
        glViewport(_viewport[0], _viewport[1], _viewport[2], _viewport[3]);
        glDeleteRenderbuffers(2, _buffers);
        glDeleteFramebuffers(2, _frames);
    }
    TextureTarget(const TextureTarget&) = delete;

private:
    const int _width, _height;
    GLint _screen = 0, _viewport[4] = {};
    GLuint _frames[2] = {}, _buffers[2] = {};
};

uint32_t MakeTexture(const Bitmap& bitmap) {
    GLuint texture;
    glGenTextures(1, &texture);
    glBindTexture(GL_TEXTURE_2D, texture);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, bitmap.width, bitmap.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 bitmap.pixels.empty() ? nullptr : bitmap.pixels.data());
    return texture;
}

void VisitComponents(const SceneObject& object, const Matrix& toWorld, uint32_t layers, const auto& visit) {
    if (!object.IsActive()) return;
    for (const auto& component : object.Components())
        if (component->IsActive() && (layers >> object.Layer & 1)) visit(*component, toWorld);
    for (const Ref<SceneObject>& child : object.Children())
        VisitComponents(*child, toWorld * child->Place.ToParent(object.Area), layers, visit);
}

} // namespace

SpaceDrawer::SpaceDrawer() : _program(MakeProgram(cSpaceVertexShader, cSpaceFragmentShader)) {
    Bitmap white(1, 1);
    white.pixels = {0xffffffff};
    _white = MakeTexture(white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
}

SpaceDrawer::~SpaceDrawer() {
    for (const auto& [owner, resources] : _resources) Release(resources);
    glDeleteTextures(1, &_white);
    glDeleteProgram(_program);
}

void SpaceDrawer::Release(const Resources& resources) {
    glDeleteTextures(1, &resources.texture);
    glDeleteBuffers(2, resources.buffers);
    glDeleteVertexArrays(1, &resources.vertexArray);
}

SpaceDrawer::Resources& SpaceDrawer::GetResources(Object& owner) {
    const auto found = _resources.find(&owner);
    if (found != _resources.end() && found->second.owner.IsAlive()) return found->second;
    std::erase_if(_resources, [](const auto& entry) {
        if (entry.second.owner.IsAlive()) return false;
        Release(entry.second);
        return true;
    });
    return _resources[&owner] = {.owner = WeakTo(&owner)};
}

Atlas::Place SpaceDrawer::GetPicture(Object& viewer, const Shot& shot, bool isStale) {
    Resources& view = GetResources(viewer);
    if (view.width != shot.width || view.height != shot.height) {
        Release(view);
        view.texture = MakeTexture(Bitmap());
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, shot.width, shot.height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
        view.width = shot.width;
        view.height = shot.height;
        isStale = true;
    }
    const uint32_t texture = view.texture;
    if (isStale) {
        const TextureTarget target(texture, shot.width, shot.height);
        Draw(shot);
    }
    return {{{0, 1}, {1, -1}}, Atlas::PageOf(texture)}; // flipped, because the texture's first row is the lowest
}

uint32_t SpaceDrawer::VertexArrayOf(Mesh& mesh) {
    Resources& resources = GetResources(mesh);
    if (resources.vertexArray) return resources.vertexArray;
    glGenVertexArrays(1, &resources.vertexArray);
    glBindVertexArray(resources.vertexArray);
    glGenBuffers(2, resources.buffers);
    glBindBuffer(GL_ARRAY_BUFFER, resources.buffers[0]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Vertices.size() * sizeof(Mesh::Vertex)),
                 mesh.Vertices.data(), GL_STATIC_DRAW);
    const auto attribute = [](GLuint i, GLint count, size_t offset) {
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, count, GL_FLOAT, GL_FALSE, sizeof(Mesh::Vertex), reinterpret_cast<void*>(offset));
    };
    attribute(0, 3, offsetof(Mesh::Vertex, at));
    attribute(1, 3, offsetof(Mesh::Vertex, normal));
    attribute(2, 2, offsetof(Mesh::Vertex, uv));
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, resources.buffers[1]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Triangles.size() * sizeof(uint32_t)),
                 mesh.Triangles.data(), GL_STATIC_DRAW);
    return resources.vertexArray;
}

uint32_t SpaceDrawer::TextureOf(const std::string& name, Screen& screen) {
    const Ref<Picture> picture = name.empty() ? nullptr : screen.Files.TryPicture(name);
    if (!picture) return _white;
    Resources& resources = GetResources(*picture);
    if (resources.texture) return resources.texture;
    resources.texture = MakeTexture(picture->Draw(1));
    glGenerateMipmap(GL_TEXTURE_2D);
    return resources.texture;
}

int32_t SpaceDrawer::LocationOf(const char* uniform) const { return glGetUniformLocation(_program, uniform); }

void SpaceDrawer::Draw(const Shot& shot) {
    std::vector<SolidToDraw> all;
    const Vec3 eye = shot.camera.Owner().WorldPosition();
    VisitComponents(shot.scene, shot.scene.ToWorld(), shot.camera._layers,
                    [&](Component& component, const Matrix& toWorld) {
                        const auto* solid = CastTo<Solid>(&component);
                        const Ref<Mesh> mesh = solid ? solid->GetMesh() : nullptr;
                        const Vec3 fromEye = toWorld.o.Xyz() - eye;
                        if (mesh) all.push_back({solid, mesh, toWorld, Dot(fromEye, fromEye)});
                    });
    // Transparent solids are drawn last, the farthest first.
    const auto order = [](const SolidToDraw& seen) {
        return seen.solid->_material._Color.a < 1 ? std::pair(1, -seen.distance) : std::pair(0, seen.distance);
    };
    std::ranges::sort(all, {}, order);

    glUseProgram(_program);
    const Matrix toClip = shot.camera.ToClip(static_cast<float>(shot.width) / static_cast<float>(shot.height));
    glUniformMatrix4fv(LocationOf("toClip"), 1, GL_FALSE, &toClip.x.x);
    glUniform3f(LocationOf("eye"), eye.x, eye.y, eye.z);
    SetLights(shot);
    SetSurroundings(shot);
    for (const SolidToDraw& seen : all) Draw(seen, shot.screen);
}

void SpaceDrawer::SetLights(const Shot& shot) {
    std::vector<Vec4> places;
    std::vector<Vec3> colors;
    const auto add = [&](Vec4 place, const Color& color, float intensity) {
        if (places.size() == cMaxLights) return;
        places.push_back(place);
        colors.push_back(Vec3{color.r, color.g, color.b} * intensity);
    };
    VisitComponents(shot.scene, shot.scene.ToWorld(), ~0u, [&](Component& component, const Matrix& toWorld) {
        const auto* light = CastTo<Light>(&component);
        if (!light) return;
        const bool isPoint = light->_kind == LightKind::Point;
        const Vec3 place = isPoint ? toWorld.o.Xyz() : Unit(toWorld.z.Xyz()) * -1;
        add({place.x, place.y, place.z, isPoint ? 1 / (light->_range * light->_range) : -1}, light->_color,
            light->_intensity);
    });
    if (places.empty()) add({-0.45f, 0.75f, -0.6f, -1}, {1, 0.97f, 0.9f}, 0.7f);
    const auto count = static_cast<GLsizei>(places.size());
    glUniform1i(LocationOf("lights"), count);
    glUniform4fv(LocationOf("lightPlace"), count, &places[0].x);
    glUniform3fv(LocationOf("lightColor"), count, &colors[0].x);
}

void SpaceDrawer::SetSurroundings(const Shot& shot) {
    const Surroundings& around = shot.screen.Atmosphere;
    const auto set = [&](const char* name, const Color& color, float amount) {
        glUniform4f(LocationOf(name), color.r, color.g, color.b, amount);
    };
    set("fade", around._WorldFadeColor, around._WorldFade);
    set("wash", shot.tint, shot.tint.a);
    const auto* clear = shot.camera.Owner().Get<DisableCameraFog>();
    set("fog", around._FogColor, clear && clear->IsActive() ? 0 : around._HeightFog);
    glUniform2f(LocationOf("fogHeight"), around._FogHeightMin,
                std::max(around._FogHeightMax, around._FogHeightMin + 1e-4f));
}

void SpaceDrawer::Draw(const SolidToDraw& seen, Screen& screen) {
    const Material& material = seen.solid->_material;
    const Vec3 x = seen.toWorld.x.Xyz(), y = seen.toWorld.y.Xyz(), z = seen.toWorld.z.Xyz();
    const Vec3 normals[] = {Cross(y, z), Cross(z, x), Cross(x, y)}; // correct even if the object is stretched
    const auto color = [&](const char* name, const Color& c, float a) {
        glUniform4f(LocationOf(name), c.r, c.g, c.b, a);
    };
    const uint32_t texture = TextureOf(material._MainTex, screen);
    glBindVertexArray(VertexArrayOf(*seen.mesh));
    glBindTexture(GL_TEXTURE_2D, texture);
    glUniformMatrix4fv(LocationOf("toWorld"), 1, GL_FALSE, &seen.toWorld.x.x);
    glUniformMatrix3fv(LocationOf("turnNormal"), 1, GL_FALSE, &normals[0].x);
    color("color", material._Color, material._Color.a);
    color("tint", material._TintColor, material._TintAmount);
    color("dissolve", material._DissolveGlowColor, material._Dissolve);
    glUniform4fv(LocationOf("textureST"), 1, &material._MainTex_ST.x);
    glUniform4f(LocationOf("look"), material._SelfIllum, material._Metal, material._Gloss, 0);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(seen.mesh->Triangles.size()), GL_UNSIGNED_INT, nullptr);
}

} // namespace Qz::Engine
