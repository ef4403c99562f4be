#pragma once
// The open scenes, by name. Objects that don't belong to a particular scene are added to the active one.
//
//     Scenes scenes(world);
//     SceneObject& room = scenes.Open("ZidorRoom", templates.Get("Scenes/ZidorRoom"));   // first scene becomes active
//     scenes.MakeActive(room);
//     templates.Get("Flyoff").Instantiate(&scenes.Active());
//     scenes.Close("ZidorRoom");                                                         // at the end of the frame
#include "engine/frame/World.h"

#include <functional>

namespace Qz::Engine {

class Scenes {
public:
    explicit Scenes(World& world) : _world(world) {}

    // Returns an object whose children are the scene's root objects. Throws if a scene with that name is already open.
    SceneObject& Open(const std::string& name, const SceneObject& model);
    void Close(std::string_view name); // does nothing if there is no such scene
    SceneObject* Find(std::string_view name) const;
    std::vector<SceneObject*> All() const; // in the order in which they were opened

    SceneObject& Active() const; // throws if no scene is open
    void MakeActive(SceneObject& scene);
    // Called with the names of the scenes. A name is empty if no scene is open.
    std::function<void(const std::string& from, const std::string& to)> ActiveChanged;
    std::function<void(const std::string& name)> Opened, Closed;

private:
    void Activate(SceneObject* scene);

    World& _world;
    std::vector<Handle<SceneObject>> _open;
    Handle<SceneObject> _active;
};

} // namespace Qz::Engine
