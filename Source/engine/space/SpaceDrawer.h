#pragma once
// Draws what cameras see into textures of their own, for a Batch to show. Scenes use it through CameraView.h.
//
//     Atlas::Place picture = batch.Space().Take(viewer, {camera, scene, screen, 256, 256}, hasMoved);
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
        const SceneObject& scene; // shown with all that is below it
        Screen& screen;
        int width, height; // in pixels
        Color tint = {0, 0, 0, 0};
    };
    SpaceDrawer();
    ~SpaceDrawer();
    SpaceDrawer(const SpaceDrawer&) = delete;

    // Returns the viewer's picture. It is only drawn again if it is stale or has another size, and is kept until the
    // viewer is destroyed.
    Atlas::Place Take(Object& viewer, const Shot& shot, bool isStale);

private:
    // The textures and buffers that the driver stores for an object, until the object is destroyed.
    struct Held {
        WeakRef<Object> owner;
        uint32_t texture = 0; // for a picture or a view
        int width = 0, height = 0;
        uint32_t vertexArray = 0, buffers[2] = {}; // for a mesh
    };
    struct Seen {
        const Solid* solid;
        Ref<Mesh> mesh;
        Matrix toWorld;
        float distance;
    };

    Held& For(Object& owner); // adds an empty one if there is none
    static void Release(const Held& held);
    uint32_t VertexArrayOf(Mesh& mesh);
    uint32_t TextureOf(const std::string& picture, Screen& screen);

    void Draw(const Shot& shot);
    void SetLights(const Shot& shot);
    void SetSurroundings(const Shot& shot);
    void Draw(const Seen& seen, Screen& screen);
    int32_t PlaceOf(const char* uniform) const;

    uint32_t _program = 0;
    uint32_t _white = 0; // the texture for materials without one
    std::unordered_map<const Object*, Held> _held;
};

} // namespace Qz::Engine
