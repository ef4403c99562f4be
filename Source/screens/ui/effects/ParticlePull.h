#pragma once
// Pulls particles from wherever they are to one point, where their lives end.
//
//     const ParticlePull pull{.startsAt = 0.6f, .x = ease, .y = ease, .z = ease};    // until then they fly by themselves
//     taken += pull.Move(sparks, target);                                            // in LateUpdate
//
//     {"type": "ParticlesMoveToTarget", "TargetTransform": "Chest", "MoveCurveY": [[0, 0], [1, 1, 3]],
//      "OnParticleReachedDestination": [{"target": ":LootVomitEffectTimeline", "method": "…"}]}
#include "engine/math/Curve.h"
#include "engine/scene/MethodCall.h"
#include "engine/ui/Particles.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

struct ParticlePull {
    float startsAt = 0; // the share of its life after which a particle is pulled
    Curve x, y, z;      // the path along each axis, over the rest of its life

    int32_t Move(Particles& particles,
                 Vec3 target) const; // `target` is in the world; returns how many it begins to pull
};

// Pulls the particles on its object. Particles that are already flying don't move with the object.
class ParticlesMoveToTarget final : public Component {
public:
    static void Describe(DescriptionOf<ParticlesMoveToTarget>& type);

    Handle<SceneObject> TargetTransform; // the target; if null, TargetPosition is used
    Vec3 TargetPosition;                 // in the world
    Curve MoveCurveX{{0, 0, 1, 1}, {1, 1, 1, 1}}, MoveCurveY = MoveCurveX, MoveCurveZ = MoveCurveX;
    std::vector<MethodCall> OnParticleReachedDestination; // called once a frame, however many particles arrive in it

    void Enabled() override;
    void LateUpdate() override;

private:
    size_t _lastCount = 0;
};

} // namespace Brackwen::Client
