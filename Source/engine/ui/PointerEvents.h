#pragma once
// Components receive the events of fingers and the mouse if they implement these interfaces:
//
//     class Card : public Component, public IPointerClickHandler, public IDragHandler { … };
//
// An event is sent to the object under the finger, or else to its nearest ancestor with a matching component. Inactive
// components don't receive events, but a component that received a press also receives the release.
#include "engine/scene/SceneObject.h"
#include "runtime/time/DateTime.h"

namespace Qz::Engine {

// The state of the mouse, or of a finger from its press to its release.
struct PointerEvent {
    int32_t finger = 0;                  // fingers are numbered from 0; the mouse is -1
    Vec2 position, delta, pressPosition; // in pixels from the lower left corner
    Vec2 pressPoint;                     // the press position in coordinates of `pressedOver`
    Vec2 scroll;
    DateTime pressTime; // the time of the last press
    DateTime tapTime;   // when the last tap ended
    int32_t clicks = 0; // 2 for a double click
    bool isDown = false, isDragging = false, canClick = false;
    bool usesDragThreshold = true; // OnPotentialDrag can turn this off
    Handle<SceneObject> over;      // the topmost object at this position that accepts taps
    Handle<SceneObject> entered, pressed, pressedOver, dragged, lastPressed;
};

class IPointerEnterHandler {
public:
    virtual void OnPointerEnter(PointerEvent& event) = 0; // the finger has entered the object, or an object below it
};
class IPointerExitHandler {
public:
    virtual void OnPointerExit(PointerEvent& event) = 0;
};
class IPointerDownHandler {
public:
    virtual void OnPointerDown(PointerEvent& event) = 0;
};
class IPointerUpHandler {
public:
    virtual void OnPointerUp(PointerEvent& event) = 0; // called after each OnPointerDown, wherever the finger is
};
class IPointerClickHandler {
public:
    virtual void OnPointerClick(PointerEvent& event) = 0; // the finger was pressed and released over the object
};
class IPotentialDragHandler {
public:
    virtual void OnPotentialDrag(PointerEvent& event) = 0; // the finger was pressed, and a drag may follow
};
class IBeginDragHandler {
public:
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
class IDragHandler { // required for receiving any events of a drag
public:
    virtual void OnDrag(PointerEvent& event) = 0;
};
class IEndDragHandler {
public:
    virtual void OnEndDrag(PointerEvent& event) = 0; // called after each OnBeginDrag
};
class IDropHandler {
public:
    virtual void OnDrop(PointerEvent& event) = 0; // `event.dragged` was dropped on this object
};
class IScrollHandler {
public:
    virtual void OnScroll(PointerEvent& event) = 0;
};

enum class Key : int32_t { Back, Enter, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab };

// For components that need to know when their object is selected or deselected.
class ISelectHandler {
public:
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
};
// For navigation with keys or a gamepad. The functions are called on the selected object, unless the player is typing
// there. Each returns whether it handled the input.
class INavigationHandler {
public:
    virtual bool OnMove(Vec2 direction) { return false; } // -1, 0 or 1 along each axis; y points up
    virtual bool OnSubmit() { return false; }
    virtual bool OnCancel() { return false; }
};
class ITypingHandler {
public:
    virtual bool OnKey(Key key) = 0; // returns whether the key was handled
    virtual void OnText(const std::string& text) = 0;
};

// Calls `method` on the active components of `object` that implement I, or on all of them with `evenInactive`. Returns
// false if there are none.
template<class I>
bool NotifyHandlers(SceneObject& object, void (I::*method)(PointerEvent&), PointerEvent& event,
                    bool evenInactive = false) {
    bool wasCalled = false;
    for (const auto& component : std::vector(object.Components())) { // a copy, because a handler may change the list
        auto* handler = CastTo<I>(component.Get());
        if (!handler || component->IsDestroyed() || !(evenInactive || component->IsActive())) continue;
        (handler->*method)(event);
        wasCalled = true;
    }
    return wasCalled;
}

// Returns the nearest object, from this one upwards, with an active component that implements I. Returns null if there
// is none.
template<class I> SceneObject* FindHandler(SceneObject* object) {
    for (; object; object = object->Parent())
        for (const auto& component : object->Components())
            if (CastTo<I>(component.Get()) && component->IsActive()) return object;
    return nullptr;
}

} // namespace Qz::Engine
