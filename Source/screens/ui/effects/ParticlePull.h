#pragma once
// Pulls particles from their current positions to a target. They reach the target at the end of their lives.
//
//     const ParticlePull pull{.startsAt = 0.6f, .x = ease, .y = ease, .z = ease};    // pulled after 60% of their lives
//     pulled += pull.Move(sparks, target);                                           // each frame, in LateUpdate()
//
//     {"type": "ParticlesMoveToTarget", "TargetTransform": "Chest", "MoveCurveY": [[0, 0], [1, 1, 3]],
//      "OnParticleReachedDestination": [{"target": ":LootVomitEffectTimeline", "method": "…"}]}
#include "engine/math/Curve.h"
#include "engine/scene/MethodCall.h"
#include "engine/ui/Particles.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

struct ParticlePull {
    float startsAt = 0; // fraction of its life after which a particle is pulled
    Curve x, y, z;      // progress along each axis over the rest of the particle's life

    // Returns the number of particles whose pull starts in this call. `target` is in world coordinates.
    int32_t Move(Particles& particles, Vec3 target) const;
};

// Pulls the particles of its object to a target. Particles that are already flying don't move with the object.
class ParticlesMoveToTarget final : public Component {
public:
    static void Describe(DescriptionOf<ParticlesMoveToTarget>& type);

    Handle<SceneObject> TargetTransform; // the target; if null, TargetPosition is used
    Vec3 TargetPosition;                 // in world coordinates
    Curve MoveCurveX{{0, 0, 1, 1}, {1, 1, 1, 1}}, MoveCurveY = MoveCurveX, MoveCurveZ = MoveCurveX;
    std::vector<MethodCall> OnParticleReachedDestination; // called at most once per frame, even if several arrive

    void Enabled() override;
    void LateUpdate() override;

private:
    size_t _lastCount = 0;
};

} // namespace Brackwen::Client
