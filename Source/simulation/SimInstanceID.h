#pragma once
// Names an object that is registered in a simulation. The number is what counts: the simulation finds the object by it
// alone, stores it, hashes it and orders timers by it.
//
//     SimInstanceID id = quest->InstanceID();
//     Ref<Quest> again = sim->GetSimInstance<Quest>(id);
#include "simulation/SimID.h"

namespace Qz::DeferredSim {

class SimInstanceID {
public:
    SimInstanceID() = default; // of no object
    SimInstanceID(DeferredSim::SimID simID, uint32_t instanceID) : _simID(std::move(simID)), _encodedID(instanceID) {}
    static void Describe(DescriptionOf<SimInstanceID>& type);

    const DeferredSim::SimID& SimID() const noexcept { return _simID; }
    bool IsNull() const noexcept { return _encodedID == 0; }
    uint32_t RawEncodedID() const noexcept { return _encodedID; } // the place below, how often it was used above

    bool operator==(const SimInstanceID&) const noexcept = default;
    int32_t CompareTo(const SimInstanceID& other) const noexcept;
    int32_t GetHashCode() const;
    std::string ToString() const;

private:
    DeferredSim::SimID _simID;
    uint32_t _encodedID = 0;
};

} // namespace Qz::DeferredSim
