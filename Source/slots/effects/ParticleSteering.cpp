#include "slots/effects/ParticleSteering.h"

#include "engine/render/Collider.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"
#include "slots/scene/SceneObjects.h"
#include "slots/sound/SoundManager.h"

#include <cmath>
#include <numbers>

namespace ZodaDerira2 {

QZ_COMPONENT(ParticleFlow, Component, system, drift, targetPosition, targetTranstorm, OnHit, targetTag,
             targetTagComponent, targetRadius)
QZ_COMPONENT(ParticleDirectionalRotationScript, Component, system, addRotation, inverseRotation, negateZRotation,
             useFlipTexture)
QZ_COMPONENT(ParticleSystemEmitter, Component, Rate, OnBirth, OnDeath)
QZ_COMPONENT(ParticleSystemSeedControl, Component, particleSystemsToShareSeed, seed)
QZ_COMPONENT(ParticleContactPlayEffect, Component, effectToPlay, effectOffset, soundToPlay, soundVolume, soundDelay,
             soundLoop, speedThreshold)

void ParticleFlow::Start() {
    if (!system) system = Owner().Get<Particles>();
    _finding = StartRoutine(FindTarget());
}

Routine ParticleFlow::FindTarget() {
    co_await EndOfFrame(); // before the first layout, a new target has no position
    for (const std::string& tag : {targetTag, targetTagComponent})
        if (const SceneObject* target = tag.empty() ? nullptr : SlotGame::Of(*this).Tags.Get(tag)) {
            const Vec3 place = target->WorldPosition();
            targetPosition = {place.x, place.y, targetPosition.z};
        }
}

void ParticleFlow::LateUpdate() {
    static constexpr float cPullsASecond = 60;
    if (!system || GetWorld().Routines.IsRunning(_finding)) return;
    const Vec3 target = system->FromWorld(targetTranstorm ? targetTranstorm->WorldPosition() : targetPosition);
    const float pull = drift * cPullsASecond * GetWorld().FrameSeconds();
    bool hasArrived = false;
    for (Particle& each : system->Living) {
        const Vec3 toTarget = target - each.position;
        each.velocity = each.velocity + Unit(toTarget) * pull;
        if (Dot(toTarget, toTarget) >= targetRadius * targetRadius) continue;
        each.age = each.life;
        hasArrived = true;
    }
    if (hasArrived && !std::exchange(_hasInvokedOnHit, true)) Invoke(OnHit);
}

void ParticleDirectionalRotationScript::LateUpdate() {
    if (!system) system = Owner().Get<Particles>();
    if (!system) return;
    for (Particle& each : system->Living) {
        if (each.velocity.x == 0) continue;
        const bool isToTheLeft = each.velocity.x < 0;
        // The angle between the upward direction and the direction from which the particle came, from 0 to 180.
        const float angle =
            std::acos(std::clamp(-Unit(each.velocity).y, -1.0f, 1.0f)) * 180 / std::numbers::pi_v<float>;
        const float turn = useFlipTexture || isToTheLeft ? 360 - angle : angle;
        each.isMirrored = useFlipTexture && !isToTheLeft;
        each.turn = addRotation + (negateZRotation ? 0 : inverseRotation ? turn : -turn);
    }
}

void ParticleSystemEmitter::Update() {
    auto* particles = Owner().Get<Particles>();
    if (!particles || Rate <= 0 || !particles->_emits) return;
    _untilNext -= GetWorld().FrameSeconds();
    if (_untilNext > 0) return;
    _untilNext = 1 / Rate;
    const size_t before = particles->Living.size();
    particles->Emit(1);
    if (particles->Living.size() == before) return; // the maximum number of particles is reached
    StartRoutine(InvokeOnDeathAfter(particles->Living.back().life));
    Invoke(OnBirth);
}
Routine ParticleSystemEmitter::InvokeOnDeathAfter(float seconds) {
    co_await TimeSpan::FromSeconds(seconds);
    Invoke(OnDeath);
}

void ParticleSystemSeedControl::Enabled() {
    // Restarting Particles on this object or an ancestor calls this function again.
    if (std::exchange(_isRestarting, true)) return;
    const int32_t shared = seed != 0 ? seed : SlotGame::Of(*this).Random.Range(1, 9999);
    for (const auto& particles : particleSystemsToShareSeed) {
        if (!particles) continue;
        particles->Owner().SetActive(false);
        particles->_seed = static_cast<uint32_t>(shared);
        particles->Owner().SetActive(true);
    }
    _isRestarting = false;
}

// Checks the path of each particle in this frame. Particles that are already inside a collider have been reported
// before.
void ParticleContactPlayEffect::LateUpdate() {
    const auto* particles = Owner().Get<Particles>();
    if (!particles || particles->Living.empty()) return;
    const Matrix toWorld = particles->_staysBehind ? Matrix() : Owner().ToWorld();
    const auto colliders = GetWorld().Root().GetAllBelow<Collider>(Among::Active);
    std::vector<Vec3> hits;
    for (const Particle& each : particles->Living) {
        if (Dot(each.velocity, each.velocity) < speedThreshold * speedThreshold) continue;
        const Vec3 step = each.velocity * GetWorld().FrameSeconds(), from = each.position - step;
        const Vec3 path = (toWorld * Vec4{step.x, step.y, step.z, 0}).Xyz();
        const Ray ray{.origin = (toWorld * Vec4{from.x, from.y, from.z, 1}).Xyz(), .direction = Unit(path)};
        for (const Collider* collider : colliders) {
            const auto distance = collider->IsActive() ? collider->DistanceAlong(ray) : std::nullopt;
            if (distance && *distance > 0 && *distance * *distance <= Dot(path, path))
                hits.push_back(ray.origin + ray.direction * *distance);
        }
    }
    for (const Vec3 place : hits) PlayEffectAt(place);
}

void ParticleContactPlayEffect::PlayEffectAt(Vec3 place) {
    SlotGame& game = SlotGame::Of(*this);
    if (effectToPlay) Build(game, *effectToPlay)->SetWorldPosition(place + effectOffset);
    Screen* screen = soundToPlay.empty() ? nullptr : Screen::Find(Owner());
    if (screen)
        game.Service<SoundManager>().PlaySoundEffect(screen->Files.TrySound(soundToPlay),
                                                     {.Volume = soundVolume, .Delay = soundDelay, .Loop = soundLoop});
}

} // namespace ZodaDerira2
