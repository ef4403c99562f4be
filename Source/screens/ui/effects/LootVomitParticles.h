#pragma once
// Bursts of rewards that are particles: they splash up, and are then pulled to what counts them.
//
//     {"type": "LootVomitEffectParticles", "ResourceParticleSystem": "Icons:Particles",
//      "SplashParticleSystem": "Sparks:Particles", "SplashParticleMultiplier": 3}
//
// The particles live as long as their way takes, so theirs shouldn't fade at its end.
#include "screens/ui/effects/LootVomitEffects.h"
#include "screens/ui/effects/ParticlePull.h"

namespace Brackwen::Client {

// Each icon that goes has arrived.
class LootVomitEffectParticles final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectParticles>& type);

    bool ScaleEmitCount = true;               // more icons for more of the reward
    int32_t FixedResourceParticleCount = 20;  // or always so many
    Handle<Particles> ResourceParticleSystem; // the icons
    bool SetSprite = true;                    // which show what is given
    Handle<Particles> SplashParticleSystem;   // what flies with them
    float SplashParticleMultiplier = 5;       // so many for each icon
    float StartPullTime = 0.65f;              // the share of its life after which each is pulled
    Curve PullCurve{{0, 0}, {1, 1}};

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void LateUpdate() override;

private:
    void Pull(const Handle<Particles>& particles);
    void CountArrivals();

    Vec3 _target;
    int32_t _numberToSpawn = 0, _particlesFinished = 0;
};

// A shower whose particles find their way by themselves, as with a ParticlesMoveToTarget beside them: their arrivals
// are told by the clock.
class LootVomitExternalForce final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitExternalForce>& type);

    Handle<Particles> MainParticle;              // shows what is given
    Handle<SceneObject> ResourceParticleSystem;  // all particles on it and below play
    Handle<SceneObject> TargetPos;               // put where they go
    float timeToReachDestination = 0.5f;         // until the first can have arrived
    int32_t numberParticleReachDestination = 10; // arrivals that are told
    float timeToDestroyParticle = 2;             // until the last has

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;

private:
    Routine TellArrivals();
};

} // namespace Brackwen::Client
