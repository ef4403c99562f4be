#pragma once
// Covers a view of the world and passes the player's gestures on to the objects in it. These objects implement the
// interfaces in Fingers.h.
//
//     {"name": "Touch", "components": [{"type": "Image", "_color": "#ffffff00"}, {"type": "FingerInputPanel"}]}
//
//     panel->Camera = mapCamera;
//     panel->SetDefaultInputReciever(&mapCamera->Owner());          // receives all gestures that no object handles
//
// Objects need a Collider to receive gestures. Each gesture is offered to the objects under the finger, nearest first,
// until one handles it. Taps are reported a quarter of a second late, because a second tap may follow. There is no
// delay if an object handles the tap and no object under the finger handles double taps.
#include "engine/render/Camera.h"
#include "engine/scene/MethodCall.h"
#include "engine/ui/PointerEvents.h"
#include "screens/ui/input/Fingers.h"

namespace Brackwen::Client {

class FingerInputPanel final : public Component,
                               public IPointerDownHandler,
                               public IBeginDragHandler,
                               public IDragHandler,
                               public IPointerUpHandler,
                               public IScrollHandler {
public:
    using Receivers = std::vector<Handle<SceneObject>>;

    static constexpr float PressAndHoldDelay = 0.5f; // seconds of real time
    static constexpr float cDoubleTapDelay = 0.25f;  // seconds of game time

    static void Describe(DescriptionOf<FingerInputPanel>& type);

    Handle<Engine::Camera> Camera;                         // null: no object receives gestures
    std::function<bool(const SceneObject&)> RaycastFilter; // optional; returns whether an object may receive gestures

    void SetDefaultInputReciever(SceneObject* object) { _defaultReceiver = object; }
    void SetInputEnabled(bool isEnabled); // while disabled, touches go to the objects below the panel

    bool ClickDisqualified() const noexcept { return _clickDisqualified; }
    void SetClickDisqualified(bool isDisqualified);
    void InvalidateFingers();                // forgets the fingers that are down
    void SetDragTarget(SceneObject& target); // passes the current drag to `target`

    bool DoTapAt(Vec2 pixel); // simulates a tap for tutorials; returns whether an object handled it
    Receivers OrderedInputRecievers(Vec2 pixel) const;

    void Update() override;
    void OnPointerDown(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnPointerUp(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

private:
    void ReportDrag(); // tells the dragged object how the fingers have moved since the last report
    void HoldFirstFinger();
    void EndDoubleTap(const Receivers& receivers, const Finger& finger);
    bool ReportTap(const Receivers& receivers, const Finger& finger);
    // Returns the receivers that were already under the first finger when it touched the screen.
    Receivers TouchedAtStart(const Receivers& receivers) const;
    // Whether the predicate is true for any receiver other than the default one.
    bool AnyObject(const Receivers& receivers, bool (*predicate)(const SceneObject&)) const;

    FingerData _currentFingers, _previousDragFingers; // current fingers; fingers last reported to the dragged object
    Receivers _downReceivers;
    Handle<SceneObject> _defaultReceiver, _dragReceiver;
    Vec2 _dragStart, _firstTap; // pixels
    bool _clickDisqualified = false, _dragDirty = false;
    float _untilHold = 0; // seconds of real time until the touch becomes a hold; 0 if it can't become one
    TweenId _singleTap;   // pending while a second tap may follow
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
