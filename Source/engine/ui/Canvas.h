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
    bool _overridesSorting = false; // one inside another is drawn apart, and masks around it don't hide it

    bool _ordersByDepth = false; // for everything that it shows, even on canvases inside it

    // In the world, a camera sees it, and its units are those of the world.
    bool _isInWorld = false;
    Handle<Camera> _camera; // null: the nearest that is active, which is that of its own scene

    float Scale() const noexcept { return _scale; } // pixels a unit; 1 in the world
    // Whether it isn't drawn together with the canvas around it, but on its own, or not at all because it is inactive.
    bool IsApart() const { return _overridesSorting || !IsActive(); }
    Camera* SeenBy() const; // null on the screen itself

private:
    friend class Painter;
    float _scale = 1;
};

// Fades or disables everything below it, or lets taps through it.
class CanvasGroup : public Component {
public:
    static void Describe(DescriptionOf<CanvasGroup>& type);
    float Alpha = 1;
    bool Interactable = true; // buttons, sliders and so on answer
    bool BlocksTaps = true;   // otherwise taps reach what is behind
    bool IgnoresParentGroups = false;
};

// Both look at the groups that the object is in, up to one that ignores its parents.
bool AllGroups(const SceneObject& object, bool CanvasGroup::*flag); // whether all of them have the flag
float AlphaOf(const SceneObject& object);                           // the product of their alphas

std::vector<Canvas*> CanvasesInOrder(SceneObject& root); // all that are drawn apart, the lowest first

// Something that is seen in the rectangle of its object.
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

// Between a point on the screen and one in an object's own space, whose origin is its pivot.
std::optional<Vec2> ScreenToLocal(const SceneObject& object, Vec2 pixel);
Vec2 LocalToScreen(const SceneObject& object, Vec2 point = {});

} // namespace Qz::Engine
