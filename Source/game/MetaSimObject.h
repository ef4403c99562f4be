#pragma once
// MetaSimObject is the base of the managers and other objects that the player's simulation consists of. They can ask
// for their MetaSimulation, and listen to events for as long as they belong to it, whether they were made in it or
// loaded with it.
//
//     class QuestManager final : public MetaSimObject {
//     protected:
//         void Listen(SimSubscriber& events) override {
//             events.SubscribeGlobal(EventDispatcher(), {this, &QuestManager::OnNewDay});
//         }
//     };
//
// MetaSimulationState.h lists the fields in which they are stored. MetaSimBuilder makes those of new players.
#include "content/IProtoResolver.h"
#include "content/Names.h"
#include "simulation/SimObject.h"
#include "simulation/SimSubscriber.h"
#include "simulation/Simulation.h"

namespace Brackwen::Sim::Meta {

class MetaSimulation;

class MetaSimObject : public SimObject {
public:
    Ref<MetaSimulation> MetaSim() const; // null outside of a MetaSimulation
    void OnSimLoaded() override;

protected:
    // Returns the content object in the version that the simulation uses now. Outside of a simulation, returns the
    // object that the reference leads to.
    template<class T> Ref<T> Current(const ProtoRef<T>& ref) const {
        const Ref<Simulation> sim = Sim();
        return (sim ? TryResolve(sim, ref) : ref).Proto();
    }
    virtual void Listen(SimSubscriber& events) {}
    void ListenAnew(); // call this if Listen would now subscribe to other events, as after a content patch
    void OnSimChanged(const Ref<Simulation>& oldSim, const Ref<Simulation>& newSim) override;

private:
    SimSubscriber _events{*this};
};

} // namespace Brackwen::Sim::Meta
