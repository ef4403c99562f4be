#include "screens/ui/input/FingerInputPanel.h"

#include "engine/render/Collider.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Brackwen::Client {

QZ_COMPONENT(FingerInputPanel, Component, Camera)
QZ_COMPONENT(FingerInputTapAction, Component, Action)

namespace {

using Receivers = FingerInputPanel::Receivers;

// Offers the gesture to the receivers in order. Returns the first one that handles it, or null.
template<class I, class... P, class... A>
SceneObject* OfferGesture(const Receivers& receivers, bool (I::*gesture)(P...), const A&... arguments) {
    for (const Handle<SceneObject>& receiver : receivers)
        if (I* handler = receiver ? receiver->Get<I>() : nullptr; handler && (handler->*gesture)(arguments...))
            return receiver.Get();
    return nullptr;
}

float Distance(Vec2 a, Vec2 b) { return std::hypot(a.x - b.x, a.y - b.y); }

} // namespace

Receivers FingerInputPanel::OrderedInputRecievers(Vec2 pixel) const {
    Receivers receivers;
    if (!Camera) return receivers;
    const auto add = [&](const Handle<SceneObject>& object) {
        if (object && (!RaycastFilter || RaycastFilter(*object))) receivers.push_back(object);
    };
    for (const RayHit& hit : CastRay(GetWorld().Root(), Camera->ScreenToRay(pixel))) add(hit.object);
    add(_defaultReceiver);
    return receivers;
}

Receivers FingerInputPanel::TouchedAtStart(const Receivers& receivers) const {
    Receivers kept;
    for (const Handle<SceneObject>& each : receivers)
        if (std::ranges::find(_downReceivers, each) != _downReceivers.end()) kept.push_back(each);
    return kept;
}

bool FingerInputPanel::AnyObject(const Receivers& receivers, bool (*predicate)(const SceneObject&)) const {
    return std::ranges::any_of(receivers,
                               [&](const auto& each) { return each && each != _defaultReceiver && predicate(*each); });
}

void FingerInputPanel::SetInputEnabled(bool isEnabled) {
    if (auto* graphic = Owner().Get<Graphic>()) graphic->SetEnabled(isEnabled);
    if (!isEnabled) _untilHold = 0;
    _clickDisqualified = !isEnabled;
    SetEnabled(isEnabled);
}

void FingerInputPanel::SetClickDisqualified(bool isDisqualified) {
    if (isDisqualified && !_clickDisqualified)
        for (const Handle<SceneObject>& each : Receivers(_downReceivers))
            if (auto* handler = each ? each->Get<IFingersClickDisqualified>() : nullptr)
                handler->OnFingersClickDisqualified();
    _clickDisqualified = isDisqualified;
}

void FingerInputPanel::InvalidateFingers() { _previousDragFingers = _currentFingers = {}; }

void FingerInputPanel::SetDragTarget(SceneObject& target) {
    if (_currentFingers.fingers.empty()) return;
    _dragReceiver = &target;
    _previousDragFingers = _currentFingers;
}

bool FingerInputPanel::DoTapAt(Vec2 pixel) {
    return OfferGesture(OrderedInputRecievers(pixel), &IFingersTapHandler::OnFingersTap, nullptr);
}

void FingerInputPanel::OnPointerDown(PointerEvent& event) {
    const Finger finger{event.finger, event.position};
    _currentFingers.fingers.push_back(finger);
    _previousDragFingers.fingers.push_back(finger);
    const Receivers receivers = OrderedInputRecievers(event.position);
    const bool isFirst = _currentFingers.Count() == 1;
    if (isFirst) {
        _dragStart = event.position;
        _untilHold = PressAndHoldDelay;
        _downReceivers = receivers;
        if (SceneObject* dragTarget = OfferGesture(receivers, &IFingersDragHandler::OnFingersStartDrag, finger))
            SetDragTarget(*dragTarget);
    }
    SetClickDisqualified(!isFirst);
    OfferGesture(receivers, &IFingersDownHandler::OnFingerDown, finger, _currentFingers);
}

// The view mustn't jump by the distance that the finger has slid before the drag began.
void FingerInputPanel::OnBeginDrag(PointerEvent& event) {
    if (Finger* const finger = _previousDragFingers.GetById(event.finger))
        finger->Position = event.position - event.delta;
}

void FingerInputPanel::OnDrag(PointerEvent& event) {
    Finger* const finger = _currentFingers.GetById(event.finger);
    if (!finger) return;
    finger->Position = event.position;
    if (!_clickDisqualified && Distance(event.position, _dragStart) > Screen::Of(*this).Input.DragThreshold)
        SetClickDisqualified(true);
    _dragDirty = true;
}

// Notifies the dragged object once per frame, however often the fingers have moved. A single slow frame can't turn a
// tap into a hold, because World::cLongestFrame is shorter than PressAndHoldDelay.
void FingerInputPanel::Update() {
    if (_untilHold > 0 && (_untilHold -= Screen::Of(*this).FrameSeconds) <= 0) HoldFirstFinger();
    ReportDrag();
}

void FingerInputPanel::ReportDrag() {
    if (!std::exchange(_dragDirty, false)) return;
    const Handle<SceneObject> dragged = _dragReceiver;
    if (auto* handler = dragged ? dragged->Get<IFingersDragHandler>() : nullptr) {
        handler->OnFingersDrag(_previousDragFingers, _currentFingers);
        if (!_currentFingers.fingers.empty()) {
            const Finger first = _currentFingers.fingers.front();
            const Receivers underFinger = OrderedInputRecievers(first.Position);
            if (std::ranges::find(underFinger, dragged) == underFinger.end()) handler->OnFingersOffDrag(first);
        }
    }
    _previousDragFingers = _currentFingers;
}

void FingerInputPanel::HoldFirstFinger() {
    if (_clickDisqualified || _currentFingers.fingers.empty()) return;
    const Finger first = _currentFingers.fingers.front();
    for (const PointerEvent& event : Screen::Of(*this).Input.Fingers())
        if (event.finger == first.Id && (!event.canClick || event.over != event.pressedOver))
            return; // the touch was cancelled, or a dialog has covered the view
    // If no object handles holds, the touch can still be a slow tap.
    if (OfferGesture(TouchedAtStart(OrderedInputRecievers(first.Position)),
                     &IFingersTapAndHoldHandler::OnFingersTapAndHold, first))
        SetClickDisqualified(true);
}

void FingerInputPanel::OnPointerUp(PointerEvent& event) {
    const Finger* const known = _currentFingers.GetById(event.finger);
    if (!known) return;
    const Finger removed = *known;
    // On a slow phone, a whole swipe may happen in the frame in which the finger is lifted. Small movements in that
    // frame don't count, because fingers roll slightly when they are lifted.
    if (Distance(event.delta, {}) > Screen::Of(*this).Input.DragThreshold) ReportDrag();
    for (FingerData* fingers : {&_currentFingers, &_previousDragFingers})
        std::erase_if(fingers->fingers, [&](const Finger& finger) { return finger.Id == removed.Id; });
    _untilHold = 0;
    const Receivers receivers = OrderedInputRecievers(event.position);
    OfferGesture(receivers, &IFingersUpHandler::OnFingerUp, removed, _currentFingers);
    if (_currentFingers.fingers.empty())
        if (const Handle<SceneObject> dragged = std::exchange(_dragReceiver, {}))
            if (auto* handler = dragged->Get<IFingersDragHandler>()) handler->OnFingersEndDrag(removed);
    // A touch isn't a tap if it was cancelled, or if something has covered or hidden the panel in the meantime.
    if (_clickDisqualified || !event.canClick || event.over != event.pressedOver || !IsActive()) return;
    if (GetWorld().Animations.IsRunning(_singleTap)) return EndDoubleTap(receivers, removed);

    const bool handlesDoubleTaps = AnyObject(
        receivers, [](const SceneObject& object) { return object.Get<IFingersDoubleTapHandler>() != nullptr; });
    const bool handlesTaps =
        AnyObject(receivers, [](const SceneObject& object) { return object.Get<IFingersTapHandler>() != nullptr; });
    if (!handlesDoubleTaps && handlesTaps && ReportTap(receivers, removed)) return;
    _firstTap = removed.Position;
    _singleTap = GetWorld().Animations.CallLater(this, cDoubleTapDelay,
                                                 [this, receivers, removed] { ReportTap(receivers, removed); });
}

// The two taps never count as single taps, even if they are too far apart for a double tap.
void FingerInputPanel::EndDoubleTap(const Receivers& receivers, const Finger& finger) {
    GetWorld().Animations.Stop(_singleTap);
    if (Distance(finger.Position, _firstTap) < 2 * Screen::Of(*this).Input.DragThreshold)
        OfferGesture(TouchedAtStart(receivers), &IFingersDoubleTapHandler::OnFingersDoubleTap, finger);
    SetClickDisqualified(true);
    if (_currentFingers.fingers.empty()) _downReceivers.clear();
}

bool FingerInputPanel::ReportTap(const Receivers& receivers, const Finger& finger) {
    if (!OfferGesture(TouchedAtStart(receivers), &IFingersTapHandler::OnFingersTap, &finger)) return false;
    if (_currentFingers.fingers.empty()) _downReceivers.clear();
    SetClickDisqualified(true);
    return true;
}

void FingerInputPanel::OnScroll(PointerEvent& event) {
    for (const Handle<SceneObject>& receiver : OrderedInputRecievers(event.position))
        if (auto* handler = receiver ? receiver->Get<IScrollHandler>() : nullptr) return handler->OnScroll(event);
}

} // namespace Brackwen::Client
