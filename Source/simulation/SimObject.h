#pragma once
// The base class of the objects that make up a simulation's state. The objects form a tree, and each of them is
// registered in the simulation.
//
//     class Quest : public SimObject {
//     protected:
//         void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;  // timers, events
//     };
//     _quest = AddChild(New<Quest>());            // registers it and its descendants, if this object is registered
//     RemoveFromSimAndHierarchy(_quest);          // Hierarchy.h
//
// An object owns its children, and has weak references to its parent and its simulation. When it is stored, the
// references to its children are weak, too. Each child must therefore also be held by a stored field of some object,
// such as `_quest` here. Otherwise, the child is lost on the server after the next load. Debug builds then throw, and
// other builds log an error.
//
// Remove an object from its simulation before you release the last reference to it. Before you use an object through a
// weak reference, check its Sim(): on the client, a screen may keep an object alive that no longer exists on the
// server.
#include "core/events/Publish.h"
#include "simulation/ISimInstance.h"

namespace Qz::DeferredSim {

class SimObject : public Object, public ISimObject, public Core::IEventPublisher {
public:
    static void Describe(DescriptionOf<SimObject>& type);

    Ref<Simulation> Sim() const override { return _sim.Lock(); }
    void SetSim(const Ref<Simulation>& sim) override; // gives the object a new id, even in the same simulation
    const SimInstanceID& InstanceID() const override { return _instanceID; }
    void RegisterToSim(const Ref<Simulation>& sim, const SimInstanceID& instanceID) override;
    void RemoveFromSim() override;
    void OnSimLoaded() override;

    Ref<ISimHierarchicalNode> Parent() const override { return _parent.Lock(); }
    void SetParent(const Ref<ISimHierarchicalNode>& parent) override;
    std::vector<Ref<ISimHierarchicalNode>> Children() const override;
    void AddChild(const Ref<ISimHierarchicalNode>& child) override;
    template<class T> const Ref<T>& AddChild(const Ref<T>& child) {
        AddChild(Ref<ISimHierarchicalNode>(child));
        return child;
    }
    void RemoveChild(const Ref<ISimHierarchicalNode>& child) override;
    void NotifySelfAndDescendentsRegisteredToSim(const Ref<Simulation>& sim) override {
        OnSelfAndDescendentsRegisteredToSim(sim);
    }

    Ref<Core::DirectEventDispatcher> EventDispatcher() const override; // null outside a simulation
    void Publish(const Core::EventPayload& event);                     // does nothing outside a simulation
    Core::EventGroupScope PublishGroup(const Core::EventPayload& event);

protected:
    // Called after the object has been registered in a simulation or removed from one. When a simulation is loaded,
    // OnSimLoaded() is called for its objects instead.
    virtual void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {}
    virtual void OnSelfAndDescendentsRegisteredToSim(const Ref<Simulation>& sim) {}

private:
    std::vector<WeakRef<ISimHierarchicalNode>> _children;  // the children, in the order in which they were added
    std::vector<Ref<ISimHierarchicalNode>> _ownedChildren; // keeps the children alive; not stored
    WeakRef<ISimHierarchicalNode> _parent;
    SimInstanceID _instanceID;
    WeakRef<Simulation> _sim;
};

} // namespace Qz::DeferredSim
