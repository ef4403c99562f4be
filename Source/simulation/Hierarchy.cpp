#include "simulation/Hierarchy.h"

#include "simulation/Simulation.h"

namespace Qz::DeferredSim {

Ref<ISimHierarchicalNode> Orphan(const Ref<ISimHierarchicalNode>& node) {
    Ref<ISimHierarchicalNode> parent = node ? node->Parent() : nullptr;
    if (parent) parent->RemoveChild(node);
    return parent;
}

void SetParent(const Ref<ISimHierarchicalNode>& node, const Ref<ISimHierarchicalNode>& newParent) {
    if (!node) return;
    if (newParent)
        newParent->AddChild(node);
    else
        Orphan(node);
}

Ref<ISimHierarchicalNode> GetRoot(Ref<ISimHierarchicalNode> node) {
    while (Ref<ISimHierarchicalNode> parent = node ? node->Parent() : nullptr) node = std::move(parent);
    return node;
}

static void AddDescendents(ISimHierarchicalNode& node, NodeList& list) {
    for (const Ref<ISimHierarchicalNode>& child : node.Children()) {
        list.push_back(child);
        AddDescendents(*child, list);
    }
}

NodeList GetSelfAndDescendents(const Ref<ISimHierarchicalNode>& node) {
    NodeList list;
    if (!node) return list;
    list.push_back(node);
    AddDescendents(*node, list);
    return list;
}

NodeList GetDescendents(const Ref<ISimHierarchicalNode>& node) {
    NodeList list;
    if (node) AddDescendents(*node, list);
    return list;
}

void RemoveFromSimAndHierarchy(const Ref<ISimObject>& node) {
    const Ref<ISimObject> leaving = node; // keeps the object alive, because only its parent may refer to it
    const Ref<Simulation> sim = leaving->Sim();
    Orphan(leaving);
    if (sim) sim->RemoveFromSim(leaving);
}

} // namespace Qz::DeferredSim
