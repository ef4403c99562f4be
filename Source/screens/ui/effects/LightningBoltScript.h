#pragma once
// A bolt of lightning between two objects. All lines on its object and below it follow the same jagged path, so a wide,
// soft line can glow around a narrow, bright one.
//
//     {"name": "Bolt", "components": [{"type": "LightningBoltScript", "StartObject": "From", "EndObject": "To"},
//                                     {"type": "LineRendererPath", "width": 30, "_color": "#7fb4ff80", "_glow": 1}],
//      "children": [{"components": [{"type": "LineRendererPath", "width": 6}]}]}
//
//     bolt.Trigger();
#include "core/random/LCGRandom.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

class LightningBoltScript final : public Component {
public:
    static void Describe(DescriptionOf<LightningBoltScript>& type);

    Handle<SceneObject> StartObject, EndObject;
    float Duration = 0.2f;
    int32_t _corners = 15;
    float _spread = 0.06f; // maximum distance of a corner from the straight line, as a fraction of the line's length

    void Trigger();

    void Created() override { SetPoints({}); }
    void LateUpdate() override;

private:
    std::vector<Vec3> CreatePath();
    void SetPoints(const std::vector<Vec3>& points) const;

    float _secondsLeft = 0, _untilNextPath = 0;
    Core::LCGRandom _random{1}; // used for visuals only
};

} // namespace Brackwen::Client
