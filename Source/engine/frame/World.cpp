#include "engine/frame/World.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"

namespace Qz::Engine {

World::World(const IClock& clock)
    : GameTime(clock), Routines(GameTime), _clock(clock), _lastFrame(clock.Elapsed()), _root(New<SceneObject>()) {
    _root->_world = this;
    _root->_isActive = true;
}

World::~World() {
    Destroy(*_root);
    DestroyDoomed();
}

void World::Frame(Pointer* pointer, Painter* painter) {
    const SynchronizationContext::Scope scope(MainThread);
    const TimeSpan passed = _clock.Elapsed() - _lastFrame;
    _lastFrame = _clock.Elapsed();
    const TimeSpan before = GameTime.Elapsed();
    GameTime.AdvanceScaled(passed);

    if (pointer) pointer->Deliver(*this);
    StartNew();
    Each(&Component::Update);
    Routines.StepFrame();
    MainThread.Pump();
    Animations.Step(static_cast<float>((GameTime.Elapsed() - before).TotalSeconds()),
                    static_cast<float>(passed.TotalSeconds()));
    StartNew();
    Each(&Component::LateUpdate);
    DestroyDoomed();
    if (painter) DrawCanvases(*_root, *painter);
    Routines.StepFrameEnd();
}

void World::Refresh(SceneObject& object) {
    const bool isActive = object._isActiveSelf && object._parent && object._parent->_isActive;
    if (isActive == object._isActive || object.IsDestroyed()) return;
    std::vector<Ref<Component>> components; // a handler may change the tree, or the flags of those behind it
    SetActive(object, isActive, components);
    if (isActive)
        for (const auto& component : components)
            if (!component->_isCreated && component->_owner->_isActive) {
                component->_isCreated = true;
                component->Created();
            }
    for (const auto& component : components) Refresh(*component);
}

void World::Refresh(Component& component) {
    if (component.IsDestroyed()) return;
    if (component._owner->_isActive && !component._isCreated) {
        component._isCreated = true;
        component.Created();
    }
    if (component.IsActive() != component._isRunning) component._isRunning ? Stop(component) : Run(component);
}

void World::SetActive(SceneObject& object, bool isActive, std::vector<Ref<Component>>& components) {
    object._isActive = isActive;
    object._world = this;
    for (const auto& child : object._children) child->_world = this; // so that an inactive one can wake later
    components.insert(components.end(), object._components.begin(), object._components.end());
    for (const auto& child : object._children)
        if (child->_isActiveSelf) SetActive(*child, isActive, components);
}

void World::Run(Component& component) {
    component._isRunning = true;
    _new.push_back(&component);
    component.Enabled();
    for (Routine& routine : std::exchange(component._waiting, {}))
        Routines.Start(std::move(routine), WeakTo<Object>(&component));
}

void World::Stop(Component& component) {
    component._isRunning = false;
    std::ranges::replace(_running, &component, nullptr);
    std::ranges::replace(_new, &component, nullptr);
    Routines.StopAll(WeakTo<Object>(&component));
    component.Disabled();
}

void World::StartNew() {
    for (size_t i = 0; i < _new.size(); ++i) // may grow
        if (Component* component = _new[i]; component && !std::exchange(component->_isStarted, true))
            component->Start();
    if (_new.empty()) return;
    std::ranges::copy(_new, std::back_inserter(_running));
    _new.clear();
    std::erase(_running, nullptr);
    std::ranges::stable_sort(_running, {}, &Component::UpdateOrder);
}

void World::Each(void (Component::*moment)()) {
    for (size_t i = 0; i < _running.size(); ++i)
        if (_running[i]) (_running[i]->*moment)();
}

void World::Destroy(EngineObject& object) { _doomed.push_back(RefTo(&object)); }

void World::DestroyDoomed() {
    for (size_t i = 0; i < _doomed.size(); ++i) { // may grow
        const Ref<EngineObject> doomed = _doomed[i];
        if (doomed->IsDestroyed()) continue;
        if (const Ref<SceneObject> object = doomed.As<SceneObject>()) {
            object->SetActive(false);
            DestroyTree(*object);
            object->SetParent(nullptr);
        } else {
            Component& component = *doomed.Cast<Component>();
            DestroyOne(component);
            std::erase(component._owner->_components, doomed);
        }
    }
    _doomed.clear();
}

void World::DestroyTree(SceneObject& object) {
    for (const auto& component : std::vector(object._components)) DestroyOne(*component);
    for (const auto& child : std::vector(object._children)) DestroyTree(*child);
    object._isDestroyed = true;
}

void World::DestroyOne(Component& component) {
    if (component.IsDestroyed()) return;
    if (component._isRunning) Stop(component);
    if (component._isCreated) component.Destroyed();
    component._waiting.clear();
    component._isDestroyed = true;
}

} // namespace Qz::Engine
