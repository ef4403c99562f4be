#include "engine/scene/SceneObject.h"

#include "engine/frame/World.h"

namespace Qz::Engine {

QZ_RECORD(Placement, anchorMin, anchorMax, pivot, position, size, scale, turn, depth)
void Component::Describe(DescriptionOf<Component>& type) { type.Field("enabled", &Component::_isEnabled); }
void SceneObject::Describe(DescriptionOf<SceneObject>& type) {
    type.Constructor<>();
    type.Field("name", &SceneObject::Name);
    type.Field("active", &SceneObject::_isActiveSelf);
    type.Field("place", &SceneObject::Place);
}

World& Component::GetWorld() const noexcept { return *_owner->GetWorld(); }
bool Component::IsActive() const noexcept { return _isEnabled && _owner && _owner->IsActive(); }

void Component::SetEnabled(bool isEnabled) {
    _isEnabled = isEnabled;
    if (_owner && _owner->_world) _owner->_world->Refresh(*this);
}

void Component::StartRoutine(Routine routine) {
    if (_isRunning)
        GetWorld().Routines.Start(std::move(routine), WeakTo<Object>(this));
    else
        _waiting.push_back(std::move(routine));
}

void SceneObject::SetActive(bool isActive) {
    _isActiveSelf = isActive;
    if (_world) _world->Refresh(*this);
}

void SceneObject::SetParent(SceneObject* parent, size_t index) {
    const Ref<SceneObject> self = RefTo(this);
    if (_parent) std::erase(_parent->_children, self);
    _parent = parent;
    if (parent) {
        auto& siblings = parent->_children;
        siblings.insert(siblings.begin() + static_cast<ptrdiff_t>(std::min(index, siblings.size())), self);
        if (parent->_world) _world = parent->_world;
    }
    if (_world) _world->Refresh(*this);
}

SceneObject* SceneObject::Find(std::string_view path) const {
    const size_t slash = path.find('/');
    for (const auto& child : _children)
        if (child->Name == path.substr(0, slash))
            return slash == path.npos ? child.Get() : child->Find(path.substr(slash + 1));
    return nullptr;
}

Component* SceneObject::Add(Ref<Component> component) {
    component->_owner = this;
    _components.push_back(component);
    if (_world) _world->Refresh(*component);
    return component.Get();
}

Component* SceneObject::Get(const Type& type) const {
    for (const auto& component : _components)
        if (!component->IsDestroyed() && component->GetType().IsA(type)) return component.Get();
    return nullptr;
}

// Visits what a type describes, its bases' fields too.
static void EachField(const Type* type, const auto& visit) {
    for (; type; type = type->Base())
        for (const Field& field : type->Fields()) visit(field);
}

static void CopyFields(const Object& from, Object& to) {
    EachField(&from.GetType(), [&](const Field& field) {
        field.storage->assign(const_cast<void*>(field.AddressIn(to)), field.AddressIn(from));
    });
}

static void Aim(void* at, const Storage& storage, const std::unordered_map<const Object*, Object*>& copies) {
    if (storage.ref) {
        const auto copy = copies.find(storage.ref->target(at));
        if (copy != copies.end()) storage.ref->lead(at, copy->second);
    } else if (storage.elements && storage.elements->first && storage.elements->element->ref) {
        auto* element = static_cast<std::byte*>(storage.elements->first(at));
        for (size_t i = 0; i < storage.elements->count(at); ++i, element += storage.elements->element->size)
            Aim(element, *storage.elements->element, copies);
    }
}

Ref<SceneObject> SceneObject::CopyTree(std::unordered_map<const Object*, Object*>& copies) const {
    Ref<SceneObject> copy = New<SceneObject>();
    copies[this] = copy.Get();
    CopyFields(*this, *copy);
    for (const auto& component : _components) {
        const Ref<Component> made = component->GetType().New().As<Ref<Component>>();
        copies[component.Get()] = made.Get();
        CopyFields(*component, *made);
        copy->Add(made);
    }
    for (const auto& child : _children) child->CopyTree(copies)->SetParent(copy.Get());
    return copy;
}

Ref<SceneObject> SceneObject::Instantiate(SceneObject* parent) const {
    std::unordered_map<const Object*, Object*> copies;
    Ref<SceneObject> copy = CopyTree(copies);
    for (const auto& [original, made] : copies)
        EachField(&made->GetType(),
                  [&](const Field& field) { Aim(const_cast<void*>(field.AddressIn(*made)), *field.storage, copies); });
    if (parent) copy->SetParent(parent);
    return copy;
}

} // namespace Qz::Engine
