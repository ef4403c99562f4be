#pragma once
// SimObject is the base of the objects that a simulation's state consists of. They form a tree, and each is registered
// in the simulation.
//
//     class Quest : public SimObject {
//     protected:
//         void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;  // timers, events
//     };
//     _quest = AddChild(New<Quest>());            // registers it and all below it, if this object is registered
//     RemoveFromSimAndHierarchy(_quest);          // Hierarchy.h
//
// An object holds its children, and has weak references to its parent and its simulation. But only weak references to
// the children are stored. So each child must also be held by a stored field of some object, here `_quest`. Otherwise
// it would be gone on the server after the next load. Debug builds throw then, others log an error.
//
// Take an object out of its simulation before you drop the last reference to it. If you only have a weak reference to
// an object, check its Sim() before you use it: on the client a screen may keep an object alive that is gone on the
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
    // Called after the object was registered in a simulation or removed from one. When a simulation is loaded,
    // OnSimLoaded() is called for its objects instead.
    virtual void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {}
    virtual void OnSelfAndDescendentsRegisteredToSim(const Ref<Simulation>& sim) {}

private:
    std::vector<WeakRef<ISimHierarchicalNode>> _children; // in the order in which they came
    std::vector<Ref<ISimHierarchicalNode>> _kept;         // keeps the same children alive; not stored
    WeakRef<ISimHierarchicalNode> _parent;
    SimInstanceID _instanceID;
    WeakRef<Simulation> _sim;
};

} // namespace Qz::DeferredSim
