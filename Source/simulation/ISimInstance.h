#pragma once
// Interfaces of the objects in a simulation. SimObject.h implements all of them.
#include "runtime/objects/Ref.h"
#include "simulation/SimInstanceID.h"

#include <vector>

namespace Qz::DeferredSim {

class Simulation;

class ISimInstance {
public:
    virtual ~ISimInstance() = default;
    static void Describe(DescriptionOf<ISimInstance>& type);

    virtual Ref<Simulation> Sim() const = 0; // null if the object isn't in a simulation
    virtual void SetSim(const Ref<Simulation>& sim) = 0;
    virtual const SimInstanceID& InstanceID() const = 0;

    // Called by the simulation when the object is added to it or removed from it.
    virtual void RegisterToSim(const Ref<Simulation>& sim, const SimInstanceID& instanceID) = 0;
    virtual void RemoveFromSim() = 0;
    // Called for all objects of a simulation after it is loaded, before anything else happens in the simulation.
    virtual void OnSimLoaded() {}
};

class ISimHierarchicalNode {
public:
    virtual ~ISimHierarchicalNode() = default;
    static void Describe(DescriptionOf<ISimHierarchicalNode>& type);

    virtual Ref<ISimHierarchicalNode> Parent() const = 0;
    virtual void SetParent(const Ref<ISimHierarchicalNode>& parent) = 0;
    virtual std::vector<Ref<ISimHierarchicalNode>> Children() const = 0; // a copy of the list
    virtual void AddChild(const Ref<ISimHierarchicalNode>& child) = 0;
    virtual void RemoveChild(const Ref<ISimHierarchicalNode>& child) = 0;

    // Called when the node and all its descendants are registered. Descendants are notified first.
    virtual void NotifySelfAndDescendentsRegisteredToSim(const Ref<Simulation>& sim) = 0;
};

class ISimObject : public ISimInstance, public ISimHierarchicalNode {
public:
    static void Describe(DescriptionOf<ISimObject>& type);
};

} // namespace Qz::DeferredSim
