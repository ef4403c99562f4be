#pragma once
// These functions work on the tree that simulation objects form.
//
//     Ref<Adventure> adventure = GetAncestorOfType<Adventure>(point);       // or the point itself
//     for (const Ref<ISimHierarchicalNode>& node : GetDescendents(adventure)) …
//     RemoveFromSimAndHierarchy(quest);                                      // it leaves the game
//
// All of them accept null: nothing happens then, and the result is null or empty. Lists have each node before its
// descendants, and stay the same when the tree changes.
#include "simulation/ISimInstance.h"

namespace Qz::DeferredSim {

using NodeList = std::vector<Ref<ISimHierarchicalNode>>;

Ref<ISimHierarchicalNode> Orphan(const Ref<ISimHierarchicalNode>& node); // returns the former parent
void SetParent(const Ref<ISimHierarchicalNode>& node, const Ref<ISimHierarchicalNode>& newParent);

Ref<ISimHierarchicalNode> GetRoot(Ref<ISimHierarchicalNode> node);
template<class T> Ref<T> GetAncestorOfType(Ref<ISimHierarchicalNode> node) {
    for (; node; node = node->Parent())
        if (const Ref<T> found = node.template As<T>()) return found;
    return {};
}
NodeList GetSelfAndDescendents(const Ref<ISimHierarchicalNode>& node);
NodeList GetDescendents(const Ref<ISimHierarchicalNode>& node);

// Removes the object from its parent, and together with all its descendants from its simulation.
void RemoveFromSimAndHierarchy(const Ref<ISimObject>& node);

} // namespace Qz::DeferredSim
