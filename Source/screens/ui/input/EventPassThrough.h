#pragma once
// Passes events from an overlay to the objects below it, for tutorials that let the player do just one thing.
//
//     void Overlay::OnPointerClick(PointerEvent& event) override {
//         ExecuteNextEventHandler(event, Owner(), _allowed, &IPointerClickHandler::OnPointerClick, _dragged);
//     }
#include "screens/ui/input/FingerInputPanel.h"

namespace Brackwen::Client {

// Offers the event to the objects below `current`, from the top: to those in `allowed`, or to all if that is empty. The
// object that gets the beginning of a drag or press is kept in `capture`, and gets the rest of it, wherever the finger
// is. Returns false if there was no such object.
template<class I>
bool ExecuteNextEventHandler(PointerEvent& event, const SceneObject& current, std::vector<Handle<SceneObject>>& allowed,
                             void (I::*moment)(PointerEvent&), Handle<SceneObject>& capture);

// Whether the click was taken. A view of the world passes it on to the allowed objects in that world.
bool ClickThrough(SceneObject& candidate, PointerEvent& event, const std::vector<Handle<SceneObject>>& allowed);
std::vector<SceneObject*> FindBelow(const SceneObject& current, Vec2 pixel);

template<class I>
bool ExecuteNextEventHandler(PointerEvent& event, const SceneObject& current, std::vector<Handle<SceneObject>>& allowed,
                             void (I::*moment)(PointerEvent&), Handle<SceneObject>& capture) {
    constexpr bool isBeginning = std::same_as<I, IBeginDragHandler> || std::same_as<I, IPointerDownHandler>;
    constexpr bool isEnd = std::same_as<I, IEndDragHandler> || std::same_as<I, IPointerUpHandler>;
    std::erase_if(allowed, [](const auto& object) { return !object; });
    std::vector<SceneObject*> candidates;
    if constexpr (isEnd || std::same_as<I, IDragHandler>) {
        if (capture) candidates = {capture.Get()};
        if (isEnd) capture = {};
    } else {
        candidates = FindBelow(current, event.position);
    }
    for (SceneObject* candidate : candidates) {
        if constexpr (std::same_as<I, IPointerClickHandler>) {
            if (ClickThrough(*candidate, event, allowed)) return true;
        } else if (allowed.empty() ||
                   std::ranges::find(allowed, candidate, &Handle<SceneObject>::Get) != allowed.end()) {
            if (isBeginning) capture = candidate;
            if (SceneObject* taker = FindHandler<I>(candidate)) Tell(*taker, moment, event);
            return true;
        }
    }
    return false;
}

} // namespace Brackwen::Client
