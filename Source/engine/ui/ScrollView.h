#pragma once
// Shows a part of something larger, which is dragged, thrown or turned page by page. A Mask on the same object hides
// what is outside.
//
//     {"type": "ScrollView", "_content": "Items", "_horizontal": false}
//
//     view->SetNormalized({0, 1});        // to the top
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
    bool _isElastic = true;       // moves a little beyond its ends, and comes back
    float _deceleration = 0.135f; // what is left of the velocity after a second
    float _wheelStep = 60;
    Handle<SceneObject> _horizontalBar, _verticalBar; // their anchors show which part is seen
    Vec2 _align{0, 1};                                // where content that is smaller than the view is placed
    bool _snaps = false;                              // true: the content's children are pages; the view stops at one

    Vec2 Velocity; // units a second

    // From 0, 0 at the lower left end to 1, 1 at the upper right.
    Vec2 Normalized() const;
    void SetNormalized(Vec2 position);
    Core::WeakEvent<Vec2> Moved;
    // Moves the content as if it had always been there: a drag or a throw continues from there.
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
    // How far the content may move from where it is: `min` to the left and down, `max` to the right and up.
    struct Room {
        Vec2 min, max;
        Vec2 Bound(Vec2 by) const; // returns `by`, clamped to this room
    };
    Room FindRoom() const;
    std::vector<SceneObject*> Pages() const;
    Vec2 WayTo(const SceneObject& page) const;
    int32_t PageNear(Vec2 way) const; // the nearest page once the content has moved this way
    void SetPage(int32_t page);
    void MoveBy(Vec2 by);
    void Glide(float seconds);
    void ShowBars() const;

    std::optional<int32_t> _finger; // the finger that drags the content; others are ignored
    int32_t _page = 0;
    Vec2 _grabbed, _start; // the point of the view where the drag began, and where the content was then
    Vec2 _last;            // the content's position in the last frame
    Vec2 _told{-1, -1};
};

} // namespace Qz::Engine
