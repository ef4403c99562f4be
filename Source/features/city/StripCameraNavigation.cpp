#include "features/city/StripCameraNavigation.h"

#include "core/events/Publish.h"
#include "core/injection/Container.h"
#include "core/logging/QzLogger.h"
#include "engine/ui/DescribeComponent.h"
#include "features/consent/TermsOfServiceDataProvider.h"
#include "features/rewards/PrizeBoxOpening.h"
#include "game/EventDomains.h"
#include "game/MetaSimulation.h"
#include "game/time/CalendarEvents.h"
#include "game/tutorial/Effects.h"
#include "screens/EnginePrefsDrivenConfig.h"
#include "screens/audio/QzAudioManager.h"
#include "simulation/ISimulationProvider.h"

#include <cmath>

namespace Brackwen::Client {

using Keys = EnginePrefsDrivenConfig;
using Casino = Ref<Sim::Adventures::AdventurePoint>;

void StripCameraNavigation::Describe(DescriptionOf<StripCameraNavigation>& type) {
    using Self = StripCameraNavigation;
    type.Base<Component>();
    type.Constructor<>();
    QZ_EACH(QZ_RECORD_FIELD, ZoomInAudioEvent, ZoomOutAudioEvent, CarSpawners, FlyoverDirector)
    type.Injects(&Self::_container, &Self::_actionRegistry);
}

void StripCameraNavigation::Enabled() {
    using Self = StripCameraNavigation;
    if (const auto* camera = Owner().Get<Camera>(); camera && _defaultFieldOfView == 0)
        _defaultFieldOfView = camera->_fieldOfView;
    const auto& actions = _actionRegistry;
    _actions.On(actions, "set_world_nav_enabled", this, &Self::SetInputEnabled);
    _actions.On(actions, "external_control_take", this, &Self::OnControlTakenByOthers);
    _actions.On(actions, "external_control_release", this, &Self::OnControlReleased);
    const auto zoomIn = [&](const char* action, float seconds) {
        _actions.On(actions, action, this, [seconds](Self& self, const Value& move) {
            if (!move.Is<CameraMoveParam>()) return QzLogger::LogWarning("SDF", "BAD DATA");
            self.ZoomIn(move.As<CameraMoveParam>(), seconds);
        });
    };
    zoomIn("drevask_strip_camera_zoom_in", ZOOM_TIME);
    zoomIn("zoom_in_casino_instant", 0);
    const auto zoomOut = [&](const char* action, float seconds) {
        _actions.On(actions, action, this, [seconds](Self& self, const Value& move) {
            if (!move.Is<CameraMoveParam>())
                return QzLogger::LogWarning("StripCameraNavigation", "no CameraMoveParam provided");
            self.ZoomOut(move.As<CameraMoveParam>(), seconds);
        });
    };
    zoomOut("drevask_strip_camera_zoom_out", ZOOM_TIME);
    zoomOut("drevask_strip_camera_zoom_out_instant", 0);
    _actions.On(actions, "drevask_strip_force_camera_zoom_out", this, [](Self& self) {
        self._actionRegistry->TriggerAction("drevask_strip_camera_zoom_out", CameraMoveParam{});
    });
    _actions.On(actions, "drevask_strip_camera_move_to", this, &Self::MoveTo);

    const Ref<Container> services = _container.Lock();
    _subscriber.SubscribeGlobal(Sim::ClientEventDomains::Presentation(),
                                [this](const CutsceneEventEffect::FTUECutsceneEvent&) { PlayFlyover(); });
    if (const auto player = services->Resolve<ISimulationProvider<MetaSimulation>>()->Sim())
        _subscriber.SubscribeGlobal(player->EventDispatcher(), {this, &Self::OnNewDay});
    if (MayEnterCity(*services)) PublishGlobal(Sim::ClientEventDomains::Presentation(), CameraReadyEvent());
}

void StripCameraNavigation::Disabled() {
    _actions.UnsubscribeAll();
    _subscriber.UnsubscribeAll();
    GetWorld().Animations.Stop(_moving);
}

void StripCameraNavigation::Setup(Pads pads, int32_t atNode, float seconds) {
    _pads = std::move(pads);
    if (_pads.empty()) return;
    _streetPosition = std::clamp(_streetPosition, 0.0f, static_cast<float>(LastNode()));
    MoveToNode(atNode < 0 || atNode > LastNode() ? 0 : atNode, seconds, Ease::Linear);
}

void StripCameraNavigation::SetFingerInputPanel(FingerInputPanel* panel) {
    _fingerInputPanel = panel;
    if (panel) panel->SetDefaultInputReciever(&Owner());
}

BuildingPad* StripCameraNavigation::SelectedBuildingPad() const {
    return _atNode >= 0 && _atNode <= LastNode() ? _pads[static_cast<size_t>(_atNode)].Get() : nullptr;
}

int32_t StripCameraNavigation::FindNode(const Casino& casino) const {
    const auto found = std::ranges::find_if(
        _pads, [&](const Handle<BuildingPad>& pad) { return casino && pad && pad->AdventurePoint() == casino; });
    return found == _pads.end() ? -1 : static_cast<int32_t>(found - _pads.begin());
}

StripCameraNavigation::Pose StripCameraNavigation::PoseAt(int32_t node, eCamZoomState zoom) const {
    const BuildingPad& pad = *_pads[static_cast<size_t>(node)];
    const SceneObject& point = zoom == eCamZoomState::ZoomedOut         ? pad.ZoomedOutPoint()
                               : zoom == eCamZoomState::ZoomedInPartial ? pad.ZoomedInPartialPoint()
                                                                        : pad.ZoomedInFullPoint();
    const BuildingTemplate* building = pad.SpawnedBuilding();
    const float zoomedInFOV = building && zoom != eCamZoomState::ZoomedOut ? building->ZoomedInFOV : 0;
    const Matrix world = point.ToWorld();
    return {world.o.Xyz(), world.Angles(), zoomedInFOV > 0 ? zoomedInFOV : _defaultFieldOfView};
}

static auto InterpolatePoses(const auto& from, const auto& to, float t) {
    return std::remove_cvref_t<decltype(from)>{Lerp(from.at, to.at, t),
                                               Lerp(from.turn, NearestTurn(from.turn, to.turn), t),
                                               Lerp(from.fieldOfView, to.fieldOfView, t)};
}

StripCameraNavigation::Pose StripCameraNavigation::PoseInStreet() const {
    const auto before = static_cast<int32_t>(_streetPosition);
    return InterpolatePoses(PoseAt(before, eCamZoomState::ZoomedOut),
                            PoseAt(std::min(before + 1, LastNode()), eCamZoomState::ZoomedOut),
                            _streetPosition - static_cast<float>(before));
}

StripCameraNavigation::Pose StripCameraNavigation::CurrentPose() const {
    const auto* camera = Owner().Get<Camera>();
    return {Owner().WorldPosition(), Owner().Place.turn, camera ? camera->_fieldOfView : 0};
}

void StripCameraNavigation::ApplyPose(const Pose& pose) {
    Owner().SetWorldPosition(pose.at);
    Owner().Place.turn = pose.turn;
    if (auto* camera = Owner().Get<Camera>()) camera->_fieldOfView = pose.fieldOfView;
}

void StripCameraNavigation::AnimateCamera(float seconds, Ease ease, const std::function<void(float)>& step,
                                          std::function<void()> done) {
    Tweens& tweens = GetWorld().Animations;
    tweens.Stop(_moving);
    if (seconds > 0) {
        _moving =
            tweens.Start({.target = this, .seconds = seconds, .ease = ease, .step = step, .done = std::move(done)});
        return;
    }
    step(1);
    if (done) done();
}

// Sets the camera's destination, and updates everything that depends on it.
void StripCameraNavigation::SetDestination(int32_t node, eCamZoomState zoom) {
    _atNode = node;
    _zoom = zoom;
    const Casino& casino = SelectedBuildingPad()->AdventurePoint();
    _actionRegistry->TryTriggerAction("drevask_strip_camera_viewing_casino", casino ? Value(casino) : Value());
    for (const Handle<CarSpawner>& cars : CarSpawners)
        if (cars) cars->Owner().SetActive(zoom == eCamZoomState::ZoomedOut);
    for (int32_t i = 0; i <= LastNode(); ++i) {
        const BuildingTemplate* building = _pads[static_cast<size_t>(i)]->SpawnedBuilding();
        if (building && building->Helicopter) building->Helicopter->SetSoundsEnabled(i == node);
    }
}

// Moves the camera along the street to the node, or straight to the node if the camera is at a casino.
void StripCameraNavigation::MoveToNode(int32_t node, float seconds, Ease ease) {
    const bool isInStreet = _zoom == eCamZoomState::ZoomedOut;
    SetDestination(node, eCamZoomState::ZoomedOut);
    const float from = _streetPosition, to = static_cast<float>(node);
    if (isInStreet && seconds > 0)
        return AnimateCamera(seconds, ease, [this, from, to](float t) {
            _streetPosition = Lerp(from, to, t);
            ApplyPose(PoseInStreet());
        });
    _streetPosition = to;
    AnimateCamera(seconds, ease,
                  [this, start = CurrentPose()](float t) { ApplyPose(InterpolatePoses(start, PoseInStreet(), t)); });
}

std::optional<float> StripCameraNavigation::DistanceAlongStreet(Vec2 from, Vec2 to) const {
    const auto* camera = Owner().Get<Camera>();
    if (!camera || _pads.size() < 2) return {};
    const auto before = static_cast<size_t>(std::min(static_cast<int32_t>(_streetPosition), LastNode() - 1));
    const auto at = [&](size_t node) { return _pads[node]->BuildingRoot().WorldPosition(); };
    const Vec3 street = Unit(at(before + 1) - at(before)), facade = Cross(street, {0, 1, 0});
    const auto start = camera->ScreenToPlane(from, at(before), facade);
    const auto end = camera->ScreenToPlane(to, at(before), facade);
    return start && end ? std::optional(Dot(*end - *start, street)) : std::nullopt;
}

// The camera stops at each casino, so that a fast swipe doesn't skip any.
void StripCameraNavigation::SlideAlongStreet(float distance) {
    const bool isForward = distance > 0;
    const float before = isForward ? std::floor(_streetPosition) : std::ceil(_streetPosition) - 1, next = before + 1;
    if (distance == 0 || before < 0 || next > static_cast<float>(LastNode())) return;
    const auto at = [&](float node) { return PoseAt(static_cast<int32_t>(node), eCamZoomState::ZoomedOut).at; };
    const Vec3 segment = at(next) - at(before);
    _slidForward = isForward;
    _streetPosition =
        std::clamp(_streetPosition + distance / std::max(std::sqrt(Dot(segment, segment)), 1e-3f), before, next);
    if (_streetPosition == before || _streetPosition == next)
        return MoveToNode(static_cast<int32_t>(_streetPosition), 0, Ease::Linear);
    _atNode = -1;
    ApplyPose(PoseInStreet());
}

bool StripCameraNavigation::OnFingersDrag(const FingerData& previousFingerData, const FingerData& newFingerData) {
    onDrag.Raise();
    if (!IsPlayerInControl()) return false;
    const bool isReturning = GetWorld().Animations.IsRunning(_moving); // the camera is leaving a casino
    if (newFingerData.Count() != 1 || isReturning) return true;
    // The street follows the finger.
    if (const auto moved = DistanceAlongStreet(previousFingerData.MedianCenter(), newFingerData.MedianCenter()))
        SlideAlongStreet(-*moved);
    return true;
}

// Stops the camera if it is moving along the street.
bool StripCameraNavigation::OnFingerDown(const Finger&, const FingerData&) {
    if (!IsPlayerInControl()) return false;
    Tweens& tweens = GetWorld().Animations;
    if (_streetPosition != static_cast<float>(_atNode) && tweens.IsRunning(_moving)) {
        tweens.Stop(_moving);
        // If the finger is lifted without a swipe, the camera continues in the same direction.
        _slidForward = static_cast<float>(_atNode) > _streetPosition;
        _atNode = -1;
    }
    return true;
}

bool StripCameraNavigation::OnFingerUp(const Finger&, const FingerData& fingerData) {
    if (!IsPlayerInControl()) return false;
    if (fingerData.Count() == 0 && _atNode < 0)
        MoveToNode(static_cast<int32_t>(_slidForward ? std::ceil(_streetPosition) : std::floor(_streetPosition)),
                   SPRING_TIME, Ease::QuadraticOut);
    return true;
}

// Scrolling down or to the right moves the camera to the next casino. Events during the movement are ignored, because
// they belong to the same turn of the wheel.
void StripCameraNavigation::OnScroll(PointerEvent& event) {
    const float turned = event.scroll.x - event.scroll.y;
    if (!IsPlayerInControl() || _atNode < 0 || turned == 0 || GetWorld().Animations.IsRunning(_moving)) return;
    const int32_t next = std::clamp(_atNode + (turned > 0 ? 1 : -1), 0, LastNode());
    if (next != _atNode) MoveToNode(next, SPRING_TIME, Ease::QuadraticOut);
}

void StripCameraNavigation::Zoom(int32_t node, const CameraMoveParam& move, float seconds) {
    const bool isIn = move.CamZoomState != eCamZoomState::ZoomedOut;
    SetDestination(node, move.CamZoomState);
    _streetPosition = static_cast<float>(node);
    // On the way to the street, popups wait, because a casino's new star may be celebrated there.
    const Ref<Object> popupHold = isIn ? nullptr : HoldPopups(*_actionRegistry);
    const auto arrived = [this, isIn, move, popupHold] {
        if (isIn)
            _actionRegistry->TryTriggerAction("drevask_strip_camera_zoom_in_complete", move);
        else
            _actionRegistry->TryTriggerAction("drevask_strip_camera_zoom_out_complete");
    };
    const std::string& sound = isIn ? ZoomInAudioEvent : ZoomOutAudioEvent;
    if (seconds > 0 && !sound.empty()) _container.Lock()->Resolve<QzAudioManager>()->PostEvent(sound);
    AnimateCamera(
        seconds, Ease::QuadraticInOut,
        [this, start = CurrentPose(), node](float t) { ApplyPose(InterpolatePoses(start, PoseAt(node, _zoom), t)); },
        seconds > 0 ? std::function<void()>(arrived) : nullptr);
    if (isIn)
        _actionRegistry->TriggerAction("drevask_strip_camera_zoom_in_initiated", move);
    else
        _actionRegistry->TriggerAction("drevask_strip_camera_zoom_out_initiated");
    if (seconds <= 0) arrived();
}

// Zooms in on the casino, unless the camera is already there or the casino isn't on the street. The action that lets
// the player enter is triggered in any case.
void StripCameraNavigation::ZoomIn(const CameraMoveParam& move, float seconds) {
    _actionRegistry->TryTriggerAction("enter_territory_state"); // the player may be on another page
    const int32_t node = FindNode(move.Casino);
    const bool isThere = seconds > 0 && node >= 0 && node == _atNode && move.CamZoomState == _zoom;
    if (isThere) QzLogger::LogNormal("StripCamera", "Ignored zoom in command, invalid state for zoom");
    if (isThere || node < 0) return _actionRegistry->TriggerAction("drevask_strip_camera_zoom_in_initiated", move);
    Zoom(node, move, seconds);
}

// Zooms out to the street, or only from a casino's cards to its rooms. The camera may already be on the street, because
// screens don't check its position.
void StripCameraNavigation::ZoomOut(const CameraMoveParam& move, float seconds) {
    if (_zoom == eCamZoomState::ZoomedOut || _pads.empty()) {
        QzLogger::LogNormal("StripCamera", "Ignored zoom out command, invalid state for zoom");
        return _actionRegistry->TriggerAction("drevask_strip_camera_zoom_out_initiated");
    }
    Zoom(_atNode, move.CamZoomState == eCamZoomState::ZoomedOut ? CameraMoveParam{} : move, seconds);
}

void StripCameraNavigation::MoveTo(const CameraMoveParam& move) {
    const int32_t node = FindNode(move.Casino);
    if (node < 0 || (_zoom != eCamZoomState::ZoomedOut && !move.ForceZoomOut)) return;
    MoveToNode(node, move.Time, Ease::QuadraticInOut);
}

void StripCameraNavigation::SetInputEnabled(const BoolParam& isEnabled) {
    if (_fingerInputPanel) _fingerInputPanel->SetInputEnabled(isEnabled.Value);
}

void StripCameraNavigation::OnControlTakenByOthers() {
    _isControlledByOthers = true;
    GetWorld().Animations.Stop(_moving);
}

// Moves the camera back to the casino where it was, or where it was going, when other code took control.
void StripCameraNavigation::OnControlReleased() {
    _isControlledByOthers = false;
    if (_pads.empty()) return;
    MoveToNode(_atNode >= 0 ? _atNode : static_cast<int32_t>(std::lround(_streetPosition)), 0, Ease::Linear);
}

// Clears the last casino and bets. The next session starts at the content's choice of casino, with the lowest bets.
void StripCameraNavigation::OnNewDay(const NewDayEvent&) {
    const auto preferences = _container.Lock()->Resolve<Preferences>();
    for (const char* key : {Keys::cHighlightedBuildingIndex, Keys::cLastPlayedBuildingIndex})
        preferences->SetInt(key, -1);
    for (const Handle<BuildingPad>& pad : _pads)
        if (pad && pad->AdventurePoint())
            preferences->SetInt(Keys::LastBetLevelIndexPlayerPref(pad->AdventurePoint()->Proto()->Name()), -1);
}

void StripCameraNavigation::PlayFlyover() {
    if (FlyoverDirector && FlyoverDirector->IsPlaying()) return;
    if (FlyoverDirector) FlyoverDirector->Play();
    // The tutorial waits for "flyover_finished", even if there is no flyover.
    if (!FlyoverDirector || !FlyoverDirector->IsPlaying())
        _actionRegistry->TryTriggerAction("flyover_finished");
    else
        FlyoverDirector->Stopped.Add(_onFlyoverStopped);
}

void StripCameraNavigation::OnFlyoverStopped(const Ref<TimelinePlayer>& player) {
    player->Stopped.Remove(_onFlyoverStopped);
    _actionRegistry->TryTriggerAction("flyover_finished");
}

} // namespace Brackwen::Client
