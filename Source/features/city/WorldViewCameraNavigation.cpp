#include "features/city/WorldViewCameraNavigation.h"

#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Brackwen::Client {

QZ_RECORD(CameraRegion, Min, Max)
void WorldViewCameraNavigation::Describe(DescriptionOf<WorldViewCameraNavigation>& type) {
    using Self = WorldViewCameraNavigation;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, SoftClampRect, SpringClampRect, DragPlaneY, SpringRate, MomentumFalloff, FOVMin, FOVMax,
            DoubleTapFOVMin, DoubleTapFOVMax, MouseWheelZoomSpeed, FOVZoomRate)
    QZ_EACH(QZ_RECORD_FIELD, PitchDrivenByZoom, PitchAtZoom, PitchMin, PitchMax, RotateSpeed, SoftFollowPanSpeedMax,
            SoftFollowPanSpeedCurve)
    type.Field("fingerInputPanel", &Self::_panel);
    type.Field("Camera", &Self::_camera);
    type.Injects(&Self::_actionRegistry);
}

void WorldViewCameraNavigation::Enabled() {
    using Self = WorldViewCameraNavigation;
    const auto& actions = _actionRegistry;
    _actions.On(actions, "set_world_nav_enabled", this, [](Self& self, const BoolParam& isEnabled) {
        if (self._panel) self._panel->SetInputEnabled(isEnabled.Value);
    });
    const auto call = [](const Delegate<void()>& action) {
        return [action] {
            if (action) action();
        };
    };
    _actions.On(actions, "spring_world_nav_to_pos", this, [call](Self& self, const PanToPosParams& to) {
        self.SpringToPosition({to.position.x, to.position.y, to.position.z}, to.FOV > 0 ? to.FOV : self.Size(), false,
                              to.duration, call(to.postPanAction));
    });
    _actions.On(actions, "spring_world_nav_to_zoom", this, [call](Self& self, const ZoomParams& to) {
        self.SpringToPosition(self._lookAt, to.FOV > 0 ? to.FOV : self.Size(), false, to.duration,
                              call(to.postPanAction));
    });
    _actions.On(actions, "external_control_take", this, [](Self& self) { self._isControlledByOthers = true; });
    _actions.On(actions, "external_control_release", this, &Self::OnControlReleased);
    _actions.On(actions, "full_zoom_out", this, [](Self& self) { self.ZoomCameraTo(self.FOVMax); });
}

void WorldViewCameraNavigation::Disabled() {
    _actions.UnsubscribeAll();
    GetWorld().Animations.Stop(_spring);
    _isCoasting = false;
    _fingerPosition.reset();
}

void WorldViewCameraNavigation::Start() {
    const auto &soft = SoftClampRect, &spring = SpringClampRect;
    if (SpringRate > 0 && (spring.Min.x > soft.Min.x || spring.Min.z > soft.Min.z || spring.Max.x < soft.Max.x ||
                           spring.Max.z < soft.Max.z)) {
        QzLogger::LogWarning("UI",
                             "WorldViewCameraNavigation script had invalid spring bounds.  Disabling springiness.");
        SpringRate = 0;
    }
    DoubleTapFOVMin = std::clamp(DoubleTapFOVMin, FOVMin, FOVMax);
    DoubleTapFOVMax = std::clamp(DoubleTapFOVMax, FOVMin, FOVMax);
    SetupForCamera(_camera ? _camera.Get() : Owner().Get<Engine::Camera>());
    SetFingerInputPanel(_panel.Get());
}

void WorldViewCameraNavigation::SetFingerInputPanel(FingerInputPanel* panel) {
    _panel = panel;
    if (panel) panel->SetDefaultInputReciever(&Owner());
}

void WorldViewCameraNavigation::SetupForCamera(Engine::Camera* camera) {
    if (!camera) return;
    _camera = camera;
    _lookAt = OnGround(Screen::Of(*this).Size * 0.5f).value_or(Vec3{0, DragPlaneY, 0});
    UpdateView();
    MoveCameraTo(_lookAt, true);
}

float& WorldViewCameraNavigation::Size() { return _camera->_isOrthographic ? _camera->_height : _camera->_fieldOfView; }

std::optional<Vec3> WorldViewCameraNavigation::OnGround(Vec2 pixel) const {
    return _camera->ScreenToPlane(pixel, {0, DragPlaneY, 0}, {0, 1, 0});
}

float WorldViewCameraNavigation::Distance() const { return Length(_camera->Owner().WorldPosition() - _lookAt); }

void WorldViewCameraNavigation::PlaceCamera(Vec3 lookAt, float distance) {
    _lookAt = lookAt;
    SceneObject& eye = _camera->Owner();
    eye.SetWorldPosition(lookAt - Unit(eye.ToWorld().z.Xyz()) * distance);
}

void WorldViewCameraNavigation::UpdateView() {
    if (PitchDrivenByZoom && FOVMin < FOVMax) {
        const float distance = Distance();
        _camera->Owner().Place.turn.x = PitchAtZoom.At((Size() - FOVMin) / (FOVMax - FOVMin));
        PlaceCamera(_lookAt, distance);
    }
    const Vec2 screen = Screen::Of(*this).Size;
    const auto middle = OnGround(screen * 0.5f), below = OnGround({screen.x / 2, 0}),
               left = OnGround({0, screen.y / 2});
    _seenAbove = middle && below ? Length(*below - *middle) : 0;
    _seenBeside = middle && left ? Length(*left - *middle) : 0;
}

// Returns the bounds within which the camera can look without showing anything beyond the region. If the region is
// narrower than the screen, the bounds shrink to the region's centre.
WorldViewCameraNavigation::Bounds2 WorldViewCameraNavigation::FindLookAtBounds(const CameraRegion& region) const {
    const auto shrink = [](float min, float max, float by) {
        const float middle = (min + max) / 2;
        return max - min < 2 * by ? std::pair(middle, middle) : std::pair(min + by, max - by);
    };
    const auto [minX, maxX] = shrink(region.Min.x, region.Max.x, _seenBeside);
    const auto [minZ, maxZ] = shrink(region.Min.z, region.Max.z, _seenAbove);
    return {minX, maxX, minZ, maxZ};
}

void WorldViewCameraNavigation::MoveCameraTo(Vec3 position, bool allowSpringBounds, bool ignoreBounds) {
    if (!_camera) return;
    const float distance = Distance();
    position.y = DragPlaneY;
    if (!_isControlledByOthers && !ignoreBounds) {
        const Bounds2 bounds = FindLookAtBounds(allowSpringBounds && SpringRate > 0 ? SpringClampRect : SoftClampRect);
        position.x = std::clamp(position.x, bounds.minX, bounds.maxX);
        position.z = std::clamp(position.z, bounds.minZ, bounds.maxZ);
    }
    PlaceCamera(position, distance);
}

void WorldViewCameraNavigation::ZoomCameraTo(float size, bool ignoreBounds) {
    if (!_camera) return;
    const float before = Size();
    Size() = _isControlledByOthers || ignoreBounds ? size : std::clamp(size, FOVMin, FOVMax);
    UpdateView();
    MoveCameraTo(_lookAt, true, ignoreBounds);
    if (Size() != before) _actionRegistry->TryTriggerAction("world_nav_zoom_changed", FloatParam{Size()});
}

void WorldViewCameraNavigation::RotateCamera(float yaw, float pitch) {
    if (!_camera) return;
    const float distance = Distance();
    Vec3& turn = _camera->Owner().Place.turn;
    turn = {std::clamp(turn.x + pitch, PitchMin, PitchMax), turn.y + yaw, turn.z};
    PlaceCamera(_lookAt, distance);
    UpdateView();
    MoveCameraTo(_lookAt, true);
}

bool WorldViewCameraNavigation::IsPlayerInControl() const {
    return _camera && !_isControlledByOthers && (_isSpringInterruptible || !GetWorld().Animations.IsRunning(_spring));
}

bool WorldViewCameraNavigation::OnFingersDrag(const FingerData& previousFingerData, const FingerData& newFingerData) {
    onDrag.Raise();
    if (!IsPlayerInControl()) return false;
    if (_follow.number) return true;
    const Vec2 now = newFingerData.MedianCenter();
    if (const auto before = std::exchange(_fingerPosition, now)) {
        const bool areSeveral = newFingerData.Count() > 1;
        const float height = Screen::Of(*this).Size.y;
        if (!areSeveral || PitchDrivenByZoom) {
            // The ground stays under the finger.
            const auto from = OnGround(*before), to = OnGround(now);
            const Vec3 offset = from && to ? *from - *to : Vec3();
            MoveCameraTo(_lookAt + offset, true);
            _momentum = offset * (1 / std::max(GetWorld().FrameSeconds(), 1e-3f));
        } else {
            RotateCamera(0, RotateSpeed * (before->y - now.y) / height);
        }
        if (areSeveral && previousFingerData.Count() > 1) {
            const auto spread = [](const FingerData& fingers) {
                float sum = 0;
                for (const Finger& finger : fingers.fingers) {
                    const Vec2 offset = finger.Position - fingers.MedianCenter();
                    sum += std::hypot(offset.x, offset.y);
                }
                return sum;
            };
            ZoomCameraTo(Size() + Size() * FOVZoomRate * (spread(previousFingerData) - spread(newFingerData)) / height);
        }
    }
    return true;
}

bool WorldViewCameraNavigation::OnFingerDown(const Finger&, const FingerData& fingerData) {
    if (!IsPlayerInControl()) return false;
    GetWorld().Animations.Stop(_spring);
    _isCoasting = false;
    _momentum = {};
    _fingerPosition = fingerData.MedianCenter();
    return true;
}

bool WorldViewCameraNavigation::OnFingerUp(const Finger&, const FingerData& fingerData) {
    _fingerPosition = fingerData.Count() > 0 ? std::optional(fingerData.MedianCenter()) : std::nullopt;
    if (!IsPlayerInControl()) return false;
    if (_fingerPosition) return true;
    _isCoasting = FindLookAtBounds(SoftClampRect).Contains(_lookAt);
    if (!_isCoasting) SpringBack(true);
    return true;
}

void WorldViewCameraNavigation::Update() {
    if (!_isCoasting) return;
    _isCoasting = Dot(_momentum, _momentum) > 0.05f;
    if (!_isCoasting) return;
    MoveCameraTo(_lookAt + _momentum * GetWorld().FrameSeconds());
    _momentum = _momentum * (1 - MomentumFalloff);
}

// Zooms in, or zooms out if the camera is already close.
bool WorldViewCameraNavigation::OnFingersDoubleTap(const Finger& finger) {
    const auto tapped = IsPlayerInControl() ? OnGround(finger.Position) : std::nullopt;
    if (!tapped) return false;
    const bool isNear = Size() < (DoubleTapFOVMin + DoubleTapFOVMax) / 2;
    SpringToPosition(*tapped, isNear ? DoubleTapFOVMax : DoubleTapFOVMin, false, 0.5f);
    return true;
}

void WorldViewCameraNavigation::OnScroll(PointerEvent& event) {
    if (IsPlayerInControl()) ZoomCameraTo(Size() + event.scroll.y * MouseWheelZoomSpeed);
}

void WorldViewCameraNavigation::SpringBack(bool isInterruptible) {
    StartSpring(_lookAt, Size(), isInterruptible, SpringRate, Ease::QuadraticOut, nullptr);
}

void WorldViewCameraNavigation::SpringToPosition(Vec3 position, float size, bool isInterruptible, float seconds,
                                                 std::function<void()> arrived) {
    if (_panel) _panel->InvalidateFingers();
    _fingerPosition.reset();
    if (_camera) StartSpring(position, size, isInterruptible, seconds, Ease::QuadraticInOut, std::move(arrived));
}

// The bounds of the camera's position depend on its final size. To find the final position, the final size is applied
// temporarily.
void WorldViewCameraNavigation::StartSpring(Vec3 position, float size, bool isInterruptible, float seconds, Ease ease,
                                            std::function<void()> arrived) {
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_spring);
    _isCoasting = false;
    const float start = Size();
    const Vec3 from = _lookAt;
    const auto show = [this](Vec3 lookAt, float shownSize) {
        Size() = shownSize;
        UpdateView();
        MoveCameraTo(lookAt, true, true);
    };
    const float end = _isControlledByOthers ? size : std::clamp(size, FOVMin, FOVMax);
    show(from, end);
    MoveCameraTo(position);
    const Vec3 to = _lookAt;
    if (end != start) _actionRegistry->TryTriggerAction("world_nav_zoom_changed", FloatParam{end});
    if (seconds <= 0) {
        if (arrived) arrived();
        return;
    }
    show(from, start);
    _isSpringInterruptible = isInterruptible;
    _spring = tweens.Start({.target = this,
                            .seconds = seconds,
                            .ease = ease,
                            .step = [=](float t) { show(Lerp(from, to, t), Lerp(start, end, t)); },
                            .done = std::move(arrived)});
}

void WorldViewCameraNavigation::StartSoftFollow(SceneObject* subject, float delay) {
    if (_follow.number || !subject) return;
    _followed = subject;
    _follow = StartRoutine(Follow(delay));
}

void WorldViewCameraNavigation::StartSoftFollowFromPosition(Vec3 position, float delay) {
    if (!_camera) return;
    _followSpeed = FollowSpeedTo(position);
    if (_follow.number) return;
    _followed = {};
    _follow = StartRoutine(Follow(delay));
}

Vec3 WorldViewCameraNavigation::FollowSpeedTo(Vec3 place) const {
    const Vec3 viewportPosition = _camera->WorldToViewport(place);
    const float speed = SoftFollowPanSpeedMax *
                        SoftFollowPanSpeedCurve.At(std::hypot(viewportPosition.x * 2 - 1, viewportPosition.y * 2 - 1));
    return Unit(place - _lookAt) * speed;
}

Routine WorldViewCameraNavigation::Follow(float delay) {
    co_await TimeSpan::FromSeconds(delay);
    while (_camera && (_followed || _followed.IsEmpty())) {
        const Vec3 speed = _followed ? FollowSpeedTo(_followed->WorldPosition()) : _followSpeed;
        MoveCameraTo(_lookAt + speed * GetWorld().FrameSeconds());
        co_await NextFrame();
    }
    _follow = {};
}

void WorldViewCameraNavigation::OnControlReleased() {
    _isControlledByOthers = false;
    if (!_camera) return;
    const bool isInBounds = FindLookAtBounds(SoftClampRect).Contains(_lookAt) && Size() >= FOVMin && Size() <= FOVMax;
    if (!isInBounds) SpringBack(false);
}

} // namespace Brackwen::Client
