#pragma once
// Events of fingers and the mouse, for components that implement these interfaces:
//
//     class Card : public Component, public IPointerClickHandler, public IDragHandler { … };
//
// An event goes to the object under the finger, or else to the nearest object above it in the tree that has a component
// for it. Disabled components get no events, but one that got a press also gets its release.
#include "engine/scene/SceneObject.h"
#include "runtime/time/DateTime.h"

namespace Qz::Engine {

// One finger, from its press to its release; the mouse also while no button is pressed.
struct PointerEvent {
    int32_t finger = 0;                  // touches from 0; the mouse is -1
    Vec2 position, delta, pressPosition; // pixels from the lower left
    Vec2 scroll;
    DateTime pressTime; // the time of the last press
    DateTime tapTime;   // when the last tap ended
    int32_t clicks = 0; // 2: a double click
    bool isDown = false, isDragging = false, canClick = false;
    bool usesDragThreshold = true; // a handler of the potential drag may switch it off
    Handle<SceneObject> over;      // the topmost object there that takes taps
    Handle<SceneObject> entered, pressed, pressedOver, dragged, lastPressed;
};

class IPointerEnterHandler {
public:
    virtual void OnPointerEnter(PointerEvent& event) = 0; // the finger came to the object, or to one below it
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
    virtual void OnPointerUp(PointerEvent& event) = 0; // after each OnPointerDown, wherever the finger is
};
class IPointerClickHandler {
public:
    virtual void OnPointerClick(PointerEvent& event) = 0; // pressed and released over it
};
class IPotentialDragHandler {
public:
    virtual void OnPotentialDrag(PointerEvent& event) = 0; // pressed where a drag may follow
};
class IBeginDragHandler {
public:
    virtual void OnBeginDrag(PointerEvent& event) = 0;
};
class IDragHandler { // needed to get any of a drag's events
public:
    virtual void OnDrag(PointerEvent& event) = 0;
};
class IEndDragHandler {
public:
    virtual void OnEndDrag(PointerEvent& event) = 0; // after each OnBeginDrag
};
class IDropHandler {
public:
    virtual void OnDrop(PointerEvent& event) = 0; // something else was dragged here: event.dragged
};
class IScrollHandler {
public:
    virtual void OnScroll(PointerEvent& event) = 0;
};

enum class Key : int32_t { Back, Enter, Backspace, Delete, Left, Right, Up, Down, Home, End, Tab };

// For components that are told when their object is selected or no longer is.
class ISelectHandler {
public:
    virtual void OnSelect() {}
    virtual void OnDeselect() {}
};
// Keys or a gamepad move from one object to the next. The selected object gets these calls, unless the player types
// there. Each returns whether it has done something.
class INavigationHandler {
public:
    virtual bool OnMove(Vec2 way) { return false; } // -1, 0 or 1 along each axis; y goes up
    virtual bool OnSubmit() { return false; }
    virtual bool OnCancel() { return false; }
};
class ITypingHandler {
public:
    virtual bool OnKey(Key key) = 0; // true: the key was handled
    virtual void OnText(const std::string& text) = 0;
};

// Calls `moment` on the components of `object` that implement I: the active ones, or all. Returns false if there are
// none.
template<class I>
bool Tell(SceneObject& object, void (I::*moment)(PointerEvent&), PointerEvent& event, bool evenInactive = false) {
    bool isTold = false;
    for (const auto& component : std::vector(object.Components())) { // a handler may change the list
        auto* handler = CastTo<I>(component.Get());
        if (!handler || component->IsDestroyed() || !(evenInactive || component->IsActive())) continue;
        (handler->*moment)(event);
        isTold = true;
    }
    return isTold;
}

// Returns the nearest object, from this one upwards, that has an active component that implements I.
template<class I> SceneObject* FindHandler(SceneObject* object) {
    for (; object; object = object->Parent())
        for (const auto& component : object->Components())
            if (CastTo<I>(component.Get()) && component->IsActive()) return object;
    return nullptr;
}

} // namespace Qz::Engine
