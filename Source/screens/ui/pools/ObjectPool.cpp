#include "screens/ui/pools/ObjectPool.h"

#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(PoolMember, Component)

ObjectPool::ObjectPool(SceneObject& activeParent) : _activeParent(&activeParent) {
    const Ref<SceneObject> inactiveParent = New<SceneObject>();
    inactiveParent->Name = "Spare";
    inactiveParent->SetActive(false);
    inactiveParent->SetParent(&activeParent);
    _inactiveParent = inactiveParent.Get();
}

ObjectPool::Pool& ObjectPool::PoolOf(const Ref<SceneObject>& model) {
    const auto found = std::ranges::find(_pools, model, &Pool::model);
    return found != _pools.end() ? *found : _pools.emplace_back(Pool{model, {}});
}

void ObjectPool::Preload(const Ref<SceneObject>& model, int32_t quantity) {
    std::vector<SceneObject*> spawned;
    for (int32_t i = 0; i < quantity; ++i) spawned.push_back(&Spawn(model, {}));
    for (SceneObject* instance : spawned) Despawn(*instance);
}

SceneObject& ObjectPool::Spawn(const Ref<SceneObject>& model, Vec3 position, Vec3 turn) {
    Pool& pool = PoolOf(model);
    Ref<SceneObject> instance;
    while (!instance && !pool.inactive.empty()) { // some may have been destroyed with their scene
        if (pool.inactive.back()) instance = pool.inactive.back().Lock();
        pool.inactive.pop_back();
    }
    if (!instance) {
        instance = model->Instantiate(_inactiveParent.Get());
        instance->Name = model->Name + " (" + std::to_string(pool.nextId++) + ")";
        instance->Add<PoolMember>().Model = model;
    }
    instance->Place.position = {position.x, position.y};
    instance->Place.depth = position.z;
    instance->Place.turn = turn;
    instance->SetActive(true);
    instance->SetParent(_activeParent.Get()); // the instance only becomes active here
    return *instance;
}

void ObjectPool::Despawn(SceneObject& instance) {
    if (instance.Parent() == _inactiveParent.Get())
        return; // already despawned; adding it twice would hand it out to two callers
    if (const auto* member = instance.Get<PoolMember>()) {
        instance.SetParent(_inactiveParent.Get());
        PoolOf(member->Model).inactive.emplace_back(&instance);
        return;
    }
    QzLogger::LogNormal("ObjectPool", "Object '{0}' wasn't spawned from a pool. Destroying it instead.", instance.Name);
    instance.GetWorld()->Destroy(instance);
}

} // namespace Brackwen::Client
