#pragma once
// Helpers for working with scene objects.
//
//     SceneObject* title = FindNamedDescendant(panel, "Title");              // at any depth
//     SetLayer(*model, 5, true);                                             // also for all of its descendants
//     SetupContainer<Label>(*rowTemplate, *list, names, [](Label& row, const std::string& name) { row._text = name; });
#include "core/numbers/FixedPointNumber.h"
#include "core/vectors/Vector2.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

inline SceneObject* FindDescendant(const SceneObject& object, const std::function<bool(const SceneObject&)>& matches) {
    for (const Ref<SceneObject>& child : object.Children()) {
        if (matches(*child)) return child.Get();
        if (SceneObject* found = FindDescendant(*child, matches)) return found;
    }
    return nullptr;
}
inline SceneObject* FindNamedDescendant(const SceneObject& object, std::string_view name) {
    return FindDescendant(object, [name](const SceneObject& each) { return each.Name == name; });
}

inline void SetLayer(SceneObject& object, int32_t layer, bool isRecursive = false) {
    if (layer < 0 || layer > 31) return;
    object.Layer = layer;
    if (isRecursive)
        for (const Ref<SceneObject>& child : object.Children()) SetLayer(*child, layer, true);
}

inline void DestroyAllChildren(const SceneObject& object) {
    for (const Ref<SceneObject>& child : object.Children()) object.GetWorld()->Destroy(*child);
}

// Shows one copy of `pattern` for each item. Creates missing copies, hides surplus ones, and returns the T component of
// each visible copy.
template<class T, class Data, class Setup>
std::vector<T*> SetupContainer(const SceneObject& pattern, SceneObject& container, const std::vector<Data>& items,
                               const Setup& setup) {
    while (container.Children().size() < items.size()) pattern.Instantiate(&container);
    std::vector<T*> components;
    for (size_t i = 0; i < container.Children().size(); ++i) {
        const Ref<SceneObject> child = container.Children()[i];
        if (i < items.size()) {
            child->Place.scale = {1, 1};
            components.push_back(child->template GetBelow<T>());
            if (components.back()) setup(*components.back(), items[i]);
        }
        child->SetActive(i < items.size());
    }
    return components;
}

// Conversions between the vectors of the simulation and those of the scene.
using SimVector2 = Core::Math::Vector2<FixedPointNumber>;
inline Vec2 ToVec2(const SimVector2& v) { return {v.x.ToFloat(), v.y.ToFloat()}; }
inline SimVector2 ToFVector2(Vec2 v) { return {FixedPointNumber(v.x), FixedPointNumber(v.y)}; }

} // namespace Brackwen::Client
