#pragma once
// Makes its object's particles flow along a path. The object's children mark the points of the path, from the first to
// the last.
//
//     {"name": "River", "components": [{"type": "Particles", "_most": 200, "_size": [8, 14]},
//                                      {"type": "ParticlePathFlow", "smoothRoute": true, "minStartLifeTime": 2,
//                                       "maxStartLifeTime": 4, "startPathWidth": 10, "endPathWidth": 60}],
//      "children": [{"place": {"position": [-300, 0]}}, {"place": {"position": [0, 120]}}, {"place": {"position": [300, 0]}}]}
//
// The number of particles is always `_most` of the Particles component. That component's other fields only define how
// the particles look.
#include "engine/ui/Particles.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class ParticlePathFlow final : public Component {
public:
    static void Describe(DescriptionOf<ParticlePathFlow>& type);
    void Enabled() override;
    void LateUpdate() override;

private:
    struct Traveller {
        Particle particle;
        // The distance from the middle of the path, as a share of its width, and the angle around the path.
        float distance = 0, angle = 0;
        bool isSeen = false; // false in the first round, because it only staggers the particles' starting times
    };
    void Revive(Traveller& traveller);
    Vec3 RoutePosition(float distance) const;

    float emissionRate = 500; // how often per second finished particles are restarted
    float startPathWidth = 0, endPathWidth = 0;
    float minStartLifeTime = 0, maxStartLifeTime = 5;   // seconds for the whole path
    float minStartRotation = 0, maxStartRotation = 360; // degrees for each particle
    bool smoothRoute = false;

    std::vector<Vec3> _points;
    std::vector<float> _distances; // distance of each point from the first one, along the path
    std::vector<Traveller> _travellers;
    float _untilRevival = 0;
};

} // namespace ZodaDerira2
