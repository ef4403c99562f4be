#pragma once
// Moves the camera along the street of casinos: fingers and the mouse wheel move it from one to the next, and actions
// move it up to a casino, back, or to another one.
//
//     {"type": "Camera"}, {"type": "StripCameraNavigation", "CarSpawners": ["Street/Cars:CarSpawner"]}
//
//     navigation->Setup(pads, 0);
//     actions->TriggerAction("drevask_strip_camera_zoom_in",
//                            CameraMoveParam{.CamZoomState = eCamZoomState::ZoomedInPartial, .Casino = london});
//     actions->TriggerAction("drevask_strip_camera_move_to", CameraMoveParam{.Casino = paris, .Time = 0.5f});
//     actions->TriggerAction("external_control_take");                       // others control it until "…_release"
//
// "drevask_strip_camera_zoom_in_initiated" and "…_zoom_out_initiated" are triggered for each request to zoom in or out,
// even if the camera doesn't move: the next screens wait for them.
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

    std::string ZoomInAudioEvent, ZoomOutAudioEvent; // empty: none
    std::vector<Handle<CarSpawner>> CarSpawners;     // active while the camera is on the street, not at a casino
    Handle<TimelinePlayer> FlyoverDirector;          // for the tutorial
    EventList<> onDrag;

    using Pads = std::vector<Handle<BuildingPad>>;
    void Setup(Pads pads, int32_t atNode, float seconds = 0); // each pad has a building
    void SetFingerInputPanel(FingerInputPanel* panel);
    BuildingPad* SelectedBuildingPad() const;           // where the camera is; null between two pads
    int32_t AtNode() const noexcept { return _atNode; } // -1: between two pads
    bool SeesStreet() const noexcept { return _zoom == eCamZoomState::ZoomedOut; }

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
    struct Pose { // the camera's position and rotation
        Vec3 at, turn;
        float fieldOfView;
    };
    void SetInputEnabled(const BoolParam& isEnabled);
    void TakeControl();
    void ReleaseControl();
    void ZoomIn(const CameraMoveParam& move, float seconds);
    void ZoomOut(const CameraMoveParam& move, float seconds);
    void MoveTo(const CameraMoveParam& move);
    void OnNewDay(const NewDayEvent&);
    void PlayFlyover();
    void OnFlyoverStopped(const Ref<TimelinePlayer>&);
    const Core::WeakAction<Ref<TimelinePlayer>> _onFlyoverStopped{this, &StripCameraNavigation::OnFlyoverStopped};

    bool IsFree() const { return !_isControlledByOthers && _zoom == eCamZoomState::ZoomedOut && !_pads.empty(); }
    int32_t LastNode() const { return static_cast<int32_t>(_pads.size()) - 1; }
    int32_t FindNode(const Ref<Sim::Adventures::AdventurePoint>& casino) const; // -1: none
    Pose PoseAt(int32_t node, eCamZoomState zoom) const;
    Pose PoseInStreet() const; // at `_place`
    Pose Now() const;
    void Show(const Pose& pose);
    void Glide(float seconds, Ease ease, const std::function<void(float)>& step, std::function<void()> done = nullptr);
    void Head(int32_t node, eCamZoomState zoom);
    void MoveToNode(int32_t node, float seconds, Ease ease);
    void Zoom(int32_t node, const CameraMoveParam& move, float seconds);
    std::optional<float> AlongStreet(Vec2 from, Vec2 to) const; // how far a finger has moved along the street
    void Slide(float distance);

    Pads _pads;
    float _place = 0;          // the camera's place in the street: 1.5 is half way from the second casino to the third
    int32_t _atNode = 0;       // where the camera is, or is going; -1: a finger holds it between two pads
    bool _slidForward = false; // whether the finger's last move led forward
    eCamZoomState _zoom = eCamZoomState::ZoomedOut;
    bool _isControlledByOthers = false;
    std::optional<Vec2> _fingers; // the middle between the fingers when they last moved
    float _defaultFieldOfView = 0;
    TweenId _moving;
    Handle<FingerInputPanel> _fingerInputPanel;
    ActionSubscriber _actions;
    Subscriber _subscriber;
    WeakRef<Container> _container;
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
