#include "features/tutorial/FTUEOverlay.h"

#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

namespace Brackwen::Client {

QZ_COMPONENT(FTUEOverlay, Component, _overlay, _group, _bottomGradiant, _cornerRadius)

// Width of the shade, in canvas units. The shade is the border of a box around the hole, and covers any screen.
static constexpr float cFar = 4000;

void FTUEOverlay::SetHole(Rect hole) {
    _hole = hole;
    Placement& place = _overlay->Owner().Place;
    place.anchorMin = hole.min;
    place.anchorMax = hole.min + hole.size;
    place.position = {};
    place.size = {2 * cFar, 2 * cFar};
    _laidOutFor = Owner().Area.size;
    const Vec2 size = hole.size * _laidOutFor;
    const float roundest = std::min(size.x, size.y) / 2;
    _overlay->_border = cFar;
    _overlay->_radius = cFar + (_isRounded ? roundest : std::min(_cornerRadius, roundest));
    const bool isWithoutHole = _isClosed && size.x < 1 && size.y < 1;
    _overlay->_color = isWithoutHole ? _overlay->_edge : Color{0, 0, 0, 0};
}

void FTUEOverlay::ApplyInfo(const Info& info) {
    KillTransition();
    StartWaitCompleteRoutine(0);
    _step = info;
    _isHiding = false;
    _isRounded = info.RoundedHighlightRect.value_or(_isRounded);
    if (_bottomGradiant) _bottomGradiant->SetActive(info.BottomGradiantVisible);
    BlockInteraction(true);
    Owner().SetActive(true);
}

void FTUEOverlay::Update() {
    _secondsToNextClick -= GetWorld().RealFrameSeconds();
    if (!(_laidOutFor == Owner().Area.size)) SetHole(_hole);
    // Releases what fingers have pressed before the step began to block everything. Otherwise, a view of the world
    // would still recognize a tap or a hold.
    if (_interactRect == cNowhere)
        for (PointerEvent finger : Screen::Of(*this).Input.Fingers()) {
            finger.canClick = false;
            OnPointerUp(finger);
        }
    UpdateTaps();
    if (_isHiding && !IsMoving()) Owner().SetActive(false);
}

void FTUEOverlay::SetInteractableRect(Rect rect) {
    _interactRect = rect;
    UpdateTaps();
}

// A tap only counts if the finger goes up on the same object on which it went down. Therefore, the overlay keeps taking
// taps while a finger presses an object through it, even after the step has ended. If a hint appears while fingers
// press other objects, it takes no taps until they are lifted. All other steps block such taps.
void FTUEOverlay::UpdateTaps() {
    const bool isHint =
        _step.AllowAllPointerInteractions && _interactRect == cWholeScreen && AllowedInteractObjects->empty();
    const auto pressesObject = [this](const PointerEvent& finger) {
        return finger.pressed && finger.pressed.Get() != &Owner();
    };
    const bool isOpen = _isHiding || (isHint && std::ranges::any_of(Screen::Of(*this).Input.Fingers(), pressesObject));
    _overlay->_takesTaps = !isOpen || IsPressed();
}

bool FTUEOverlay::IsPressed() const {
    return std::ranges::any_of(_touches, [](const auto& touch) { return static_cast<bool>(touch.second.pressed); });
}

void FTUEOverlay::KillTransition() {
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_fade);
    tweens.Stop(_move);
}

bool FTUEOverlay::IsMoving() const {
    const Tweens& tweens = GetWorld().Animations;
    return tweens.IsRunning(_fade) || tweens.IsRunning(_move) || (_isHiding && IsPressed());
}

void FTUEOverlay::Show(const Info& info) {
    ApplyInfo(info);
    _isClosed = info.HideHighlightRect;
    SetHole(_isClosed ? Rect{info.HighlightRect.Center(), {}} : info.HighlightRect);
    _group->Alpha = 0;
    Tween fade = Toward(*_group, &CanvasGroup::Alpha, 1, cFadeTime);
    fade.ease = Ease::QuadraticInOut;
    fade.isUnscaled = true;
    _fade = GetWorld().Animations.Start(std::move(fade));
}

// Moves the hole to its new place. If there was no hole, it grows from the centre of that place. If there will be none,
// the current hole shrinks to its centre. A hole that is still shrinking moves on from where it is.
void FTUEOverlay::MoveTo(const Info& info) {
    const bool wasClosed = _isClosed && !GetWorld().Animations.IsRunning(_move);
    ApplyInfo(info);
    _group->Alpha = 1;
    _isClosed = info.HideHighlightRect;
    if (wasClosed && _isClosed) return SetHole({_hole.Center(), {}});
    const Rect to = _isClosed ? Rect{_hole.Center(), {}} : info.HighlightRect;
    const Rect from = wasClosed ? Rect{to.Center(), {}} : _hole;
    _move = GetWorld().Animations.Start({.target = this,
                                         .seconds = cFadeTime,
                                         .ease = Ease::QuadraticInOut,
                                         .isUnscaled = true,
                                         .step = [=, this](float t) {
                                             SetHole({Lerp(from.min, to.min, t), Lerp(from.size, to.size, t)});
                                         }});
}

void FTUEOverlay::Follow(Rect highlight) {
    if (!_isClosed && !_isHiding && !GetWorld().Animations.IsRunning(_move) && !(_hole == highlight))
        SetHole(highlight);
}

void FTUEOverlay::Hide(float seconds) {
    if (!IsShown()) return;
    KillTransition();
    StartWaitCompleteRoutine(0);
    _step = {};
    _secondsToNextClick = 0;
    _isHiding = true;
    BlockInteraction(false);
    if (seconds <= 0 || _group->Alpha <= 0) return HideImmediate();
    Tween fade = Toward(*_group, &CanvasGroup::Alpha, 0, seconds);
    fade.ease = Ease::QuadraticInOut;
    fade.isUnscaled = true;
    _fade = GetWorld().Animations.Start(std::move(fade));
}

void FTUEOverlay::HideImmediate() {
    KillTransition();
    _step = {};
    _isHiding = true;
    _group->Alpha = 0;
    Owner().SetActive(IsPressed()); // a finger that is still down can finish its tap
}

void FTUEOverlay::StartWaitCompleteRoutine(float seconds) {
    GetWorld().Animations.Stop(_wait);
    if (seconds > 0) _wait = GetWorld().Animations.CallLater(this, seconds, [this] { CallOnInteract(); });
}

// Calls a copy of the function, because the function may replace `_step`, and with it the original.
void FTUEOverlay::CallOnInteract() const {
    if (const Action act = _step.OnInteract) act();
}
void FTUEOverlay::OnClickBlocker() const {
    if (const Action act = _step.OnClickBlocked) act();
}

bool FTUEOverlay::IsInside(const PointerEvent& event) const {
    const Vec2 screen = Screen::Of(*this).Size;
    const Vec2 at{event.position.x / screen.x, event.position.y / screen.y};
    return _interactRect == cWholeScreen || _interactRect.Contains(at);
}

SceneObject* FTUEOverlay::FindButton(Vec2 pixel) const {
    const std::vector<SceneObject*> covered = FindCoveredObjects(_overlay->Owner(), pixel);
    return covered.empty() ? nullptr : FindHandler<IPointerClickHandler>(covered.front());
}

void FTUEOverlay::OnPointerDown(PointerEvent& event) {
    Touch& touch = _touches[event.finger];
    touch.button = FindButton(event.position);
    if (touch.button) { // the finger may slide off the button, which also shrinks while it is pressed
        event.pressedOver = touch.button;
        event.pressPoint = ScreenToLocal(*touch.button, event.position).value_or(Vec2{});
        if (!FindHandler<IDragHandler>(touch.button.Get())) event.dragged = {};
    }
    PassAny(event, &IPointerDownHandler::OnPointerDown);
}

void FTUEOverlay::OnPointerUp(PointerEvent& event) {
    if (Touch& touch = _touches[event.finger]; touch.pressed)
        Pass(event, &IPointerUpHandler::OnPointerUp, touch.pressed);
}

void FTUEOverlay::OnPointerClick(PointerEvent& event) {
    if (!IsInside(event)) return OnClickBlocker();
    Touch& touch = _touches[event.finger];
    if (event.isDragging && touch.dragged) return;                // the finger has scrolled a list
    if (FindButton(event.position) != touch.button.Get()) return; // the finger has moved to it, or it has just appeared
    if (!(_step.AllowAllPointerInteractions || _step.AllowClickInteractions) || _secondsToNextClick > 0) return;
    _secondsToNextClick = static_cast<float>(_step.InteractTimeout.TotalSeconds());
    if (Pass(event, &IPointerClickHandler::OnPointerClick, touch.pressed)) CallOnInteract();
}

void FTUEOverlay::OnEndDrag(PointerEvent& event) {
    Touch& touch = _touches[event.finger];
    if (touch.dragged && Pass(event, &IEndDragHandler::OnEndDrag, touch.dragged)) CallOnInteract();
}

} // namespace Brackwen::Client
