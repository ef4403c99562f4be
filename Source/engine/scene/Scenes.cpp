#include "engine/scene/Scenes.h"

namespace Qz::Engine {

SceneObject& Scenes::Open(const std::string& name, const SceneObject& model) {
    if (Find(name)) throw InvalidOperationException("The scene " + name + " is open already.");
    const Ref<SceneObject> inactiveParent = New<SceneObject>(); // no component runs before the scene is in `_open`
    inactiveParent->SetActive(false);
    inactiveParent->SetParent(&_world.Root());
    const Ref<SceneObject> scene = model.Instantiate(inactiveParent.Get());
    scene->Name = name;
    _open.emplace_back(scene.Get());
    if (!_active) Activate(scene.Get());
    scene->SetParent(&_world.Root());
    inactiveParent->SetParent(nullptr);
    if (Opened) Opened(name);
    return *scene;
}

void Scenes::Close(std::string_view name) {
    SceneObject* scene = Find(name);
    if (!scene) return;
    std::erase_if(_open, [&](const Handle<SceneObject>& open) { return !open || open.Get() == scene; });
    if (_active.Get() == scene) Activate(_open.empty() ? nullptr : _open.front().Get());
    if (Closed) Closed(scene->Name);
    _world.Destroy(*scene);
}

SceneObject* Scenes::Find(std::string_view name) const {
    for (SceneObject* scene : All())
        if (scene->Name == name) return scene;
    return nullptr;
}

std::vector<SceneObject*> Scenes::All() const {
    std::vector<SceneObject*> all;
    for (const auto& scene : _open)
        if (scene) all.push_back(scene.Get());
    return all;
}

SceneObject& Scenes::Active() const {
    if (!_active) throw InvalidOperationException("No scene is open.");
    return *_active;
}

void Scenes::MakeActive(SceneObject& scene) {
    if (Find(scene.Name) != &scene) throw ArgumentException(scene.Name + " isn't an open scene.", "scene");
    Activate(&scene);
}

void Scenes::Activate(SceneObject* scene) {
    if (_active.Get() == scene) return;
    const std::string from = _active ? _active->Name : "";
    _active = scene;
    if (ActiveChanged) ActiveChanged(from, scene ? scene->Name : "");
}

} // namespace Qz::Engine
