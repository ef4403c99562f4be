#pragma once
// Passes what happened on an overlay to what lies below it, for tutorials that let the player do just one thing.
//
//     void Overlay::OnPointerClick(PointerEvent& event) override {
//         ExecuteNextEventHandler(event, Owner(), _allowed, &IPointerClickHandler::OnPointerClick, _dragged);
//     }
#include "client/ui/input/FingerInputPanel.h"

namespace Brackwen::Client {

// The objects that may get it, below the present one and from the top; none named: all. Who got the beginning of a drag
// is remembered in `dragCapture`, and gets the rest of it. Gives false if nobody was there.
template<class I>
bool ExecuteNextEventHandler(PointerEvent& event, const SceneObject& current, std::vector<Handle<SceneObject>>& allowed,
                             void (I::*moment)(PointerEvent&), Handle<SceneObject>& dragCapture);

// Whether a click there was taken: a view of the world gives it to the allowed objects in it.
bool ClickThrough(SceneObject& candidate, PointerEvent& event, const std::vector<Handle<SceneObject>>& allowed);
std::vector<SceneObject*> FindBelow(const SceneObject& current, Vec2 pixel);

template<class I>
bool ExecuteNextEventHandler(PointerEvent& event, const SceneObject& current, std::vector<Handle<SceneObject>>& allowed,
                             void (I::*moment)(PointerEvent&), Handle<SceneObject>& dragCapture) {
    constexpr bool isDrag = std::same_as<I, IDragHandler>, isEnd = std::same_as<I, IEndDragHandler>;
    std::erase_if(allowed, [](const auto& object) { return !object; });
    std::vector<SceneObject*> candidates;
    if constexpr (isDrag || isEnd) {
        if (dragCapture) candidates = {dragCapture.Get()};
        if (isEnd) dragCapture = {};
    } else {
        candidates = FindBelow(current, event.position);
    }
    for (SceneObject* candidate : candidates) {
        if constexpr (std::same_as<I, IPointerClickHandler>) {
            if (ClickThrough(*candidate, event, allowed)) return true;
        } else if (allowed.empty() ||
                   std::ranges::find(allowed, candidate, &Handle<SceneObject>::Get) != allowed.end()) {
            if (std::same_as<I, IBeginDragHandler>) dragCapture = candidate;
            if (SceneObject* taker = FindHandler<I>(candidate)) Tell(*taker, moment, event);
            return true;
        }
    }
    return false;
}

} // namespace Brackwen::Client
