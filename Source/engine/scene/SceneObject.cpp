#include "engine/scene/SceneObject.h"

#include "engine/frame/World.h"

namespace Qz::Engine {

void SceneObject::Describe(DescriptionOf<SceneObject>& type) {
    type.Constructor<>();
    type.Field("name", &SceneObject::Name);
    type.Field("active", &SceneObject::_isActiveSelf);
    type.Field("place", &SceneObject::Place);
    type.Field("layer", &SceneObject::Layer);
    type.Method("SetActive", &SceneObject::SetActive, {"isActive"});
}

SceneObject::~SceneObject() {
    for (const auto& child : _children) child->_parent = nullptr; // the children may still be referenced elsewhere
    for (const auto& component : _components) component->_owner = nullptr;
}

void SceneObject::SetActive(bool isActive) {
    _isActiveSelf = isActive;
    FieldsChanged();
}

void SceneObject::SetNew() {
    if (_world) _newSince = _world->FrameNumber();
}

void SceneObject::FieldsChanged() {
    if (_world) _world->Refresh(*this);
}

size_t SceneObject::Index() const {
    if (!_parent) return 0;
    const auto& siblings = _parent->_children;
    return static_cast<size_t>(std::ranges::find(siblings, this, &Ref<SceneObject>::Get) - siblings.begin());
}

bool SceneObject::IsBelow(const SceneObject& other) const noexcept {
    const SceneObject* object = this;
    while (object && object != &other) object = object->_parent;
    return object;
}

void SceneObject::SetParent(SceneObject* parent, size_t index, Keep keep) {
    if (_isEnding) return; // an object that is being destroyed can't be moved
    if (parent && parent->IsBelow(*this)) throw ArgumentException(Name + " can't be put below itself.", "parent");
    const Ref<SceneObject> self = RefTo(this);
    if (keep == Keep::WorldPlace) SetWorldTransform(ToWorld(), parent);
    if (_parent) std::erase(_parent->_children, self);
    _parent = parent;
    if (parent) {
        auto& siblings = parent->_children;
        siblings.insert(siblings.begin() + static_cast<ptrdiff_t>(std::min(index, siblings.size())), self);
        if (parent->_world) EnterWorld(*parent->_world);
    }
    FieldsChanged();
}

void SceneObject::EnterWorld(World& world) {
    if (_world == &world) return;
    if (_world) throw InvalidOperationException(Name + " belongs to another world.");
    _world = &world;
    for (const auto& child : _children) child->EnterWorld(world);
}

SceneObject* SceneObject::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    for (const auto& child : _children) {
        if (child->Name != path.substr(0, slash)) continue;
        SceneObject* found = slash == path.npos ? child.Get() : child->Find(path.substr(slash + 1));
        if (found) return found;
    }
    return nullptr;
}

Component* SceneObject::Add(Ref<Component> component) {
    component->_owner = this;
    _components.push_back(component);
    if (_world) {
        if (_world->Inject) _world->Inject(*component);
        _world->Refresh(*component);
    }
    return component.Get();
}

Component* SceneObject::Get(const Type& type) const {
    for (const auto& component : _components)
        if (!component->IsDestroyed() && component->GetType().IsA(type)) return component.Get();
    return nullptr;
}

} // namespace Qz::Engine
