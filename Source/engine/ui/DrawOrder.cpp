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

void DrawOrder::Add(const SceneObject& object, Surroundings around) {
    const auto* canvas = object.Get<Canvas>();
    const bool isOrderedHere = canvas && canvas->_ordersByDepth && !around.isOrdered; // the outermost orders all
    const size_t first = Entries.size();
    if (isOrderedHere) {
        around.isOrdered = true;
        around.depth = 0;
        around.depthScale = 1;
    } else {
        around.depth += around.depthScale * object.Place.depth;
        around.depthScale *= object.Place.depthScale;
    }
    if (const auto* group = object.Get<CanvasGroup>(); group && group->IsActive())
        around.alpha = (group->IgnoresParentGroups ? 1 : around.alpha) * group->Alpha;
    for (const auto& component : object.Components())
        if (auto* graphic = CastTo<Graphic>(component.Get()); graphic && graphic->IsActive())
            Entries.push_back({graphic, around.alpha, around.mask, around.depth});
    if (const auto* mask = object.Get<Engine::Mask>(); mask && mask->IsActive()) {
        Masks.push_back({&object, around.mask});
        around.mask = static_cast<int32_t>(Masks.size()) - 1;
    }
    for (const auto& child : object.Children()) {
        const Canvas* inner = child->IsActive() ? child->Get<Canvas>() : nullptr;
        if (child->IsActive() && !(inner && inner->IsApart())) Add(*child, around);
    }
    if (isOrderedHere) std::stable_sort(Entries.begin() + static_cast<ptrdiff_t>(first), Entries.end(), LiesBelow);
}

} // namespace Qz::Engine
