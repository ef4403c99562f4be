#pragma once
// Helpers for UI elements that may be null. They do nothing if the element is null.
//
//     ActivateIf(_badge.Get(), offer->IsNew());            // returns the flag, or false if there is no badge
//     SetLabelText(_title.Get(), "Two\\nlines");
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Slider.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client::UI::GuiHelper {

// Converts the two characters \n in `text` to a line break.
void SetText(Label* label, std::string_view text);
void SetLabelText(const SceneObject* object, std::string_view text); // the first label on the object or below it
Label* GetLabel(const Graphic* graphic);                             // the first label on its object or below it

inline void SetInteractable(Selectable* element, bool isInteractable) {
    if (element) element->Interactable = isInteractable;
}
inline void SetInteractable(CanvasGroup* group, bool isInteractable) {
    if (group) group->Interactable = isInteractable;
}
void SetFillEnabled(const Slider* slider, bool isEnabled);

// The functions below accept an object or a component. For a component, they use its object.
inline SceneObject* ObjectIn(SceneObject* object) { return object; }
inline SceneObject* ObjectIn(const Component* component) { return component ? &component->Owner() : nullptr; }

template<class T> void SetSceneObjectActive(T* element, bool isActive) {
    if (SceneObject* object = ObjectIn(element)) object->SetActive(isActive);
}
template<class T> bool ActivateIf(T* element, bool flag) {
    SetSceneObjectActive(element, flag);
    return element && flag;
}
template<class T> bool DeactivateIf(T* element, bool flag) {
    SetSceneObjectActive(element, !flag);
    return !element || flag;
}
void ActivateAllIf(std::span<const Handle<SceneObject>> objects, bool flag);

inline bool EnableIf(Component* component, bool flag) {
    if (component) component->SetEnabled(flag);
    return component && flag;
}
inline bool DisableIf(Component* component, bool flag) {
    if (component) component->SetEnabled(!flag);
    return !component || flag;
}

template<class T> bool IsNullOrDeactivated(T* element) {
    const SceneObject* object = ObjectIn(element);
    return !object || !object->IsActive();
}

// Converts a world position to a position on the canvas, relative to the canvas's centre.
Vec2 WorldToCanvas(const Canvas& canvas, Vec3 worldPosition, const Camera& camera);

} // namespace Brackwen::Client::UI::GuiHelper
