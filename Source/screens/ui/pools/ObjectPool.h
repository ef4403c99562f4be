#pragma once
// Reuses objects that come and go all the time, such as the coins of a reward.
//
//     ObjectPool effects(world.Root());                                   // the parent of active ones
//     effects.Preload(coin, 20);
//     SceneObject& flying = effects.Spawn(coin, {0, 40, 0});              // active
//     effects.Despawn(flying);
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class ObjectPool {
public:
    static constexpr int32_t DEFAULT_POOL_SIZE = 3;

    explicit ObjectPool(SceneObject& home);

    void Preload(const Ref<SceneObject>& model, int32_t quantity = DEFAULT_POOL_SIZE); // this many are ready afterwards
    SceneObject& Spawn(const Ref<SceneObject>& model, Vec3 position, Vec3 turn = {});
    void Despawn(SceneObject& instance); // destroys one that isn't from a pool

private:
    struct Pool {
        Ref<SceneObject> model;
        std::vector<Handle<SceneObject>> inactive; // the last one despawned is the first to be spawned
        int32_t nextId = 1;
    };
    Pool& PoolOf(const Ref<SceneObject>& model);

    Handle<SceneObject> _home, _spare; // the second is the inactive parent of unused ones
    std::vector<Pool> _pools;
};

// Remembers from which model an instance was made.
class PoolMember final : public Component {
public:
    static void Describe(DescriptionOf<PoolMember>& type);
    Ref<SceneObject> Model;
};

} // namespace Brackwen::Client
