#include "slots/effects/ParticlePathFlow.h"

#include "engine/ui/DescribeComponent.h"
#include "slots/effects/Chance.h"
#include "slots/scene/SceneObjects.h"

#include <cmath>
#include <numbers>

namespace ZodaDerira2 {

QZ_COMPONENT(ParticlePathFlow, Component, emissionRate, startPathWidth, endPathWidth, minStartLifeTime,
             maxStartLifeTime, minStartRotation, maxStartRotation, smoothRoute)

void ParticlePathFlow::Enabled() {
    _points.clear();
    _distances.clear();
    _travellers.clear();
    for (const auto& child : Owner().Children()) {
        const Vec3 point = LocalPosition(*child);
        _distances.push_back(_points.empty() ? 0 : _distances.back() + Length(point - _points.back()));
        _points.push_back(point);
    }
    auto* particles = Owner().Get<Particles>();
    if (!particles || _points.size() < 2) return;
    particles->_emits = false;
    _travellers.resize(static_cast<size_t>(std::clamp(particles->_most, 0, 10'000)));
    for (Traveller& each : _travellers)
        each.particle.life = Between(SlotGame::Of(*this).Random, minStartLifeTime, maxStartLifeTime);
    _untilRevival = 1 / emissionRate;
}

void ParticlePathFlow::Revive(Traveller& traveller) {
    LCGRandom& random = SlotGame::Of(*this).Random;
    const auto& look = *Owner().Get<Particles>();
    traveller.isSeen = true;
    traveller.distance = random.Float();
    traveller.angle = Between(random, 0, 2 * std::numbers::pi_v<float>);
    traveller.particle = {.life = Between(random, minStartLifeTime, maxStartLifeTime),
                          .size = Between(random, look._size.x, look._size.y),
                          .turn = Between(random, minStartRotation, maxStartRotation),
                          .color = look._color};
}

void ParticlePathFlow::LateUpdate() {
    auto* particles = Owner().Get<Particles>();
    if (!particles || _travellers.empty()) return;
    const float seconds = GetWorld().FrameSeconds();
    if (_untilRevival <= 0) {
        _untilRevival += 1 / emissionRate;
        for (Traveller& each : _travellers)
            if (each.particle.age >= each.particle.life) Revive(each);
    }
    _untilRevival -= seconds;

    particles->Living.clear();
    for (Traveller& each : _travellers) {
        Particle& particle = each.particle;
        particle.age += seconds;
        if (!each.isSeen || particle.age >= particle.life) continue;
        const float share = particle.age / particle.life, at = share * _distances.back();
        const Vec3 place = RoutePosition(at), along = Unit(RoutePosition(at + 0.1f) - place);
        const Vec3 aside{along.y, -along.x, along.z}; // rotated about `along` below
        const Vec3 offset = aside * std::cos(each.angle) + Cross(along, aside) * std::sin(each.angle) +
                            along * (Dot(along, aside) * (1 - std::cos(each.angle)));
        particle.position = place + offset * (each.distance * Lerp(startPathWidth, endPathWidth, share));
        particle.velocity = along;
        particles->Living.push_back(particle);
    }
}

Vec3 ParticlePathFlow::RoutePosition(float distance) const {
    if (!(distance > 0)) return _points.front(); // also if a script has caused a NaN
    if (distance >= _distances.back()) return _points.back();
    const auto next = static_cast<size_t>(std::ranges::lower_bound(_distances, distance) - _distances.begin());
    const Vec3 b = _points[next - 1], c = _points[next];
    const float t = (distance - _distances[next - 1]) / (_distances[next] - _distances[next - 1]);
    if (!smoothRoute) return Lerp(b, c, t);
    const Vec3 a = _points[next >= 2 ? next - 2 : 0], d = _points[std::min(next + 1, _points.size() - 1)];
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

} // namespace ZodaDerira2
