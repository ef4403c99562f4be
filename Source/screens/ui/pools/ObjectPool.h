#pragma once
// Reuses short-lived objects, such as the coins of a reward.
//
//     ObjectPool effects(world.Root());                                   // the parent of active objects
//     effects.Preload(coin, 20);
//     SceneObject& flying = effects.Spawn(coin, {0, 40, 0});              // active
//     effects.Despawn(flying);
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class ObjectPool {
public:
    static constexpr int32_t DEFAULT_POOL_SIZE = 3;

    explicit ObjectPool(SceneObject& activeParent);

    // Ensures that at least `quantity` unused copies are ready.
    void Preload(const Ref<SceneObject>& model, int32_t quantity = DEFAULT_POOL_SIZE);
    SceneObject& Spawn(const Ref<SceneObject>& model, Vec3 position, Vec3 turn = {});
    void Despawn(SceneObject& instance); // destroys objects that aren't from a pool

private:
    struct Pool {
        Ref<SceneObject> model;
        std::vector<Handle<SceneObject>> inactive; // the object despawned last is reused first
        int32_t nextId = 1;
    };
    Pool& PoolOf(const Ref<SceneObject>& model);

    Handle<SceneObject> _activeParent, _inactiveParent;
    std::vector<Pool> _pools;
};

// Stores the model from which a pooled object was created.
class PoolMember final : public Component {
public:
    static void Describe(DescriptionOf<PoolMember>& type);
    Ref<SceneObject> Model;
};

} // namespace Brackwen::Client
