#pragma once
// Something that the player drags with a finger. Beyond its bounds it follows the finger less and less. When it is
// released, it glides on and springs back.
//
//     {"type": "DragSlider", "uiTransform": "anchor/ui", "horizontalEnabled": false}     // dragged by any of its pictures
//
//     slider.least = {0, -400}, slider.most = {0, 0};      // where the content's position may be
//     slider.endDragEvent.Add({this, &Panel::OnEndDrag});  // gets how far the finger has come since the press
//
// A DragSlider only moves its content. To show a part of larger content, use engine/ui/ScrollView.h.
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

    Handle<SceneObject> uiTransform; // the content; null: "anchor/ui" below it
    Vec2 least, most;                // bounds of its position
    bool horizontalEnabled = true, verticalEnabled = true;
    float maxStretchX = 200, maxStretchY = 200; // beyond the bounds
    float damping = 3, springK = 12;            // rates per second at which the speed and the stretch fade
    bool interactionEnabled = true;             // a finger may start to drag it

    Core::WeakEvent<> startDragEvent, notDraggingEvent; // the latter in each frame after a drag, until it rests
    Core::WeakEvent<Vec2> draggingEvent, endDragEvent;
    Core::WeakEvent<Vec2, Vec2> OnSliderMovingEvent; // to, from

    Vec2 GetUIPos() const;
    void SetUIPos(Vec2 position); // sends no event
    bool IsDragging() const noexcept { return _finger.has_value(); }
    void ForceEndDrag();
    bool IsSlideable() const noexcept { return _canSlide; }
    void SetSlideable(bool canSlide); // if false, it stays where it is, even under a finger

    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

protected:
    virtual Vec2 ConstrainDestination(Vec2 position) const;
    Vec2 Velocity; // units a second

private:
    void Follow(float seconds);
    void Glide(float seconds);
    void MoveTo(Vec2 position);
    std::optional<Vec2> PointUnder(Vec2 pixel) const; // in coordinates of the content's parent

    bool _canSlide = true;
    std::optional<int32_t> _finger; // the finger that drags it; other fingers are ignored
    Vec2 _pressed, _now, _last;     // where the finger pressed, is, and was in the last frame
    Vec2 _start;                    // the content's position at the press
    Vec2 _seen;                     // the content's position in the last frame without a drag
    int32_t _framesAtRest = 0;      // since the last drag
};

} // namespace ZodaDerira2
