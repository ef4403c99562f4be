#include "engine/ui/DrawOrder.h"

#include "engine/ui/Mask.h"

namespace Qz::Engine {

void DrawOrder::List(const Canvas& canvas) {
    Entries.clear();
    Masks.clear();
    const SceneObject* parent = canvas.Owner().Parent();
    Add(canvas.Owner(), {.alpha = parent ? AlphaOf(*parent) : 1});
}

static bool LiesBelow(const DrawOrder::Entry& a, const DrawOrder::Entry& b) {
    return a.graphic->_order != b.graphic->_order ? a.graphic->_order < b.graphic->_order : a.depth > b.depth;
}

void DrawOrder::Add(const SceneObject& object, Inherited inherited) {
    const auto* canvas = object.Get<Canvas>();
    // If nested canvases order by depth, the outermost one orders all objects.
    const bool isOrderedHere = canvas && canvas->_ordersByDepth && !inherited.isOrdered;
    const size_t first = Entries.size();
    if (isOrderedHere) {
        inherited.isOrdered = true;
        inherited.depth = 0;
        inherited.depthScale = 1;
    } else {
        inherited.depth += inherited.depthScale * object.Place.depth;
        inherited.depthScale *= object.Place.depthScale;
    }
    if (const auto* group = object.Get<CanvasGroup>(); group && group->IsActive())
        inherited.alpha = (group->IgnoresParentGroups ? 1 : inherited.alpha) * group->Alpha;
    for (const auto& component : object.Components())
        if (auto* graphic = CastTo<Graphic>(component.Get()); graphic && graphic->IsActive())
            Entries.push_back({graphic, inherited.alpha, inherited.mask, inherited.depth});
    if (const auto* mask = object.Get<Engine::Mask>(); mask && mask->IsActive()) {
        Masks.push_back({&object, inherited.mask});
        inherited.mask = static_cast<int32_t>(Masks.size()) - 1;
    }
    for (const auto& child : object.Children()) {
        const Canvas* inner = child->IsActive() ? child->Get<Canvas>() : nullptr;
        if (child->IsActive() && !(inner && inner->IsSkippedByOuterCanvas())) Add(*child, inherited);
    }
    if (isOrderedHere) std::stable_sort(Entries.begin() + static_cast<ptrdiff_t>(first), Entries.end(), LiesBelow);
}

} // namespace Qz::Engine
