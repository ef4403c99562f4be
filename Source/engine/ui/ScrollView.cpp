#include "engine/ui/ScrollView.h"

#include "engine/ui/Canvas.h"
#include "engine/ui/DescribeComponent.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Screen.h"

#include <cmath>

namespace Qz::Engine {

QZ_COMPONENT(ScrollView, Component, _content, _horizontal, _vertical, _inertia, _isElastic, _deceleration, _wheelStep,
             _horizontalBar, _verticalBar, _align, _snaps)

ScrollView::MoveLimits ScrollView::FindLimits() const {
    const Rect view = Owner().Area, content = AreaInParent(*_content);
    const Vec2 low = view.min - content.min, high = view.min + view.size - content.min - content.size;
    MoveLimits limits{high, low};
    const Vec2 aligned = low + (high - low) * _align;
    if (content.size.x <= view.size.x) limits.min.x = limits.max.x = aligned.x;
    if (content.size.y <= view.size.y) limits.min.y = limits.max.y = aligned.y;
    if (!_horizontal) limits.min.x = limits.max.x = 0;
    if (!_vertical) limits.min.y = limits.max.y = 0;
    return limits;
}

Vec2 ScrollView::MoveLimits::Clamp(Vec2 by) const {
    return {std::max(min.x, std::min(by.x, max.x)), std::max(min.y, std::min(by.y, max.y))};
}

void ScrollView::MoveBy(Vec2 by) { _content->Place.position = _content->Place.position + by; }

Vec2 ScrollView::Normalized() const {
    if (!_content) return {};
    const MoveLimits limits = FindLimits();
    const auto part = [](float min, float max) { return max > min ? max / (max - min) : 0; };
    return {part(limits.min.x, limits.max.x), part(limits.min.y, limits.max.y)};
}

void ScrollView::SetNormalized(Vec2 position) {
    if (!_content) return;
    LayOutNow(Owner()); // the content may have new children
    const MoveLimits limits = FindLimits();
    MoveBy(limits.max - position * (limits.max - limits.min));
    Velocity = {};
}

void ScrollView::Shift(Vec2 by) {
    if (_content) MoveBy(by);
    _start = _start + by;
    _last = _last + by;
}

std::vector<SceneObject*> ScrollView::Pages() const {
    std::vector<SceneObject*> pages;
    if (_content)
        for (const auto& child : _content->Children())
            if (child->IsActive()) pages.push_back(child.Get());
    return pages;
}

int32_t ScrollView::PageCount() const { return static_cast<int32_t>(Pages().size()); }

Vec2 ScrollView::OffsetTo(const SceneObject& page) const {
    const Rect content = AreaInParent(*_content);
    const Vec2 origin = content.min + _content->Place.pivot * content.size;
    return FindLimits().Clamp(Owner().Area.Center() - origin - AreaInParent(page).Center() * _content->Place.scale);
}

int32_t ScrollView::NearestPage(Vec2 offset) const {
    const std::vector<SceneObject*> pages = Pages();
    const auto distance = [&](const SceneObject* page) {
        const Vec2 off = OffsetTo(*page) - offset;
        return off.x * off.x + off.y * off.y;
    };
    return pages.empty() ? 0 : static_cast<int32_t>(std::ranges::min_element(pages, {}, distance) - pages.begin());
}

void ScrollView::SetPage(int32_t page) {
    if (page == std::exchange(_page, page)) return;
    PageChanged.Invoke(page);
}

void ScrollView::GoToPage(int32_t page, bool atOnce) {
    const int32_t count = PageCount();
    if (count == 0) return;
    page = std::clamp(page, 0, count - 1);
    if (atOnce) {
        LayOutNow(Owner());
        MoveBy(OffsetTo(*Pages()[page]));
        Velocity = {};
    }
    SetPage(page);
}

void ScrollView::OnPotentialDrag(PointerEvent&) { Velocity = {}; } // a touch stops the movement

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (!_content) return;
    _finger = event.finger;
    // The content mustn't jump by the distance that the finger has slid before the drag began.
    _grabbed = ScreenToLocal(Owner(), event.position - event.delta).value_or(Vec2{});
    _start = _last = _content->Place.position;
}

void ScrollView::OnDrag(PointerEvent& event) {
    // If the finger that moved the content was lifted, another finger that still drags takes over. It has to wait until
    // the content has stopped, because it may only be a resting thumb.
    if (!_finger && Velocity == Vec2{}) OnBeginDrag(event);
    const std::optional<Vec2> at = ScreenToLocal(Owner(), event.position);
    if (_finger != event.finger || !_content || !at) return;
    _content->Place.position = _start;
    const Vec2 wanted = (*at - _grabbed) * Vec2{_horizontal ? 1.0f : 0, _vertical ? 1.0f : 0};
    const Vec2 allowed = FindLimits().Clamp(wanted), beyond = wanted - allowed;
    // The further the content is dragged beyond its end, the less it follows the finger.
    const auto rubber = [&](float by, float view) {
        return _isElastic ? std::copysign((1 - 1 / (std::abs(by) * 0.55f / view + 1)) * view, by) : 0;
    };
    MoveBy(allowed + Vec2{rubber(beyond.x, Owner().Area.size.x), rubber(beyond.y, Owner().Area.size.y)});
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (_finger != event.finger) return;
    _finger.reset();
    if (!_content) return;
    // On a slow phone, most of a flick may happen in its last frame. Small movements in that frame don't count, because
    // fingers roll slightly when they are lifted.
    const Vec2 velocity = MeasureVelocity();
    if (std::hypot(event.delta.x, event.delta.y) > Screen::Of(*this).Input.DragThreshold &&
        std::hypot(velocity.x, velocity.y) > std::hypot(Velocity.x, Velocity.y))
        Velocity = velocity;
    _last = _content->Place.position; // otherwise, LateUpdate() would stop the movement
    if (!_snaps) return;
    // A swipe turns at most one page, regardless of its speed. `_page` may refer to a page that no longer exists.
    const int32_t page = std::min(_page, std::max(0, PageCount() - 1));
    SetPage(std::clamp(NearestPage(Velocity * 0.2f), page - 1, page + 1));
}

void ScrollView::OnScroll(PointerEvent& event) {
    if (!_content) return;
    // Turning the wheel down or to the right shows the content that is further down or to the right.
    const Vec2 offset = _vertical ? event.scroll * -1 : Vec2{event.scroll.y - event.scroll.x, 0};
    if (_snaps && PageCount() > 0) {
        const int32_t page = std::min(_page, PageCount() - 1);
        const Vec2 left = OffsetTo(*Pages()[page]);
        const float turned = offset.y - offset.x;
        // Events during the movement are ignored, because they belong to the same turn of the wheel.
        if (turned != 0 && std::hypot(left.x, left.y) < 1) GoToPage(page + (turned > 0 ? 1 : -1));
        return;
    }
    MoveBy(FindLimits().Clamp(offset * _wheelStep));
    Velocity = {};
}

void ScrollView::Disabled() {
    _finger.reset();
    Velocity = {};
}

Vec2 ScrollView::MeasureVelocity() const {
    const float seconds = std::max(Screen::Of(*this).FrameSeconds, 1e-3f);
    const Vec2 now = (_content->Place.position - _last) * (1 / seconds);
    return Velocity + (now - Velocity) * std::min(1.0f, 12 * seconds);
}

void ScrollView::LateUpdate() {
    const float seconds = Screen::Of(*this).FrameSeconds;
    if (!_content || seconds <= 0) return;
    if (_finger) {
        Velocity = MeasureVelocity();
    } else {
        if (_content->Place.position != _last) Velocity = {}; // moved by code, such as a binder
        Glide(seconds);
    }
    _last = _content->Place.position;
    ShowBars();
    const Vec2 position = Normalized();
    if (position != std::exchange(_reported, position)) Moved.Invoke(position);
}

void ScrollView::Glide(float seconds) {
    const std::vector<SceneObject*> pages = _snaps ? Pages() : std::vector<SceneObject*>();
    const Vec2 back = pages.empty() ? FindLimits().Clamp({})
                                    : OffsetTo(*pages[std::min(static_cast<size_t>(_page), pages.size() - 1)]);
    if (back != Vec2{}) { // moves to the nearest allowed position, and slows down on the way
        const bool isNear = std::abs(back.x) + std::abs(back.y) < 0.5f;
        MoveBy(isNear || !_isElastic ? back : back * (1 - std::exp(-12 * seconds)));
        Velocity = Velocity * std::exp(-12 * seconds);
        return;
    }
    if (!pages.empty() || !_inertia) Velocity = {};
    if (Velocity == Vec2{}) return;
    Velocity = Velocity * std::pow(_deceleration, seconds);
    if (std::abs(Velocity.x) + std::abs(Velocity.y) < 2) Velocity = {};
    const Vec2 offset = Velocity * seconds;
    MoveBy(_isElastic ? offset : FindLimits().Clamp(offset));
}

// A scroll bar covers the same fraction of its parent as the view shows of the content.
void ScrollView::ShowBars() const {
    const Vec2 position = Normalized(), view = Owner().Area.size, content = AreaInParent(*_content).size;
    const auto show = [](const Handle<SceneObject>& bar, float Vec2::*axis, float at, float part) {
        if (!bar) return;
        part = std::clamp(part, 0.05f, 1.0f);
        bar->Place.anchorMin.*axis = std::clamp(at, 0.0f, 1.0f) * (1 - part);
        bar->Place.anchorMax.*axis = bar->Place.anchorMin.*axis + part;
    };
    show(_horizontalBar, &Vec2::x, position.x, view.x / std::max(content.x, 1.0f));
    show(_verticalBar, &Vec2::y, position.y, view.y / std::max(content.y, 1.0f));
}

} // namespace Qz::Engine
