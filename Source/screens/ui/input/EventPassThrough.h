#pragma once
// Passes events from an overlay to the objects below it. Tutorials use this to let the player touch only certain
// objects.
//
//     void Overlay::OnPointerClick(PointerEvent& event) override {
//         ExecuteNextEventHandler(event, Owner(), _allowed, &IPointerClickHandler::OnPointerClick, _dragged);
//     }
#include "screens/ui/input/FingerInputPanel.h"

namespace Brackwen::Client {

// Passes the event to the topmost object below `current` that is in `allowed`, or simply to the topmost object if
// `allowed` is empty. `capture` stores the object that receives the start of a drag or press, so that it also receives
// the rest, wherever the finger is. It receives the end even if it is hidden by then. Returns false if there was no
// object to pass the event to.
template<class I>
bool ExecuteNextEventHandler(PointerEvent& event, const SceneObject& current, std::vector<Handle<SceneObject>>& allowed,
                             void (I::*method)(PointerEvent&), Handle<SceneObject>& capture);

// Passes the click to `candidate` if it is allowed. If `candidate` is a view of the world (FingerInputPanel), the
// allowed objects in that world are tried first. Returns false if `candidate` isn't allowed and no object in its world
// handled the click.
bool ClickThrough(SceneObject& candidate, PointerEvent& event, const std::vector<Handle<SceneObject>>& allowed);
std::vector<SceneObject*> FindCoveredObjects(const SceneObject& current, Vec2 pixel);

template<class I>
bool ExecuteNextEventHandler(PointerEvent& event, const SceneObject& current, std::vector<Handle<SceneObject>>& allowed,
                             void (I::*method)(PointerEvent&), Handle<SceneObject>& capture) {
    constexpr bool isEnd = std::same_as<I, IEndDragHandler> || std::same_as<I, IPointerUpHandler>;
    if constexpr (isEnd || std::same_as<I, IDragHandler>) {
        const Handle<SceneObject> receiver = isEnd ? std::exchange(capture, {}) : capture;
        if (!receiver) return false;
        NotifyHandlers(*receiver, method, event, isEnd);
        return true;
    }
    std::erase_if(allowed, [](const auto& object) { return !object; });
    for (SceneObject* candidate : FindCoveredObjects(current, event.position)) {
        if constexpr (std::same_as<I, IPointerClickHandler>) {
            if (ClickThrough(*candidate, event, allowed)) return true;
        } else if (allowed.empty() ||
                   std::ranges::find(allowed, candidate, &Handle<SceneObject>::Get) != allowed.end()) {
            constexpr bool isDrag = std::same_as<I, IBeginDragHandler>; // drags need an IDragHandler, as in Pointer
            SceneObject* const receiver = FindHandler<std::conditional_t<isDrag, IDragHandler, I>>(candidate);
            if (isDrag || std::same_as<I, IPointerDownHandler>) capture = receiver ? receiver : candidate;
            if (receiver) NotifyHandlers(*receiver, method, event);
            return true;
        }
    }
    return false;
}

} // namespace Brackwen::Client
