#pragma once
// MetaSimObject is the base class of the managers and other objects in the player's simulation. It gives them access to
// their MetaSimulation, and subscribes them to events while they belong to it, whether they were newly created or
// loaded.
//
//     class QuestManager final : public MetaSimObject {
//     protected:
//         void Listen(SimSubscriber& events) override {
//             events.SubscribeGlobal(EventDispatcher(), {this, &QuestManager::OnNewDay});
//         }
//     };
//
// MetaSimulationState.h lists the fields that store these objects. MetaSimBuilder creates the objects of new players.
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "simulation/SimObject.h"
#include "simulation/SimSubscriber.h"
#include "simulation/Simulation.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

class MetaSimObject : public SimObject {
public:
    Ref<MetaSimulation> MetaSim() const; // null if the object isn't in a MetaSimulation
    void OnSimLoaded() override;

protected:
    // Returns the content object from the content version that the simulation currently uses. Outside of a simulation,
    // returns the target of `ref`.
    template<class T> Ref<T> Current(const ProtoRef<T>& ref) const {
        const Ref<Simulation> sim = Sim();
        return (sim ? TryResolve(sim, ref) : ref).Proto();
    }
    virtual void Listen(SimSubscriber& events) {}
    void Resubscribe(); // call this when Listen would subscribe to different events, for instance after a content patch
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    SimSubscriber _events{*this};
};

} // namespace Brackwen::Sim::Meta
