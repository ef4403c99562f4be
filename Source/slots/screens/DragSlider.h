#pragma once
// Content that the player can drag with a finger. Outside its bounds, the content moves only a third as far as the
// finger. When released, it keeps gliding and springs back into its bounds.
//
//     {"type": "DragSlider", "uiTransform": "anchor/ui", "horizontalEnabled": false}     // drag any of its pictures
//
//     slider.least = {0, -400}, slider.most = {0, 0};      // bounds of the content's position
//     slider.endDragEvent.Add({this, &Panel::OnEndDrag});  // receives the finger's offset since the press
//
// A DragSlider only moves its content. To show only a part of larger content, use engine/ui/ScrollView.h.
#include "core/weak/WeakEvent.h"
#include "engine/ui/PointerEvents.h"
#include "slots/Names.h"

namespace ZodaDerira2 {

class DragSlider : public Component,
                   public IPotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler {
public:
    static void Describe(DescriptionOf<DragSlider>& type);
    void Start() override;
    void Update() override;
    void Disabled() override { ForceEndDrag(); }

    Handle<SceneObject> uiTransform; // the content; null: the descendant "anchor/ui"
    Vec2 least, most;                // bounds of the content's position
    bool horizontalEnabled = true, verticalEnabled = true;
    float maxStretchX = 200, maxStretchY = 200; // maximum distance outside the bounds
    float damping = 3, springK = 12;            // rates per second at which the speed and the stretch decay
    bool interactionEnabled = true;             // whether a finger can start a drag

    // notDraggingEvent is sent in each frame after a drag, until the content rests.
    Core::WeakEvent<> startDragEvent, notDraggingEvent;
    Core::WeakEvent<Vec2> draggingEvent, endDragEvent;
    Core::WeakEvent<Vec2, Vec2> OnSliderMovingEvent; // new position, old position

    Vec2 GetUIPos() const;
    void SetUIPos(Vec2 position); // sends no event
    bool IsDragging() const noexcept { return _finger.has_value(); }
    void ForceEndDrag();
    bool IsSlideable() const noexcept { return _canSlide; }
    void SetSlideable(bool canSlide); // if false, the content doesn't move, even during a drag

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

protected:
    virtual Vec2 ConstrainDestination(Vec2 position) const;
    Vec2 Velocity; // units per second

private:
    void FollowFinger(float seconds);
    void Glide(float seconds);
    void MoveTo(Vec2 position);
    std::optional<Vec2> PointUnder(Vec2 pixel) const; // in coordinates of the content's parent

    bool _canSlide = true;
    std::optional<int32_t> _finger;                            // the dragging finger; other fingers are ignored
    Vec2 _pressPosition, _fingerPosition, _lastFingerPosition; // in coordinates of the content's parent
    Vec2 _startPosition;                                       // the content's position at the press
    Vec2 _lastPosition;        // the content's position in the last frame without a drag
    int32_t _framesAtRest = 0; // since the last drag
};

} // namespace ZodaDerira2
