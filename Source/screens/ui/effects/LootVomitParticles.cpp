#include "screens/ui/effects/LootVomitParticles.h"

#include "engine/ui/DescribeComponent.h"
#include "screens/ui/effects/LootVomitProvider.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(LootVomitEffectParticles, LootVomitEffectBase, ScaleEmitCount, FixedResourceParticleCount,
             ResourceParticleSystem, SetSprite, SplashParticleSystem, SplashParticleMultiplier, StartPullTime,
             PullCurve)
QZ_COMPONENT(LootVomitExternalForce, LootVomitEffectBase, MainParticle, ResourceParticleSystem, TargetPos,
             timeToReachDestination, numberParticleReachDestination, timeToDestroyParticle)

void LootVomitEffectParticles::Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) {
    LootVomitEffectBase::Init(provider, data, std::move(onFinish));
    _numberToSpawn = ScaleEmitCount
                         ? static_cast<int32_t>(std::round(provider.SpawnCurve.At(static_cast<float>(data->Quantity))))
                         : FixedResourceParticleCount;
    _particlesFinished = 0;
    const auto path = FindPath();
    if (path) {
        Owner().SetWorldPosition(path->from);
        _target = path->to;
    }
    const auto emit = [&](const Handle<Particles>& particles, float count) {
        if (!particles) return;
        particles->Living.clear();
        if (path) particles->Emit(static_cast<int32_t>(count));
    };
    if (SetSprite) ShowIconOn(ResourceParticleSystem);
    emit(ResourceParticleSystem, static_cast<float>(_numberToSpawn));
    emit(SplashParticleSystem, static_cast<float>(_numberToSpawn) * SplashParticleMultiplier);
}

void LootVomitEffectParticles::LateUpdate() {
    if (!_data) return;
    ReportArrivals();
    Pull(ResourceParticleSystem);
    Pull(SplashParticleSystem);
    const auto isOver = [](const Handle<Particles>& particles) { return !particles || particles->Living.empty(); };
    if (isOver(ResourceParticleSystem) && isOver(SplashParticleSystem)) EffectCompleted();
}

void LootVomitEffectParticles::ReportArrivals() {
    const Handle<Particles>& icons = ResourceParticleSystem ? ResourceParticleSystem : SplashParticleSystem;
    const auto flying = static_cast<int32_t>(icons ? icons->Living.size() : 0);
    for (; _particlesFinished < _numberToSpawn - flying; ++_particlesFinished) VomitReachedDestination();
}

void LootVomitEffectParticles::Pull(const Handle<Particles>& particles) {
    if (!particles) return;
    const ParticlePull pull{.startsAt = StartPullTime, .x = PullCurve, .y = PullCurve, .z = PullCurve};
    for (int32_t newlyPulled = pull.Move(*particles, _target); newlyPulled > 0; --newlyPulled) _data->Pulled();
}

void LootVomitExternalForce::Init(LootVomitProvider& provider, const Ref<LootVomitData>& data, Finished onFinish) {
    LootVomitEffectBase::Init(provider, data, std::move(onFinish));
    if (const auto path = FindPath()) {
        Owner().SetWorldPosition(path->from);
        if (TargetPos) TargetPos->SetWorldPosition(path->to);
    }
    ShowIconOn(MainParticle);
    if (ResourceParticleSystem)
        for (IParticles* particles : ResourceParticleSystem->GetAllBelow<IParticles>()) particles->Play();
    StartRoutine(ReportArrivals());
}

Routine LootVomitExternalForce::ReportArrivals() {
    co_await TimeSpan::FromSeconds(timeToReachDestination);
    const float between =
        (timeToDestroyParticle - timeToReachDestination) / static_cast<float>(numberParticleReachDestination);
    for (int32_t i = 0; i < numberParticleReachDestination; ++i) {
        co_await TimeSpan::FromSeconds(between);
        VomitReachedDestination();
    }
    co_await TimeSpan::FromSeconds(timeToDestroyParticle);
    EffectCompleted();
}

} // namespace Brackwen::Client
