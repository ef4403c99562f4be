#pragma once
// Controls the camera on the street of casinos. Swipes and the mouse wheel move the camera from casino to casino.
// Actions zoom in on a casino, zoom out to the street, or move the camera along the street to another casino.
//
//     {"type": "Camera"}, {"type": "StripCameraNavigation", "CarSpawners": ["Street/Cars:CarSpawner"]}
//
//     navigation->Setup(pads, 0);
//     actions->TriggerAction("drevask_strip_camera_zoom_in",
//                            CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInPartial, .Casino = london});
//     actions->TriggerAction("drevask_strip_camera_move_to", CameraMoveParam{.Casino = paris, .Time = 0.5f});
//     actions->TriggerAction("external_control_take");             // other code moves the camera until "…_release"
//
// "drevask_strip_camera_zoom_in_initiated" and "…_zoom_out_initiated" are triggered for each request to zoom in or out,
// even if the camera doesn't move, because the next screens wait for them.
#include "core/events/Subscriber.h"
#include "engine/frame/Tweens.h"
#include "features/city/BuildingPad.h"
#include "features/city/CarSpawner.h"
#include "features/tutorial/TutorialEvents.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/input/FingerInputPanel.h"

namespace Brackwen::Sim {
struct NewDayEvent;
}

namespace Brackwen::Client {

class StripCameraNavigation final : public Component,
                                    public IFingersDragHandler,
                                    public IFingersDownHandler,
                                    public IFingersUpHandler,
                                    public IScrollHandler {
public:
    static constexpr float ZOOM_TIME = 0.6f, SPRING_TIME = 0.5f; // seconds

    static void Describe(DescriptionOf<StripCameraNavigation>& type);

    std::string ZoomInAudioEvent, ZoomOutAudioEvent; // empty: no sound
    std::vector<Handle<CarSpawner>> CarSpawners;     // active while the camera is on the street, not at a casino
    Handle<TimelinePlayer> FlyoverDirector;          // plays the tutorial's flight over the street
    EventList<> onDrag;

    using Pads = std::vector<Handle<BuildingPad>>;
    void Setup(Pads pads, int32_t atNode, float seconds = 0); // each pad must have a building
    void SetFingerInputPanel(FingerInputPanel* panel);
    BuildingPad* SelectedBuildingPad() const;           // the pad at which the camera is; null between two pads
    int32_t AtNode() const noexcept { return _atNode; } // -1: between two pads
    bool IsOnStreet() const noexcept { return _zoom == eCamZoomState::ZoomedOut; }

    bool OnFingersDrag(const FingerData& previousFingerData, const FingerData& newFingerData) override;
    bool OnFingersStartDrag(const Finger&) override { return true; }
    bool OnFingersEndDrag(const Finger&) override { return true; }
    bool OnFingersOffDrag(const Finger&) override { return true; }
    bool OnFingerDown(const Finger& finger, const FingerData& fingerData) override;
    bool OnFingerUp(const Finger& finger, const FingerData& fingerData) override;
    void OnScroll(PointerEvent& event) override;

    void Enabled() override;
    void Disabled() override;

private:
    struct Pose {
        Vec3 at, turn; // position and rotation
        float fieldOfView;
    };
    void SetInputEnabled(const BoolParam& isEnabled);
    void OnControlTakenByOthers();
    void OnControlReleased();
    void ZoomIn(const CameraMoveParam& move, float seconds);
    void ZoomOut(const CameraMoveParam& move, float seconds);
    void MoveTo(const CameraMoveParam& move);
    void OnNewDay(const NewDayEvent&);
    void PlayFlyover();
    void OnFlyoverStopped(const Ref<TimelinePlayer>&);
    const Core::WeakAction<Ref<TimelinePlayer>> _onFlyoverStopped{this, &StripCameraNavigation::OnFlyoverStopped};

    bool IsPlayerInControl() const {
        return !_isControlledByOthers && _zoom == eCamZoomState::ZoomedOut && !_pads.empty();
    }
    int32_t LastNode() const { return static_cast<int32_t>(_pads.size()) - 1; }
    int32_t FindNode(const Ref<Sim::Adventures::AdventurePoint>& casino) const; // -1: not found
    Pose PoseAt(int32_t node, eCamZoomState zoom) const;
    Pose PoseInStreet() const; // at `_streetPosition`
    Pose CurrentPose() const;
    void ApplyPose(const Pose& pose);
    void AnimateCamera(float seconds, Ease ease, const std::function<void(float)>& step,
                       std::function<void()> done = nullptr);
    void SetDestination(int32_t node, eCamZoomState zoom);
    void MoveToNode(int32_t node, float seconds, Ease ease);
    void Zoom(int32_t node, const CameraMoveParam& move, float seconds);
    std::optional<float> DistanceAlongStreet(Vec2 from, Vec2 to) const; // how far a finger has moved along the street
    void SlideAlongStreet(float distance);

    Pads _pads;
    float _streetPosition = 0; // the camera's position; 1.5 is halfway between the second and the third casino
    int32_t _atNode = 0;       // the camera's current or next pad; -1 while a finger holds the camera between two pads
    bool _slidForward = false; // whether the last movement went forward
    eCamZoomState _zoom = eCamZoomState::ZoomedOut;
    bool _isControlledByOthers = false;
    float _defaultFieldOfView = 0;
    TweenId _moving;
    Handle<FingerInputPanel> _fingerInputPanel;
    ActionSubscriber _actions;
    Subscriber _subscriber;
    WeakRef<Container> _container;
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
