#pragma once
// Lets the player navigate a map seen from above: one finger drags the map, two fingers zoom and tilt, and a double tap
// zooms in or out.
//
//     {"type": "Camera"},
//     {"type": "WorldViewCameraNavigation", "SoftClampRect": {"Min": [-40, 0, -30], "Max": [40, 0, 30]},
//      "SpringClampRect": {"Min": [-45, 0, -35], "Max": [45, 0, 35]}, "SpringRate": 0.3,
//      "fingerInputPanel": "Touch:FingerInputPanel"}
//
//     actions->TriggerAction("spring_world_nav_to_pos", PanToPosParams{.position = {10, 0, 5}, .FOV = 35});
//     navigation->StartSoftFollow(&hero, 0.5f);         // until StopSoftFollow()
//
// The camera never shows anything beyond SoftClampRect. If SpringClampRect is larger, the player can pull the map
// slightly further, and it springs back.
#include "engine/math/Curve.h"
#include "screens/ui/actions/ActionParams.h"
#include "screens/ui/actions/ActionSubscriber.h"
#include "screens/ui/input/FingerInputPanel.h"

namespace Brackwen::Client {

struct CameraRegion {
    static void Describe(DescriptionOf<CameraRegion>& type);
    Vec3 Min, Max; // y is ignored
};

class WorldViewCameraNavigation final : public Component,
                                        public IFingersDragHandler,
                                        public IFingersDownHandler,
                                        public IFingersUpHandler,
                                        public IFingersDoubleTapHandler,
                                        public IScrollHandler {
public:
    static void Describe(DescriptionOf<WorldViewCameraNavigation>& type);

    CameraRegion SoftClampRect, SpringClampRect;
    float DragPlaneY = 0;           // the height of the ground
    float SpringRate = 0;           // seconds to spring back; 0: the map can't be pulled beyond SoftClampRect
    float MomentumFalloff = 0.2f;   // the fraction of the speed that is lost in each frame
    float FOVMin = 30, FOVMax = 60; // degrees, or the visible height for an orthographic camera
    float DoubleTapFOVMin = 35, DoubleTapFOVMax = 60;
    float MouseWheelZoomSpeed = 20, FOVZoomRate = 1;      // for the mouse wheel, and for two fingers
    bool PitchDrivenByZoom = false;                       // if true, two fingers move the map instead of tilting it
    Curve PitchAtZoom;                                    // degrees by zoom, from 0 (nearest) to 1 (farthest)
    float PitchMin = 45, PitchMax = 60, RotateSpeed = 45; // degrees; RotateSpeed: for a drag over the screen's height
    float SoftFollowPanSpeedMax = 0;                      // units per second
    Curve SoftFollowPanSpeedCurve;                        // share of the maximum by distance from the centre (edge: 1)
    EventList<> onDrag;

    void SetupForCamera(Engine::Camera* camera); // for a camera on another object
    void SetFingerInputPanel(FingerInputPanel* panel);

    Vec3 LookAtPos() const noexcept { return _lookAt; }
    float CameraSize() const { return const_cast<WorldViewCameraNavigation*>(this)->Size(); }
    void MoveCameraTo(Vec3 position, bool allowSpringBounds = false, bool ignoreBounds = false);
    void ZoomCameraTo(float size, bool ignoreBounds = false);
    void RotateCamera(float yaw, float pitch);
    void SpringToPosition(Vec3 position, float size, bool isInterruptible, float seconds,
                          std::function<void()> arrived = nullptr);
    // Both functions do nothing while the camera is already following a target, except that a new position replaces an
    // older one. The camera moves towards a position at a constant speed, and continues past it until StopSoftFollow().
    void StartSoftFollow(SceneObject* subject, float delay);
    void StartSoftFollowFromPosition(Vec3 position, float delay);
    void StopSoftFollow() { StopRoutine(std::exchange(_follow, {})); }

    bool OnFingersDrag(const FingerData& previousFingerData, const FingerData& newFingerData) override;
    bool OnFingersStartDrag(const Finger&) override { return true; }
    bool OnFingersEndDrag(const Finger&) override { return true; }
    bool OnFingersOffDrag(const Finger&) override { return true; }
    bool OnFingerDown(const Finger& finger, const FingerData& fingerData) override;
    bool OnFingerUp(const Finger& finger, const FingerData& fingerData) override;
    bool OnFingersDoubleTap(const Finger& finger) override;
    void OnScroll(PointerEvent& event) override;

    void Enabled() override;
    void Start() override;
    void Update() override;
    void Disabled() override;

private:
    struct Bounds2 {
        float minX, maxX, minZ, maxZ;
        bool Contains(Vec3 at) const { return at.x >= minX && at.x <= maxX && at.z >= minZ && at.z <= maxZ; }
    };
    float& Size();
    std::optional<Vec3> OnGround(Vec2 pixel) const;
    Bounds2 FindLookAtBounds(const CameraRegion& region) const;
    void PlaceCamera(Vec3 lookAt, float distance);
    float Distance() const;
    void UpdateView(); // must be called after the camera's size or rotation has changed
    void SpringBack(bool isInterruptible);
    void StartSpring(Vec3 position, float size, bool isInterruptible, float seconds, Ease ease,
                     std::function<void()> arrived);
    bool IsPlayerInControl() const;
    Vec3 FollowSpeedTo(Vec3 place) const;
    Routine Follow(float delay);
    void OnControlReleased();

    Handle<Engine::Camera> _camera;
    Handle<FingerInputPanel> _panel;
    Vec3 _lookAt;
    float _seenAbove = 0, _seenBeside = 0; // visible distance on the ground from `_lookAt` to the screen's edges
    bool _isControlledByOthers = false;
    Vec3 _momentum;           // units per second
    bool _isCoasting = false; // whether the map is still moving at `_momentum`
    TweenId _spring;
    bool _isSpringInterruptible = true;
    RoutineId _follow;
    Handle<SceneObject> _followed;       // null: the camera moves at _followSpeed
    Vec3 _followSpeed;                   // units per second
    std::optional<Vec2> _fingerPosition; // midpoint between the fingers when they last moved
    ActionSubscriber _actions;
    Ref<UIActionRegistry> _actionRegistry;
};

} // namespace Brackwen::Client
