#pragma once
// Functions for the tree of simulation objects.
//
//     Ref<Adventure> adventure = GetAncestorOfType<Adventure>(point);       // or the point itself
//     for (const Ref<ISimHierarchicalNode>& node : GetDescendents(adventure)) …
//     RemoveFromSimAndHierarchy(quest);                                     // also removes its descendants
//
// All functions except RemoveFromSimAndHierarchy() accept null. For null, they do nothing and return null or an empty
// list. Lists contain each node before its descendants, and don't change when the tree does.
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

// Removes the object from its parent, and removes the object and all its descendants from their simulation.
void RemoveFromSimAndHierarchy(const Ref<ISimObject>& node);

} // namespace Qz::DeferredSim
