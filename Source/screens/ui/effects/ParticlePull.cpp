#include "screens/ui/effects/ParticlePull.h"

#include "engine/ui/DescribeComponent.h"

namespace Brackwen::Client {

QZ_COMPONENT(ParticlesMoveToTarget, Component, TargetTransform, TargetPosition, MoveCurveX, MoveCurveY, MoveCurveZ,
             OnParticleReachedDestination)

// The `note` of a particle stores the position at which its pull began. Its w is 1 once the pull has begun.
int32_t ParticlePull::Move(Particles& particles, Vec3 target) const {
    const Vec3 end = particles.FromWorld(target);
    int32_t newlyPulled = 0;
    for (Particle& each : particles.Living) {
        const float age = each.age / each.life;
        if (age < startsAt) continue;
        if (each.note.w == 0) {
            each.note = {each.position.x, each.position.y, each.position.z, 1};
            ++newlyPulled;
        }
        const float t = (age - startsAt) / (1 - startsAt);
        each.position = {Lerp(each.note.x, end.x, x.At(t)), Lerp(each.note.y, end.y, y.At(t)),
                         Lerp(each.note.z, end.z, z.At(t))};
        each.velocity = {};
    }
    return newlyPulled;
}

void ParticlesMoveToTarget::Enabled() {
    _lastCount = 0;
    if (auto* particles = Owner().Get<Particles>()) particles->_staysBehind = true;
}

void ParticlesMoveToTarget::LateUpdate() {
    auto* particles = Owner().Get<Particles>();
    if (!particles) return;
    const size_t before = std::exchange(_lastCount, particles->Living.size());
    if (_lastCount < before) Invoke(OnParticleReachedDestination);
    const ParticlePull pull{.x = MoveCurveX, .y = MoveCurveY, .z = MoveCurveZ};
    pull.Move(*particles, TargetTransform ? TargetTransform->WorldPosition() : TargetPosition);
}

} // namespace Brackwen::Client
