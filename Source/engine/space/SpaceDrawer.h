#pragma once
// Renders the views of cameras into textures for a Batch. Scenes use it through CameraView.h.
//
//     Atlas::Place picture = batch.GetSpaceDrawer().GetPicture(viewer, {camera, scene, screen, 256, 256}, hasMoved);
//     batch.Add(toClip, {.area = area, .kind = Quad::Picture, .source = picture});
#include "engine/render/Atlas.h"
#include "engine/space/Solid.h"

namespace Qz::Engine {

class Camera;
class Screen;

class SpaceDrawer {
public:
    struct Shot {
        const Camera& camera;
        const SceneObject& scene; // drawn with everything below it
        Screen& screen;
        int width, height; // in pixels
        Color tint = {0, 0, 0, 0};
    };
    SpaceDrawer();
    ~SpaceDrawer();
    SpaceDrawer(const SpaceDrawer&) = delete;

    // Returns the viewer's picture. It is only redrawn if it is stale, or if its size has changed. It is kept until the
    // viewer is destroyed.
    Atlas::Place GetPicture(Object& viewer, const Shot& shot, bool isStale);

private:
    // The OpenGL textures and buffers of an object. They are released after the object is destroyed.
    struct Resources {
        WeakRef<Object> owner;
        uint32_t texture = 0; // for a picture or a view
        int width = 0, height = 0;
        uint32_t vertexArray = 0, buffers[2] = {}; // for a mesh
    };
    struct SolidToDraw {
        const Solid* solid;
        Ref<Mesh> mesh;
        Matrix toWorld;
        float distance;
    };

    Resources& GetResources(Object& owner); // adds an empty entry if there is none
    static void Release(const Resources& resources);
    uint32_t VertexArrayOf(Mesh& mesh);
    uint32_t TextureOf(const std::string& picture, Screen& screen);

    void Draw(const Shot& shot);
    void SetLights(const Shot& shot);
    void SetSurroundings(const Shot& shot);
    void Draw(const SolidToDraw& seen, Screen& screen);
    int32_t LocationOf(const char* uniform) const;

    uint32_t _program = 0;
    uint32_t _white = 0; // texture for materials that have none
    std::unordered_map<const Object*, Resources> _resources;
};

} // namespace Qz::Engine
