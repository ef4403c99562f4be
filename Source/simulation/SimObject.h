#pragma once
// The base of what a simulation's state is made of: a tree of objects, each registered in the simulation.
//
//     class Quest : public SimObject {
//     protected:
//         void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;  // timers, events
//     };
//     _quest = AddChild(New<Quest>());            // registers it and all below it, if this object is registered
//     RemoveFromSimAndHierarchy(_quest);          // Hierarchy.h
//
// An object keeps its children and knows its parent and its simulation weakly. Stored, it knows its children weakly as
// well: each must also be held by a described and stored member of somebody, here `_quest`. One that isn't would be
// gone on the server at its next load, so a build for debugging raises there.
//
// Take an object out of its simulation before you drop it, and ask one that you know weakly for its Sim(): on the
// client a screen may hold either for longer than the server has it.
#include "core/events/Publish.h"
#include "simulation/ISimInstance.h"

namespace Qz::DeferredSim {

class SimObject : public Object, public ISimObject, public Core::IEventPublisher {
public:
    static void Describe(DescriptionOf<SimObject>& type);

    Ref<Simulation> Sim() const override { return _sim.Lock(); }
    void SetSim(const Ref<Simulation>& sim) override; // also to the same: gives new ids then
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

    Ref<Core::DirectEventDispatcher> EventDispatcher() const override; // empty outside a simulation
    void Publish(const Core::EventPayload& event);                     // nothing happens then
    Core::EventGroupScope PublishGroup(const Core::EventPayload& event);

protected:
    // After the object was registered or removed. Loaded objects don't hear of it: they were there.
    virtual void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) {}
    virtual void OnSelfAndDescendentsRegisteredToSim(const Ref<Simulation>& sim) {}

private:
    void Leave();

    std::vector<WeakRef<ISimHierarchicalNode>> _children; // in the order in which they came
    std::vector<Ref<ISimHierarchicalNode>> _kept;         // the same, not stored
    WeakRef<ISimHierarchicalNode> _parent;
    SimInstanceID _instanceID;
    WeakRef<Simulation> _sim;
};

} // namespace Qz::DeferredSim
