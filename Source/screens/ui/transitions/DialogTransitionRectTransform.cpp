#include "screens/ui/transitions/DialogTransitionRectTransform.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(DialogTransitionRectTransform, DialogTransitionBase, _close, _open, Ease, _transitionTime,
             _allEdgesMoveAtTheSameSpeed)

static std::array<float, 4> EdgesOf(const SceneObject& object) {
    const Rect area = AreaInParent(object);
    return {area.min.x, area.min.y, area.min.x + area.size.x, area.min.y + area.size.y};
}

void DialogTransitionRectTransform::StartTransition(Transition transition, const TransitionDone& done) {
    if (!IsValid()) return PostTransition(done);
    if (_transition == transition) return _callbacks.push_back(done);
    _callbacks.clear();
    _transition = transition;
    const bool isOpening = transition == Transition::Opening;
    if (isOpening) Owner().SetActive(true);

    LayOutNow(Owner());
    const std::array<float, 4> now = EdgesOf(Owner()), target = EdgesOf(isOpening ? *_open : *_close);
    const Offsets offsets = OffsetsOf(Owner().Place);
    const std::array<float, 4> from{offsets.low.x, offsets.low.y, offsets.high.x, offsets.high.y};
    float longest = 0, sum = 0;
    for (size_t i = 0; i < _edges.size(); ++i) {
        _edges[i] = {from[i], target[i] - now[i]};
        longest = std::max(longest, std::abs(_edges[i].by));
        sum += std::abs(_edges[i].by);
    }
    if (sum <= 1e-10f) {
        _transition = Transition::None;
        _interval = isOpening ? _transitionTime : 0;
        return PostTransition(done);
    }
    const float seconds = isOpening ? _transitionTime - _interval : _interval;
    for (Edge& edge : _edges)
        edge.seconds = _allEdgesMoveAtTheSameSpeed ? seconds * std::abs(edge.by) / longest : seconds;
    _elapsed = 0;
    _callbacks.push_back(done);
}

void DialogTransitionRectTransform::Update() {
    if (_transition == Transition::None) return;
    const float seconds = GetWorld().FrameSeconds();
    const bool isOpening = _transition == Transition::Opening;
    _interval += isOpening ? seconds : -seconds;
    _elapsed += seconds;
    if (isOpening ? _interval >= _transitionTime - cTimeTolerance : _interval <= cTimeTolerance) return Complete();
    SetEdges(_elapsed);
}

void DialogTransitionRectTransform::SetEdges(float elapsed) {
    const auto at = [&](const Edge& edge) {
        const float t = edge.seconds > 0 ? std::min(1.0f, elapsed / edge.seconds) : 1;
        return edge.from + edge.by * static_cast<float>(Core::Math::Ease::Interpolate(Ease, t));
    };
    SetOffsets(Owner().Place, {{at(_edges[0]), at(_edges[1])}, {at(_edges[2]), at(_edges[3])}});
}

void DialogTransitionRectTransform::Complete() {
    const bool isOpen = std::exchange(_transition, Transition::None) == Transition::Opening;
    _interval = isOpen ? _transitionTime : 0;
    SetEdges(INFINITY);
    if (!isOpen) Owner().SetActive(false);
    for (const TransitionDone& done : std::exchange(_callbacks, {})) PostTransition(done);
}

void DialogTransitionRectTransform::Jump(bool isOpen) {
    if (!IsValid()) return;
    const Placement& target = isOpen ? _open->Place : _close->Place;
    Placement& place = Owner().Place;
    place.anchorMin = target.anchorMin;
    place.anchorMax = target.anchorMax;
    SetOffsets(place, OffsetsOf(target));
    _callbacks.clear();
    _transition = Transition::None;
    _interval = isOpen ? _transitionTime : 0;
    Owner().SetActive(isOpen);
}

DialogTransitionRectTransform::State DialogTransitionRectTransform::CurrentState() const {
    if (_transition == Transition::Opening) return State::Opening;
    if (_transition == Transition::Closing) return State::Closing;
    return _interval == 0 ? State::Closed : _interval == _transitionTime ? State::Open : State::PartiallyOpen;
}

Vec2 DialogTransitionRectTransform::OpenSize() const { return IsValid() ? AreaInParent(*_open).size : Vec2{}; }

void DialogTransitionRectTransform::SetOpenSize(float Vec2::*axis, float size) {
    if (IsValid()) _open->Place.size.*axis += size - OpenSize().*axis;
}

} // namespace Brackwen::Client
