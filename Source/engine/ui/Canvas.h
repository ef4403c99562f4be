#pragma once
// Everything on the screen is below a canvas in the tree. On a canvas, later objects are over earlier ones. A canvas
// with a higher order is over those with lower ones, even if it is inside another.
//
//     {"name": "Lobby", "components": [{"type": "Canvas"}], "children": […]}
//
// A canvas on the screen fills all of it, whatever its object's own Placement says.
//
// On a canvas that orders by depth, as in the small slot machines, nearer objects are over deeper ones, whatever their
// parents are: a curtain with a depth of 45 falls between a won symbol at 43 and the others at 48. At the same depth
// later objects are over earlier ones.
#include "engine/render/Camera.h"
#include "engine/ui/Painter.h"

namespace Qz::Engine {

class Canvas : public Component {
public:
    static void Describe(DescriptionOf<Canvas>& type);

    Vec2 _size{720, 1280}; // always fits on the screen, and fills its width or its height
    int32_t _sortingOrder = 0;
    bool _overridesSorting = false; // true: drawn separately from a canvas around it, whose masks don't hide it

    bool _ordersByDepth = false; // for everything that it shows, even on canvases inside it

    // A canvas in the world is seen by a camera, and its units are those of the world.
    bool _isInWorld = false;
    Handle<Camera> _camera; // null: the nearest active one in the tree, such as its own scene's

    float Scale() const noexcept { return _scale; } // pixels a unit; 1 in the world
    // Whether the canvas around it leaves it out: it is drawn separately, or is inactive.
    bool IsApart() const { return _overridesSorting || !IsActive(); }
    Camera* SeenBy() const; // null if it isn't in the world, or if there is no camera

private:
    friend class Painter;
    float _scale = 1;
};

// Fades or disables everything below it, or lets taps through it.
class CanvasGroup : public Component {
public:
    static void Describe(DescriptionOf<CanvasGroup>& type);
    float Alpha = 1;
    bool Interactable = true; // whether buttons, sliders and so on can be used
    bool BlocksTaps = true;   // otherwise taps reach what is behind
    bool IgnoresParentGroups = false;
};

// Both look at the groups that the object is in, up to one that ignores its parents.
bool AllGroups(const SceneObject& object, bool CanvasGroup::*flag); // whether all of them have the flag
float AlphaOf(const SceneObject& object);                           // the product of their alphas

std::vector<Canvas*> CanvasesInOrder(SceneObject& root); // those that are drawn on their own, the lowest first

// The base of components that draw something in the rectangle of their object.
class Graphic : public Component {
public:
    static void Describe(DescriptionOf<Graphic>& type);
    virtual void Draw(Painter& painter) = 0;

    // The size that a layout gives it if there is room. Zero by default.
    virtual Vec2 PreferredSize() { return {}; }
    virtual float PreferredHeight(float width) { return PreferredSize().y; }

    Color _color;
    bool _takesTaps = true;
    int32_t _order = 0; // on a canvas that orders by depth: higher ones are over lower ones at any depth
    Color Tint;         // set by the button that it belongs to; multiplies its colour

protected:
    Color Shade(Color color) const { return {color.r * Tint.r, color.g * Tint.g, color.b * Tint.b, color.a * Tint.a}; }
};

// Convert a point on the screen to one in an object's own space, whose origin is its pivot, and back.
std::optional<Vec2> ScreenToLocal(const SceneObject& object, Vec2 pixel);
Vec2 LocalToScreen(const SceneObject& object, Vec2 point = {});

} // namespace Qz::Engine
