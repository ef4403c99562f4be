#pragma once
// Covers a view of the world and tells the objects in it what fingers do there. Fingers.h has the interfaces for these
// objects.
//
//     {"name": "Touch", "components": [{"type": "Image", "_color": "#ffffff00"}, {"type": "FingerInputPanel"}]}
//
//     panel->Camera = mapCamera;
//     panel->SetDefaultInputReciever(&mapCamera->Owner());          // gets what no object wants
//
// Objects need a Collider. Each gesture is offered to those under the finger, the nearest first, until one takes it.
// Taps are reported a quarter of a second late, because a second tap may follow. There is no delay if an object takes
// the tap and no object there handles double taps.
#include "engine/render/Camera.h"
#include "engine/scene/MethodCall.h"
#include "engine/ui/PointerEvents.h"
#include "screens/ui/input/Fingers.h"

namespace Brackwen::Client {

class FingerInputPanel final : public Component,
                               public IPointerDownHandler,
                               public IDragHandler,
                               public IPointerUpHandler,
                               public IScrollHandler {
public:
    using Receivers = std::vector<Handle<SceneObject>>;

    static constexpr float PressAndHoldDelay = 0.5f; // seconds of real time
    static constexpr float cDoubleTapDelay = 0.25f;  // seconds of the game's time

    static void Describe(DescriptionOf<FingerInputPanel>& type);

    Handle<Engine::Camera> Camera;                         // null: no object is told of any gesture
    std::function<bool(const SceneObject&)> RaycastFilter; // if set: which objects may be told

    void SetDefaultInputReciever(SceneObject* object) { _defaultReceiver = object; }
    void SetInputEnabled(bool isEnabled); // while disabled, touches go to what is below the panel

    bool ClickDisqualified() const noexcept { return _clickDisqualified; }
    void SetClickDisqualified(bool isDisqualified);
    void InvalidateFingers();                // forgets those that are down
    void SetDragTarget(SceneObject& target); // it gets the drag that is under way

    bool DoTapAt(Vec2 pixel); // for tutorials; returns whether an object took it
    Receivers OrderedInputRecievers(Vec2 pixel) const;

    void Update() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

private:
    void HoldFirstFinger();
    void EndDoubleTap(const Receivers& receivers, const Finger& finger);
    bool Tap(const Receivers& receivers, const Finger& finger);
    // Returns only the receivers that were already under the first finger when it came down.
    Receivers TouchedAtStart(const Receivers& receivers) const;
    bool AnyObject(const Receivers& receivers, bool (*isMeant)(const SceneObject&)) const; // skips the default receiver

    FingerData _currentFingers, _previousDragFingers; // as they are, and as last reported to the dragged object
    Receivers _downReceivers;
    Handle<SceneObject> _defaultReceiver, _dragReceiver;
    Vec2 _dragStart, _firstTap; // pixels
    bool _clickDisqualified = false, _dragDirty = false;
    float _untilHold = 0; // seconds of real time until the touch is a hold; 0 if it can't be one
    TweenId _singleTap;   // waits for a second tap
};

// Calls the methods in `Action` when its object is tapped.
class FingerInputTapAction final : public Component, public IFingersTapHandler {
public:
    static void Describe(DescriptionOf<FingerInputTapAction>& type);
    std::vector<MethodCall> Action;
    bool OnFingersTap(const Finger*) override {
        Invoke(Action);
        return true;
    }
};

} // namespace Brackwen::Client
