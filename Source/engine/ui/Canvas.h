#pragma once
// Only objects below a canvas in the tree are visible. On a canvas, later objects cover earlier ones. A canvas with a
// higher sorting order covers those with a lower one, even if it is below one of them in the tree.
//
//     {"name": "Lobby", "components": [{"type": "Canvas"}], "children": […]}
//
// A canvas that isn't in the world always fills the screen, regardless of its object's Placement.
//
// On a canvas that orders by depth, objects with a lower depth cover those with a higher one, regardless of their
// parents. For example, a slot machine's curtain at depth 45 falls between a won symbol at 43 and the others at 48. At
// the same depth, later objects cover earlier ones.
#include "engine/render/Camera.h"
#include "engine/ui/Painter.h"

namespace Qz::Engine {

class Canvas : public Component {
public:
    static void Describe(DescriptionOf<Canvas>& type);

    Vec2 _size{720, 1280}; // minimum visible area in units; it fills the screen's width or height
    int32_t _sortingOrder = 0;
    bool _overridesSorting = false; // sorts a nested canvas separately, and ignores the masks around it

    bool _ordersByDepth = false; // also applies to the objects on nested canvases

    // A canvas in the world is seen through a camera, and uses world units.
    bool _isInWorld = false;
    Handle<Camera> _camera; // null for the nearest active camera in the tree

    float Scale() const noexcept { return _scale; } // pixels per unit; 1 in the world
    // Returns whether an outer canvas skips this one, because this one is drawn separately or is inactive.
    bool IsSkippedByOuterCanvas() const { return _overridesSorting || !IsActive(); }
    Camera* GetCamera() const; // null if the canvas isn't in the world, or if there is no camera

private:
    friend class Painter;
    float _scale = 1;
};

// Controls the opacity of all objects below it, and whether they react to taps.
class CanvasGroup : public Component {
public:
    static void Describe(DescriptionOf<CanvasGroup>& type);
    void LateUpdate() override;
    float Alpha = 1;
    bool Interactable = true; // whether buttons, sliders and other controls can be used
    bool BlocksTaps = true;   // if false, taps reach the objects behind the group
    bool IgnoresParentGroups = false;

private:
    bool _wasInvisible = false; // in the previous frame
};

// These functions consider all groups around the object, up to the first one that ignores its parents.
bool AllGroupsHave(const SceneObject& object, bool CanvasGroup::*flag); // whether the flag is set in all groups
float AlphaOf(const SceneObject& object);                               // the product of the groups' alphas

std::vector<Canvas*> CanvasesInOrder(SceneObject& root); // canvases that are drawn separately, the lowest first

// The base class of components that draw something in their object's rectangle.
class Graphic : public Component {
public:
    static void Describe(DescriptionOf<Graphic>& type);
    virtual void Draw(Painter& painter) = 0;

    // The size that a layout assigns if there is enough space. Zero by default.
    virtual Vec2 PreferredSize() { return {}; }
    virtual float PreferredHeight(float width) { return PreferredSize().y; }

    Color _color;
    bool _takesTaps = true;
    int32_t _order = 0; // on a canvas that orders by depth, higher values cover lower ones at any depth
    Color Tint;         // multiplied with the colour; set by the button to which the graphic belongs

protected:
    Color Shade(Color color) const { return {color.r * Tint.r, color.g * Tint.g, color.b * Tint.b, color.a * Tint.a}; }
};

// Convert between pixels on the screen and an object's local space. The origin of that space is the pivot.
std::optional<Vec2> ScreenToLocal(const SceneObject& object, Vec2 pixel);
Vec2 LocalToScreen(const SceneObject& object, Vec2 point = {});

} // namespace Qz::Engine
