#pragma once
// Lists all graphics on a canvas, from back to front. They are drawn in this order, and checked for taps in reverse
// order.
//
//     DrawOrder order;
//     order.List(canvas);
//     for (const DrawOrder::Entry& entry : order.Entries) …      // entry.graphic covers those before it
//
// Graphics are in the order of the tree, unless the canvas or one below it orders by depth (see Canvas.h).
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

class DrawOrder {
public:
    static constexpr int32_t cNoMask = -1;

    struct Entry {
        Graphic* graphic;
        float alpha;  // combined alpha of the groups around the graphic
        int32_t mask; // index of the innermost mask in Masks, or cNoMask
        float depth;  // relative to the canvas that orders by depth, if there is one
    };
    struct Mask {
        const SceneObject* object;
        int32_t around; // index of the next outer mask, or cNoMask; always lower than this mask's index
    };

    void List(const Canvas& canvas);

    std::vector<Entry> Entries;
    std::vector<Mask> Masks;

private:
    struct Inherited {
        float alpha = 1;
        int32_t mask = cNoMask;
        bool isOrdered = false;
        float depth = 0, depthScale = 1;
    };
    void Add(const SceneObject& object, Inherited inherited);
};

} // namespace Qz::Engine
