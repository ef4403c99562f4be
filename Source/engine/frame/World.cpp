#include "engine/frame/World.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/Pointer.h"
#include "runtime/tasks/UnseenFailures.h"

namespace Qz::Engine {

// Runs one part of a frame. An exception is reported, and the other parts still run.
static void Guarded(const auto& part) {
    try {
        part();
    } catch (...) {
        ReportUnseenFailure(std::current_exception());
    }
}
static void Call(Component& component, void (Component::*handler)()) {
    Guarded([&] { (component.*handler)(); });
}

World::World(const IClock& clock)
    : GameTime(clock), Routines(GameTime), _clock(clock), _lastFrame(clock.Elapsed()), _root(New<SceneObject>()) {
    _root->_world = this;
    _root->_isActive = true;
    MainThread.MakeDefault(); // coroutines that start between two frames also resume within a frame
}

World::~World() {
    Destroy(*_root);
    DestroyDoomed();
}

void World::Frame(Pointer* pointer, Painter* painter) {
    const SynchronizationContext::Scope scope(MainThread);
    AdvanceTime();
    if (pointer) Guarded([&] { pointer->Deliver(*this); });
    StartNewComponents();
    CallRunning(&Component::Update);
    Routines.StepFrame();
    Guarded([&] { MainThread.Pump(); });
    Animations.Step(_frameSeconds, _realFrameSeconds);
    CallRunning(&Component::Animate);
    StartNewComponents();
    CallRunning(&Component::LateUpdate);
    DestroyDoomed();
    if (painter) DrawCanvases(*_root, *painter);
    Routines.StepFrameEnd();
}

void World::AdvanceTime() {
    ++_frameNumber;
    const TimeSpan now = _clock.Elapsed(), before = GameTime.Elapsed();
    const TimeSpan passed = std::min(now - std::exchange(_lastFrame, now), cLongestFrame);
    GameTime.AdvanceScaled(passed);
    _realFrameSeconds = static_cast<float>(passed.TotalSeconds());
    _frameSeconds = static_cast<float>((GameTime.Elapsed() - before).TotalSeconds());
}

void World::Refresh(SceneObject& object) {
    const bool hasActiveParent = object._parent ? object._parent->_isActive : &object == _root.Get();
    const bool isActive = object._isActiveSelf && !object._isEnding && hasActiveParent;
    if (isActive == object._isActive) return;
    std::vector<Affected> affected; // collected first, because handlers may change the tree or the flags in it
    SetActive(object, isActive, affected);
    if (isActive)
        for (const auto& [owner, component] : affected) CallCreatedOnce(*component);
    for (const auto& [owner, component] : affected) Refresh(*component);
}

void World::Refresh(Component& component) {
    CallCreatedOnce(component);
    if (component.IsActive() != component._isRunning) {
        if (component._isRunning)
            Stop(component);
        else
            Run(component);
    }
}

void World::SetActive(SceneObject& object, bool isActive, std::vector<Affected>& affected) {
    object._isActive = isActive;
    if (!isActive)
        object._hiddenIn = _frameNumber;
    else if (object._hiddenIn != _frameNumber)
        object.SetNew();
    for (const auto& component : object._components) affected.push_back({RefTo(&object), component});
    for (const auto& child : object._children)
        if (child->_isActiveSelf && !child->_isEnding) SetActive(*child, isActive, affected);
}

void World::CallCreatedOnce(Component& component) {
    if (component._isCreated || component._isEnding || !component._owner || !component._owner->_isActive) return;
    component._isCreated = true;
    Call(component, &Component::Created);
}

void World::Run(Component& component) {
    component._isRunning = true;
    if (!std::exchange(component._isListed, true)) _new.push_back(RefTo(&component));
    Call(component, &Component::Enabled);
}

void World::Stop(Component& component) {
    component._isRunning = false;
    _hasStopped = true;
    if (std::exchange(component._hasRoutines, false)) Routines.StopAll(WeakTo<Object>(&component));
    Call(component, &Component::Disabled);
}

void World::StartNewComponents() {
    for (size_t i = 0; i < _new.size(); ++i) { // by index, because `_new` may grow
        const Ref<Component> component = _new[i];
        if (!component->_isRunning) {
            component->_isListed = false; // lets Run add the component to `_new` again
            _new[i] = nullptr;
        } else if (!std::exchange(component->_isStarted, true)) {
            Call(*component, &Component::Start);
        }
    }
    std::erase(_new, nullptr);
    if (_new.empty() && !_hasStopped) return;
    _hasStopped = false;
    std::ranges::move(_new, std::back_inserter(_running));
    _new.clear();
    std::erase_if(_running, [](const Ref<Component>& component) {
        return !component->_isRunning && std::exchange(component->_isListed, false);
    });
    const auto order = [](const Ref<Component>& component) { return component->UpdateOrder(); };
    if (!std::ranges::is_sorted(_running, {}, order)) std::ranges::stable_sort(_running, {}, order);
}

void World::CallRunning(void (Component::*handler)()) {
    for (const auto& component : _running)
        if (component->_isRunning) Call(*component, handler);
}

void World::Destroy(EngineObject& object) { _doomed.push_back(RefTo(&object)); }

void World::DestroyDoomed() {
    for (size_t i = 0; i < _doomed.size(); ++i) DestroyNow(*Ref(_doomed[i])); // by index, because `_doomed` may grow
    const auto gone = std::exchange(_doomed, {});                             // their destructors may call Destroy
}

void World::DestroyNow(EngineObject& doomed) {
    if (doomed._isEnding) return;
    const Ref<EngineObject> self = RefTo(&doomed);
    if (const Ref<SceneObject> object = self.As<SceneObject>()) {
        object->_isEnding = true;
        Refresh(*object);
        DestroyTree(*object);
        if (object->_parent) std::erase(object->_parent->_children, object);
        object->_parent = nullptr;
    } else {
        const Ref<Component> component = self.Cast<Component>();
        DestroyOne(*component);
        if (SceneObject* owner = std::exchange(component->_owner, nullptr)) std::erase(owner->_components, component);
    }
}

// Disabled and Destroyed may add objects to the tree, destroy them, or move them elsewhere. So the search is repeated
// until no component and no child is left.
void World::DestroyTree(SceneObject& object) {
    object._isEnding = true;
    const auto findRemaining = [&] {
        return std::ranges::find_if(object._components, [](const auto& component) { return !component->_isEnding; });
    };
    for (auto next = findRemaining(); next != object._components.end(); next = findRemaining()) DestroyOne(*Ref(*next));
    for (bool isDone = false; !isDone;) {
        isDone = true;
        for (size_t i = 0; i < object._children.size(); ++i) {
            const Ref<SceneObject> child = object._children[i];
            if (child->IsDestroyed()) continue;
            DestroyTree(*child);
            isDone = false;
        }
    }
    object._isDestroyed = true;
}

void World::DestroyOne(Component& component) {
    if (component._isEnding) return;
    component._isEnding = true;
    if (component._isRunning) Stop(component);
    if (component._isCreated) Call(component, &Component::Destroyed);
    if (component._hasRoutines) Routines.StopAll(WeakTo<Object>(&component));
    component._isDestroyed = true;
}

} // namespace Qz::Engine
