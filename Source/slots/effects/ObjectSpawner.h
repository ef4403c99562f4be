#pragma once
// Components that create copies of templates and launch them, continuously or in bursts, like a fountain of coins.
//
//     {"type": "ObjectSpawner", "objectsToSpawn": ["Effects/Coin"], "rate": 8, "minLifeTime": 1.5, "maxLifeTime": 2,
//      "minDirectionVelocity": [-150, 500, 0], "maxDirectionVelocity": [150, 700, 0], "useGravity": true,
//      "maxRotationVelocity": [0, 0, 360], "fadeOutTime": 0.3}
//     {"type": "ObjectSpawnerBurst", …, "burstAmount01": 12, "burstActivationTime01": 0.2, "systemDuration": 1}
//
// Each copy gets random values from the configured ranges, and moves as a Body. It is destroyed at the end of its
// lifetime, even if the spawner no longer exists.
#include "slots/scene/SceneObjects.h"

namespace ZodaDerira2 {

class AObjectSpawner : public Component {
public:
    static void Describe(DescriptionOf<AObjectSpawner>& type);
    void Enabled() override { StartRoutine(Run()); }

protected:
    virtual Routine Run() = 0;
    virtual void OnSpawned(SceneObject&) {} // called for each copy, once its position, size and velocity are set
    void Spawn(int64_t count);              // creates the copies immediately, but at most a thousand

    float systemDuration = 1; // seconds
    bool loop = false;        // if false, the spawner stops after systemDuration
    float spawnDelay = 0;

private:
    void SpawnOne();

    std::vector<Ref<SceneObject>> objectsToSpawn; // each copy is made from a random one of these
    std::vector<Ref<SceneObject>> particleSystemsAttachedToObjects;
    float minLifeTime = 1, maxLifeTime = 1; // seconds; the copy is destroyed half a second later
    float fadeInTime = 0, fadeOutTime = 0;
    float minSize = 1, maxSize = 1;
    Vec3 shape; // maximum offset of a new copy from the spawner
    Vec3 minStartRotation, maxStartRotation;
    Vec3 minDirectionVelocity, maxDirectionVelocity, minRotationVelocity, maxRotationVelocity;
    float minDragAmount = 0, maxDragAmount = 0;
    bool useGravity = false;

protected:
    float _lifeTime = 0; // lifetime of the copy that is being created
};

class ObjectSpawner final : public AObjectSpawner {
public:
    static void Describe(DescriptionOf<ObjectSpawner>& type);
    ObjectSpawner() { loop = true; }
    void Disabled() override;

protected:
    Routine Run() override;
    void OnSpawned(SceneObject& copy) override;

private:
    float rate = 1; // copies per second
    bool useSizeOverTime = false;
    float minStartSizePercentage = 0, maxStartSizePercentage = 0, minEndSizePercentage = 1, maxEndSizePercentage = 1;
    float sizeOverTimeDurationPercentage = 0.5f; // share of a copy's lifetime in which it changes its size
    bool useWorldSpace = false;                  // copies don't move with the spawner, but disappear if it is disabled
    bool useTargetObjectLocalSpace = false;      // copies move with parentObjectHolder
    Handle<SceneObject> parentObjectHolder;
    Handle<SceneObject> _holder;
};

class ObjectSpawnerBurst final : public AObjectSpawner {
public:
    static void Describe(DescriptionOf<ObjectSpawnerBurst>& type);

protected:
    Routine Run() override;

private:
    int32_t burstAmount01 = 1, burstAmount02 = 0, burstAmount03 = 0, burstAmount04 = 0, burstAmount05 = 0;
    float burstActivationTime01 = 0, burstActivationTime02 = 0, burstActivationTime03 = 0, burstActivationTime04 = 0,
          burstActivationTime05 = 0; // seconds from the start of each loop
};

} // namespace ZodaDerira2
