#pragma once
// These functions work on the tree that simulation objects form.
//
//     Ref<Adventure> adventure = GetAncestorOfType<Adventure>(point);       // also itself
//     for (const Ref<ISimHierarchicalNode>& node : GetDescendents(adventure)) …
//     RemoveFromSimAndHierarchy(quest);                                      // it leaves the game
//
// All of them take an empty node: nothing happens then, and the result is empty. A list has each node before those
// below it, and stays the same when the tree changes.
#include "simulation/ISimInstance.h"

namespace Qz::DeferredSim {

using NodeList = std::vector<Ref<ISimHierarchicalNode>>;

Ref<ISimHierarchicalNode> Orphan(const Ref<ISimHierarchicalNode>& node); // gives the parent that it had
void SetParent(const Ref<ISimHierarchicalNode>& node, const Ref<ISimHierarchicalNode>& newParent);

Ref<ISimHierarchicalNode> GetRoot(Ref<ISimHierarchicalNode> node);
template<class T> Ref<T> GetAncestorOfType(Ref<ISimHierarchicalNode> node) {
    for (; node; node = node->Parent())
        if (const Ref<T> found = node.template As<T>()) return found;
    return {};
}
NodeList GetSelfAndDescendents(const Ref<ISimHierarchicalNode>& node);
NodeList GetDescendents(const Ref<ISimHierarchicalNode>& node);

// Takes the object from its parent, and with all below it from its simulation.
void RemoveFromSimAndHierarchy(const Ref<ISimObject>& node);

} // namespace Qz::DeferredSim
