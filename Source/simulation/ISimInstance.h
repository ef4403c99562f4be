#pragma once
// What a simulation knows of the objects that belong to it. SimObject.h implements all of it.
#include "runtime/objects/Ref.h"
#include "simulation/SimInstanceID.h"

#include <vector>

namespace Qz::DeferredSim {

class Simulation;

class ISimInstance {
public:
    virtual ~ISimInstance() = default;
    static void Describe(DescriptionOf<ISimInstance>& type);

    virtual Ref<Simulation> Sim() const = 0; // empty if it belongs to none
    virtual void SetSim(const Ref<Simulation>& sim) = 0;
    virtual const SimInstanceID& InstanceID() const = 0;

    // For the simulation, which tells the object where it belongs.
    virtual void RegisterToSim(const Ref<Simulation>& sim, const SimInstanceID& instanceID) = 0;
    virtual void RemoveFromSim() = 0;
    // Before the first thing that happens in a simulation that was loaded.
    virtual void OnSimLoaded() {}
};

class ISimHierarchicalNode {
public:
    virtual ~ISimHierarchicalNode() = default;
    static void Describe(DescriptionOf<ISimHierarchicalNode>& type);

    virtual Ref<ISimHierarchicalNode> Parent() const = 0;
    virtual void SetParent(const Ref<ISimHierarchicalNode>& parent) = 0;
    virtual std::vector<Ref<ISimHierarchicalNode>> Children() const = 0; // those that there are now
    virtual void AddChild(const Ref<ISimHierarchicalNode>& child) = 0;
    virtual void RemoveChild(const Ref<ISimHierarchicalNode>& child) = 0;

    // Each node hears of itself alone, and after those below it.
    virtual void NotifySelfAndDescendentsRegisteredToSim(const Ref<Simulation>& sim) = 0;
};

class ISimObject : public ISimInstance, public ISimHierarchicalNode {
public:
    static void Describe(DescriptionOf<ISimObject>& type);
};

} // namespace Qz::DeferredSim
