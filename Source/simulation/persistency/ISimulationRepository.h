#pragma once
// Finds simulations by their ids.
//
//     Ref<Simulation> sim = repository->Get(command.SimID());          // throws KeyNotFoundException if there is none
#include "simulation/Simulation.h"
#include "simulation/persistency/IPersistencyStore.h"

namespace Qz::DeferredSim {

class ISimulationRepository {
public:
    virtual ~ISimulationRepository() = default;
    virtual Ref<Simulation> Get(const SimID& id) = 0;
    virtual bool TryGetSim(const SimID& id, Ref<Simulation>& sim) = 0;
};

// Finds simulations among the documents of a store.
class PersistencyStoreBackedSimRepository final : public Object, public ISimulationRepository {
public:
    explicit PersistencyStoreBackedSimRepository(Ref<IPersistencyStore> persistencyStore)
        : _persistencyStore(std::move(persistencyStore)) {}
    Ref<Simulation> Get(const SimID& id) override { return _persistencyStore->Load<Simulation>(id.PersistenceID()); }
    bool TryGetSim(const SimID& id, Ref<Simulation>& sim) override {
        return _persistencyStore->TryLoad<Simulation>(id.PersistenceID(), sim);
    }

private:
    Ref<IPersistencyStore> _persistencyStore;
};

} // namespace Qz::DeferredSim
