#pragma once
// Effects that play bursts of rewards as particles. The particles splash up and are then pulled to the UI element that
// counts the reward.
//
//     {"type": "LootVomitEffectParticles", "ResourceParticleSystem": "Icons:Particles",
//      "SplashParticleSystem": "Sparks:Particles", "SplashParticleMultiplier": 3}
//
// Particles reach the target at the end of their lives, so they shouldn't fade out there.
#include "screens/ui/effects/LootVomitEffects.h"
#include "screens/ui/effects/ParticlePull.h"

namespace Brackwen::Client {

// Reports the arrival of an icon when its particle's life ends.
class LootVomitEffectParticles final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitEffectParticles>& type);

    bool ScaleEmitCount = true;               // true: larger rewards emit more icons
    int32_t FixedResourceParticleCount = 20;  // the number of icons if ScaleEmitCount is false
    Handle<Particles> ResourceParticleSystem; // emits the icons
    bool SetSprite = true;                    // whether the icons show the burst's picture
    Handle<Particles> SplashParticleSystem;   // emits sparks that accompany the icons
    float SplashParticleMultiplier = 5;       // sparks per icon
    float StartPullTime = 0.65f;              // fraction of its life after which a particle is pulled to the target
    Curve PullCurve{{0, 0}, {1, 1}};

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;
    void LateUpdate() override;

private:
    void Pull(const Handle<Particles>& particles);
    void ReportArrivals();

    Vec3 _target;
    int32_t _numberToSpawn = 0, _particlesFinished = 0;
};

// A shower whose particles find the target on their own, for example with a ParticlesMoveToTarget on the same object.
// Arrivals are reported at fixed times, whatever the particles do.
class LootVomitExternalForce final : public LootVomitEffectBase {
public:
    static void Describe(DescriptionOf<LootVomitExternalForce>& type);

    Handle<Particles> MainParticle;              // shows the burst's icon
    Handle<SceneObject> ResourceParticleSystem;  // all particle systems on this object and below it are played
    Handle<SceneObject> TargetPos;               // moved to the burst's target, so that particles can follow it
    float timeToReachDestination = 0.5f;         // seconds before arrivals can be reported
    int32_t numberParticleReachDestination = 10; // number of arrivals to report
    float timeToDestroyParticle = 2;             // seconds until the last arrival, and from then until the effect ends

    void Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) override;

private:
    Routine ReportArrivals();
};

} // namespace Brackwen::Client
