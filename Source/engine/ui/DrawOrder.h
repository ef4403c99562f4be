#pragma once
// The list of everything that a canvas shows, the lowest first. It is drawn in this order, and taps are tried in the
// opposite one.
//
//     DrawOrder order;
//     order.List(canvas);
//     for (const DrawOrder::Entry& entry : order.Entries) …      // entry.graphic is over all before it
//
// The order is that of the tree, unless the canvas or one below it orders by depth (Canvas.h).
#include "engine/ui/Canvas.h"

namespace Qz::Engine {

class DrawOrder {
public:
    static constexpr int32_t cNoMask = -1;

    struct Entry {
        Graphic* graphic;
        float alpha;  // from the groups around it
        int32_t mask; // the innermost mask around it, as an index in Masks; or cNoMask
        float depth;  // from the canvas that orders by depth, if there is one
    };
    struct Mask {
        const SceneObject* object;
        int32_t around; // the index of the next mask outwards, which is lower than this one's; or cNoMask
    };

    void List(const Canvas& canvas);

    std::vector<Entry> Entries;
    std::vector<Mask> Masks;

private:
    struct Surroundings {
        float alpha = 1;
        int32_t mask = cNoMask;
        bool isOrdered = false;
        float depth = 0, depthScale = 1;
    };
    void Add(const SceneObject& object, Surroundings around);
};

} // namespace Qz::Engine
