#include "features/loading/LoadingBar.h"

#include "engine/ui/DescribeComponent.h"

#include <cmath>
#include <numbers>

namespace Brackwen::Client {

QZ_COMPONENT(LoadingBar, SmartBinder<PrimitiveModel>, Fill, Ball, Face)

void LoadingBar::Update() {
    const float target = Model() ? std::clamp(DataContext()->AsFloat(), 0.0f, 1.0f) : 0;
    _shown += (target - _shown) * (1 - std::exp(-5 * GetWorld().RealFrameSeconds()));
    Fill->Place.anchorMax.x = _shown;
    Ball->Place.anchorMin.x = Ball->Place.anchorMax.x = _shown;
    const float distance = Ball->Parent()->Area.size.x * _shown,
                circumference = Ball->Place.size.x * std::numbers::pi_v<float>;
    Face->Place.turn.z = -360 * distance / circumference;
}

} // namespace Brackwen::Client
