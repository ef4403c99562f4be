#pragma once
// A simulation knows the objects that belong to it by these interfaces. SimObject.h implements them all.
#include "runtime/objects/Ref.h"
#include "simulation/SimInstanceID.h"

#include <vector>

namespace Qz::DeferredSim {

class Simulation;

class ISimInstance {
public:
    virtual ~ISimInstance() = default;
    static void Describe(DescriptionOf<ISimInstance>& type);

    virtual Ref<Simulation> Sim() const = 0; // null if it belongs to none
    virtual void SetSim(const Ref<Simulation>& sim) = 0;
    virtual const SimInstanceID& InstanceID() const = 0;

    // The simulation calls these two to tell the object where it belongs.
    virtual void RegisterToSim(const Ref<Simulation>& sim, const SimInstanceID& instanceID) = 0;
    virtual void RemoveFromSim() = 0;
    // A loaded simulation calls this for all its objects, before anything happens in it.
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

    // Called for a node when it and all nodes below it are registered. It is called for the nodes below first.
    virtual void NotifySelfAndDescendentsRegisteredToSim(const Ref<Simulation>& sim) = 0;
};

class ISimObject : public ISimInstance, public ISimHierarchicalNode {
public:
    static void Describe(DescriptionOf<ISimObject>& type);
};

} // namespace Qz::DeferredSim
