#include "screens/ui/effects/LightningBoltScript.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/LineRendererPath.h"

namespace Brackwen::Client {

QZ_COMPONENT(LightningBoltScript, Component, StartObject, EndObject, Duration, _corners, _spread)

static constexpr float cFlicker = 0.05f; // seconds until the lightning takes another path

void LightningBoltScript::Trigger() {
    _secondsLeft = Duration;
    _untilNext = 0;
}

void LightningBoltScript::LateUpdate() {
    if (_secondsLeft <= 0) return;
    if (_untilNext <= 0) {
        Show(FindWay());
        _untilNext += cFlicker;
    }
    const float seconds = GetWorld().FrameSeconds();
    _untilNext -= seconds;
    _secondsLeft -= seconds;
    if (_secondsLeft <= 0) Show({});
}

std::vector<Vec3> LightningBoltScript::FindWay() {
    if (!StartObject || !EndObject) return {};
    const Vec3 from = StartObject->WorldPosition(), way = EndObject->WorldPosition() - from;
    const Vec3 aside{-way.y, way.x, 0};
    std::vector<Vec3> points{from};
    for (int32_t i = 1; i <= _corners; ++i)
        points.push_back(from + way * (static_cast<float>(i) / static_cast<float>(_corners + 1)) +
                         aside * (_spread * (2 * _random.Float() - 1)));
    points.push_back(from + way);
    return points;
}

void LightningBoltScript::Show(const std::vector<Vec3>& points) const {
    for (auto* line : Owner().GetAllBelow<LineRendererPath>()) {
        line->useWorldSpace = true;
        line->points = points;
    }
}

} // namespace Brackwen::Client
