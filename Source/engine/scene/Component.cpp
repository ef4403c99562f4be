#include "engine/scene/Component.h"

#include "engine/frame/World.h"
#include "runtime/types/Types.h"

namespace Qz::Engine {

void Component::Describe(DescriptionOf<Component>& type) { type.Field("enabled", &Component::_isEnabled); }

SceneObject& Component::Owner() const {
    if (!_owner) RaiseNullReference();
    return *_owner;
}

World& Component::GetWorld() const {
    World* world = Owner().GetWorld();
    if (!world) throw InvalidOperationException(Owner().Name + " isn't in a world yet.");
    return *world;
}

bool Component::IsActive() const noexcept { return _isEnabled && !_isEnding && _owner && _owner->IsActive(); }

void Component::SetEnabled(bool isEnabled) {
    _isEnabled = isEnabled;
    FieldsChanged();
}

void Component::FieldsChanged() {
    if (_owner && _owner->GetWorld()) _owner->GetWorld()->Refresh(*this);
}

RoutineId Component::StartRoutine(Routine routine) {
    if (_isEnding) return {};
    _hasRoutines = true;
    return GetWorld().Routines.Start(_isRunning ? std::move(routine) : BeginOnceActive(*this, std::move(routine)),
                                     WeakTo<Object>(this));
}

void Component::StopRoutine(RoutineId routine) { GetWorld().Routines.Stop(routine); }

// Waits until the component is active. Stops waiting when the component's object is destroyed, because the routine
// itself may keep the component alive.
Routine Component::BeginOnceActive(Component& component, Routine routine) {
    for (; !component._isRunning; co_await NextFrame())
        if (!component._owner) co_return;
    co_await std::move(routine);
}

// Returns all component types. The list is cached, because templates need it often. Each call only adds the types that
// were registered since the previous call.
static std::span<const Type* const> ComponentTypes() {
    thread_local std::vector<const Type*> tComponents;
    thread_local size_t tSeen = 0;
    for (const auto all = Types::All(); tSeen < all.size(); ++tSeen)
        if (all[tSeen]->IsA(TypeOf<Component>())) tComponents.push_back(all[tSeen]);
    return tComponents;
}

const Type& FindComponentType(std::string_view name) {
    const Type* found = nullptr;
    for (const Type* type : ComponentTypes()) {
        if (type->Name() != name && type->FullName() != name) continue;
        if (const Type* other = std::exchange(found, type))
            throw KeyNotFoundException(std::string(name) + " is " + other->FullName() + " or " + type->FullName() +
                                       ": say which.");
    }
    if (!found) throw KeyNotFoundException("No component is called " + std::string(name) + ".");
    return *found;
}

} // namespace Qz::Engine
