#pragma once
// Bursts of rewards that are particles: they splash up, and are then pulled to the element that counts them.
//
//     {"type": "LootVomitEffectParticles", "ResourceParticleSystem": "Icons:Particles",
//      "SplashParticleSystem": "Sparks:Particles", "SplashParticleMultiplier": 3}
//
// The particles live until they arrive, so they shouldn't fade at the end of their lives.
#include "screens/ui/effects/LootVomitEffects.h"
#include "screens/ui/effects/ParticlePull.h"

namespace Brackwen::Client {

// An icon has arrived when its particle ends.
class LootVomitEffectParticles final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectParticles>& type);

    bool ScaleEmitCount = true;               // more icons for more of the reward
    int32_t FixedResourceParticleCount = 20;  // otherwise always this many
    Handle<Particles> ResourceParticleSystem; // the icons
    bool SetSprite = true;                    // whether the icons show the burst's picture
    Handle<Particles> SplashParticleSystem;   // the sparks that fly with the icons
    float SplashParticleMultiplier = 5;       // sparks for each icon
    float StartPullTime = 0.65f;              // the share of its life after which a particle is pulled to the target
    Curve PullCurve{{0, 0}, {1, 1}};

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void LateUpdate() override;

private:
    void Pull(const Handle<Particles>& particles);
    void CountArrivals();

    Vec3 _target;
    int32_t _numberToSpawn = 0, _particlesFinished = 0;
};

// A shower whose particles move to the target by themselves, for instance with a ParticlesMoveToTarget on the same
// object. Arrivals are reported after fixed times, whatever the particles do.
class LootVomitExternalForce final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitExternalForce>& type);

    Handle<Particles> MainParticle;              // shows the reward
    Handle<SceneObject> ResourceParticleSystem;  // all particles on it and below play
    Handle<SceneObject> TargetPos;               // moved to the burst's target, for the particles
    float timeToReachDestination = 0.5f;         // no arrival is reported before this many seconds
    int32_t numberParticleReachDestination = 10; // the number of arrivals that are reported
    float timeToDestroyParticle = 2;             // seconds until the last arrival is reported

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;

private:
    Routine TellArrivals();
};

} // namespace Brackwen::Client
