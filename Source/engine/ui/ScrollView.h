#pragma once
// Shows a part of larger content. The player can scroll the content, or turn it page by page. A Mask on the same object
// hides the parts outside the view.
//
//     {"type": "ScrollView", "_content": "Items", "_horizontal": false}
//
//     view->SetNormalized({0, 1});        // scrolls to the top
//     view->GoToPage(2);
#include "core/weak/WeakEvent.h"
#include "engine/ui/PointerEvents.h"

namespace Qz::Engine {

class ScrollView : public Component,
                   public IPotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
public:
    static void Describe(DescriptionOf<ScrollView>& type);
    Handle<SceneObject> _content; // a child of this object
    bool _horizontal = true, _vertical = true;
    bool _inertia = true;
    bool _isElastic = true;       // the content can be dragged beyond its ends, and springs back
    float _deceleration = 0.135f; // fraction of the velocity that remains after a second
    float _wheelStep = 60;
    Handle<SceneObject> _horizontalBar, _verticalBar; // their anchors indicate the visible part
    Vec2 _align{0, 1};                                // position of content that is smaller than the view
    bool _snaps = false;                              // treats the content's children as pages, and stops at one

    Vec2 Velocity; // units per second

    // The scroll position, from 0, 0 at the lower left end to 1, 1 at the upper right.
    Vec2 Normalized() const;
    void SetNormalized(Vec2 position);
    Core::WeakEvent<Vec2> Moved;
    // Moves the content without interrupting a drag or the movement after it.
    void Shift(Vec2 by);

    int32_t PageCount() const;
    int32_t Page() const noexcept { return _page; }
    void GoToPage(int32_t page, bool atOnce = false);
    Core::WeakEvent<int32_t> PageChanged;

    bool IsDragged() const noexcept { return _finger.has_value(); }

    void LateUpdate() override;
    void Disabled() override;
    void OnPotentialDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

private:
    // How far the content may move from its current position: `min` to the left and down, `max` to the right and up.
    struct MoveLimits {
        Vec2 min, max;
        Vec2 Clamp(Vec2 by) const;
    };
    MoveLimits FindLimits() const;
    std::vector<SceneObject*> Pages() const;
    Vec2 OffsetTo(const SceneObject& page) const;
    int32_t NearestPage(Vec2 offset) const; // returns the page that is nearest after the content has moved by `offset`
    void SetPage(int32_t page);
    void MoveBy(Vec2 by);
    Vec2 MeasureVelocity() const; // returns the velocity of the drag, smoothed over about 0.1 seconds
    void Glide(float seconds);
    void ShowBars() const;

    std::optional<int32_t> _finger; // the last finger that began to drag the content; others are ignored
    int32_t _page = 0;
    Vec2 _grabbed, _start; // positions of the finger and the content when the drag began
    Vec2 _last;            // the content's position in the last frame
    Vec2 _reported{-1, -1};
};

} // namespace Qz::Engine
