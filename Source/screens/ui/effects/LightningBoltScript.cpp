#include "screens/ui/effects/LightningBoltScript.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/LineRendererPath.h"

namespace Brackwen::Client {

QZ_COMPONENT(LightningBoltScript, Component, StartObject, EndObject, Duration, _corners, _spread)

static constexpr float cFlicker = 0.05f; // seconds until the lightning changes its path

void LightningBoltScript::Trigger() {
    _secondsLeft = Duration;
    _untilNextPath = 0;
}

void LightningBoltScript::LateUpdate() {
    if (_secondsLeft <= 0) return;
    if (_untilNextPath <= 0) {
        SetPoints(CreatePath());
        _untilNextPath += cFlicker;
    }
    const float seconds = GetWorld().FrameSeconds();
    _untilNextPath -= seconds;
    _secondsLeft -= seconds;
    if (_secondsLeft <= 0) SetPoints({});
}

std::vector<Vec3> LightningBoltScript::CreatePath() {
    if (!StartObject || !EndObject) return {};
    const Vec3 from = StartObject->WorldPosition(), toEnd = EndObject->WorldPosition() - from;
    const Vec3 sideways{-toEnd.y, toEnd.x, 0};
    std::vector<Vec3> points{from};
    for (int32_t i = 1; i <= _corners; ++i)
        points.push_back(from + toEnd * (static_cast<float>(i) / static_cast<float>(_corners + 1)) +
                         sideways * (_spread * (2 * _random.Float() - 1)));
    points.push_back(from + toEnd);
    return points;
}

void LightningBoltScript::SetPoints(const std::vector<Vec3>& points) const {
    for (auto* line : Owner().GetAllBelow<LineRendererPath>()) {
        line->useWorldSpace = true;
        line->points = points;
    }
}

} // namespace Brackwen::Client
