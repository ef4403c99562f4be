#pragma once
// A node in the tree of a scene, with its placement on the screen and its components.
//
//     SceneObject& title = *card.Find("Head/Title");
//     title.Get<Label>()->_text = "Bingo";
//     Ref<SceneObject> daub = templates.Get("Daub").Instantiate(&space);    // also enables its components
//     daub->SetParent(&tray, 0, Keep::WorldPlace);                          // becomes the first child, without moving
//     world.Destroy(*daub);
//
// An object is owned by its parent. All other references to it are Handles.
#include "engine/math/Vectors.h"
#include "engine/scene/Cast.h"

namespace Qz::Engine {

struct Placement {
    static void Describe(DescriptionOf<Placement>& type);
    Vec2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}; // fractions of the parent's rectangle
    Vec2 pivot{0.5f, 0.5f}; // point of the rectangle that `position` places, and around which the rectangle rotates
    Vec2 position;          // relative to the anchors
    Vec2 size{100, 100};    // added to the distance between the anchors
    Vec2 scale{1, 1};
    Vec3 turn; // rotation in degrees
    float depth = 0;
    float depthScale = 1; // scales 3D objects along the z axis

    Vec2 AnchorIn(const Rect& parent) const; // returns the point from which `position` is measured
    Matrix ToParent(const Rect& parent) const;
};

enum class Keep : uint8_t { Placement, WorldPlace };
enum class Among : uint8_t { All, Active };

class SceneObject : public EngineObject {
public:
    static void Describe(DescriptionOf<SceneObject>& type);
    SceneObject() = default;
    ~SceneObject() override;

    std::string Name;
    Placement Place;
    int32_t Layer = 0; // 0 to 31; each camera shows a selection of layers

    bool IsActiveSelf() const noexcept { return _isActiveSelf; }
    bool IsActive() const noexcept { return _isActive; } // also false if an ancestor is inactive
    void SetActive(bool isActive);
    // Returns the number of the frame in which the object has appeared. If it was only hidden and shown again in one
    // frame, it hasn't appeared, because players have seen it all the time.
    int32_t NewSince() const noexcept { return _newSince; }
    void SetNew(); // call this when the object begins to show something else: it counts as having appeared

    SceneObject* Parent() const noexcept { return _parent; }
    const std::vector<Ref<SceneObject>>& Children() const noexcept { return _children; }
    size_t Index() const; // among its siblings
    // With the current parent, this only changes the index. An object without a parent is inactive, and isn't part of a
    // scene.
    void SetParent(SceneObject* parent, size_t index = SIZE_MAX, Keep keep = Keep::Placement);
    bool IsBelow(const SceneObject& other) const noexcept; // also true if both are the same object

    SceneObject* Find(std::string_view path) const; // such as "Rows/Row/Label"; null if there is none

    Component* Add(Ref<Component> component);
    template<class T> T& Add() { return static_cast<T&>(*Add(New<T>())); }
    const std::vector<Ref<Component>>& Components() const noexcept { return _components; }
    Component* Get(const Type& type) const; // returns the first component of that type, or null
    template<class T> T* Get() const {
        for (const auto& component : _components)
            if (T* found = CastTo<T>(component.Get()); found && !component->IsDestroyed()) return found;
        return nullptr;
    }
    // Returns the nearest component of type T on this object or its ancestors, or null.
    template<class T> T* GetAbove() const {
        for (const SceneObject* o = this; o; o = o->_parent)
            if (T* found = o->Get<T>()) return found;
        return nullptr;
    }
    template<class T> T* GetBelow(Among among = Among::All) const {
        if (among == Among::Active && !_isActive) return nullptr;
        if (T* found = Get<T>()) return found;
        for (const auto& child : _children)
            if (T* found = child->GetBelow<T>(among)) return found;
        return nullptr;
    }
    // Returns all components of type T on this object and below it, in the order of the tree.
    template<class T> std::vector<T*> GetAllBelow(Among among = Among::All) const {
        std::vector<T*> all;
        EachBelow(among, [&](const SceneObject& object) {
            for (const auto& component : object._components)
                if (T* found = component->IsDestroyed() ? nullptr : dynamic_cast<T*>(component.Get()))
                    all.push_back(found);
        });
        return all;
    }

    // Copies this object and everything below it. Only described fields are copied, but not the state of running
    // components. References within the tree are redirected to the copies. World::Inject is called before the copy gets
    // its parent, because the copy may then become active.
    Ref<SceneObject> Instantiate(SceneObject* parent) const;
    Ref<SceneObject> Instantiate(const World& world) const; // for a copy that is added to this world later

    World* GetWorld() const noexcept { return _world; } // null until the object is first added to a world

    // Results of the last layout.
    Rect Area;     // rectangle in local space, with the pivot as the origin
    Matrix ToClip; // from local space to clip space

    // Returns the transformation from local space to world space, calculated from the current placements.
    Matrix ToWorld() const;
    Vec3 WorldPosition() const;
    void SetWorldPosition(Vec3 position);

    void FieldsChanged() override;

private:
    friend class World;
    friend class Component;

    void EachBelow(Among among, const auto& visit) const {
        if (among == Among::Active && !_isActive) return;
        visit(*this);
        for (const auto& child : _children) child->EachBelow(among, visit);
    }
    void EnterWorld(World& world);
    void SetWorldTransform(const Matrix& toWorld, SceneObject* parent);
    Ref<SceneObject> CopyTree(std::unordered_map<const Object*, Object*>& copies) const;

    SceneObject* _parent = nullptr;
    World* _world = nullptr;
    std::vector<Ref<SceneObject>> _children;
    std::vector<Ref<Component>> _components;
    bool _isActiveSelf = true, _isActive = false;
    int32_t _newSince = 0, _hiddenIn = -1; // numbers of frames
};

} // namespace Qz::Engine
