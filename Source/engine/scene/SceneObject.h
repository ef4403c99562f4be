#pragma once
// One node of a scene: its place in the tree, its place on the screen, and its components.
#include "engine/math/Vectors.h"
#include "engine/scene/Component.h"

namespace Qz::Engine {

struct Placement {
    static void Describe(DescriptionOf<Placement>& type);
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}; // fractions of the parent's rectangle
    Vec2 pivot{0.5f, 0.5f}; // what of this rectangle stands at the anchors and is turned about
    Vec2 position;          // from there
    Vec2 size{100, 100};    // beyond what the anchors span
    Vec2 scale{1, 1};
    Vec3 turn; // degrees
    float depth = 0;
};

class SceneObject : public EngineObject {
public:
    static void Describe(DescriptionOf<SceneObject>& type);

    std::string Name;
    Placement Place;

    bool IsActiveSelf() const noexcept { return _isActiveSelf; }
    bool IsActive() const noexcept { return _isActive; } // itself and all above it
    void SetActive(bool isActive);

    SceneObject* Parent() const noexcept { return _parent; }
    const std::vector<Ref<SceneObject>>& Children() const noexcept { return _children; }
    void SetParent(SceneObject* parent, size_t index = SIZE_MAX); // keeps its Placement
    SceneObject* Find(std::string_view path) const;               // "Rows/Row/Label"; null if there is none

    Component* Add(Ref<Component> component);
    const std::vector<Ref<Component>>& Components() const noexcept { return _components; }
    Component* Get(const Type& type) const; // the first of that type, or null
    template<class T> T* Get() const { return dynamic_cast<T*>(Get(TypeOf<T>())); }
    template<class T> T* GetAbove() const {
        for (const SceneObject* o = this; o; o = o->_parent)
            if (T* found = o->Get<T>()) return found;
        return nullptr;
    }

    // Copies described fields, never the state of a running component; references inside the tree lead into the copy.
    Ref<SceneObject> Instantiate(SceneObject* parent) const;

    World* GetWorld() const noexcept { return _world; }

    // Since the last layout.
    Rect Area;     // in its own space, whose origin is the pivot
    Matrix ToClip; // from there to the screen, which reaches from -1 to 1

private:
    friend class World;
    friend class Component;

    Ref<SceneObject> CopyTree(std::unordered_map<const Object*, Object*>& copies) const;

    SceneObject* _parent = nullptr;
    World* _world = nullptr;
    std::vector<Ref<SceneObject>> _children;
    std::vector<Ref<Component>> _components;
    bool _isActiveSelf = true, _isActive = false;
};

} // namespace Qz::Engine
