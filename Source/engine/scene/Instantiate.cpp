// Copies trees of scene objects. Only described fields are copied.
#include "engine/frame/World.h"

namespace Qz::Engine {

using Copies = std::unordered_map<const Object*, Object*>;

static void CopyFields(const Object& from, Object& to) {
    for (const Type* type = &from.GetType(); type; type = type->Base())
        for (const Field& field : type->Fields())
            field.storage->assign(const_cast<void*>(field.AddressIn(to)), field.AddressIn(from));
}

// Replaces references to the originals with references to their copies, even inside records and lists.
static void RedirectReferences(void* at, const Storage& storage, const Copies& copies) {
    if (storage.ref) {
        const auto copy = copies.find(storage.ref->target(at));
        if (copy != copies.end()) storage.ref->set(at, copy->second);
    } else if (storage.optional) {
        if (const void* content = storage.optional->find(at))
            RedirectReferences(const_cast<void*>(content), *storage.optional->content, copies);
    } else if (storage.elements && storage.elements->first) {
        const Storage& each = *storage.elements->element;
        if (!each.ref && !each.elements && each.type->Kind() != TypeKind::Record) return;
        auto* element = static_cast<std::byte*>(storage.elements->first(at));
        for (size_t i = 0; i < storage.elements->count(at); ++i, element += each.size)
            RedirectReferences(element, each, copies);
    } else if (storage.type->Kind() == TypeKind::Record && !storage.isTrivial) { // trivial records hold no references
        for (const Field& field : storage.type->Fields())
            RedirectReferences(static_cast<std::byte*>(at) + field.offset, *field.storage, copies);
    }
}

static void RedirectFields(Object& object, const Copies& copies) {
    for (const Type* type = &object.GetType(); type; type = type->Base())
        for (const Field& field : type->Fields())
            RedirectReferences(const_cast<void*>(field.AddressIn(object)), *field.storage, copies);
}

Ref<SceneObject> SceneObject::CopyTree(Copies& copies) const {
    Ref<SceneObject> copy = New<SceneObject>();
    copies[this] = copy.Get();
    CopyFields(*this, *copy);
    for (const auto& component : _components) {
        if (component->IsDestroyed()) continue;
        const Ref<Component> made = component->GetType().New().As<Ref<Component>>();
        copies[component.Get()] = made.Get();
        CopyFields(*component, *made);
        copy->Add(made);
    }
    for (const auto& child : _children)
        if (!child->IsDestroyed()) child->CopyTree(copies)->SetParent(copy.Get());
    return copy;
}

Ref<SceneObject> SceneObject::Instantiate(SceneObject* parent) const {
    if (parent) {
        const Ref<SceneObject> copy = parent->_world ? Instantiate(*parent->_world) : Instantiate(nullptr);
        copy->SetParent(parent);
        return copy;
    }
    Copies copies;
    Ref<SceneObject> copy = CopyTree(copies);
    copy->EachBelow(Among::All, [&](const SceneObject& object) {
        for (const auto& component : object._components) RedirectFields(*component, copies);
    });
    return copy;
}

Ref<SceneObject> SceneObject::Instantiate(const World& world) const {
    Ref<SceneObject> copy = Instantiate(nullptr);
    if (world.Inject)
        for (Component* component : copy->GetAllBelow<Component>()) world.Inject(*component);
    return copy;
}

} // namespace Qz::Engine
