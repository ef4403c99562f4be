#pragma once
// Identifies a kind of simulation: each simulation class has its own SimID.
//
//     const SimID MetaSimulation::SimID("meta_sim");
#include "simulation/PersistenceID.h"

namespace Qz::DeferredSim {

class SimID {
public:
    SimID() = default;
    explicit SimID(DeferredSim::PersistenceID persistenceID) : _persistenceID(std::move(persistenceID)) {}
    explicit SimID(std::string uniqueID) : _persistenceID(std::move(uniqueID)) {}
    static void Describe(DescriptionOf<SimID>& type);

    const DeferredSim::PersistenceID& PersistenceID() const noexcept { return _persistenceID; }

    bool operator==(const SimID&) const noexcept = default;
    int32_t GetHashCode() const noexcept { return _persistenceID.GetHashCode(); }
    std::string ToString() const { return "SimID: " + _persistenceID.ToString(); }

private:
    DeferredSim::PersistenceID _persistenceID;
};

} // namespace Qz::DeferredSim
