#pragma once
// Identifies an object that is registered in a simulation. The simulation stores, hashes and looks up objects by the
// id's number alone, and orders timers by it.
//
//     SimInstanceID id = quest->InstanceID();
//     Ref<Quest> again = sim->GetSimInstance<Quest>(id);
#include "core/containers/IdEncoder.h"
#include "simulation/SimID.h"

namespace Qz::DeferredSim {

class SimInstanceID {
public:
    // Creates the ids for a simulation's registry: see core/containers/IdEncoder.h.
    class IdEncoder {
    public:
        IdEncoder() = default;
        explicit IdEncoder(DeferredSim::SimID simID) : _simID(std::move(simID)) {}

        uint32_t MaxIndex() const noexcept { return Halves::MaxIndex(); }
        uint32_t MaxVersion() const noexcept { return Halves::MaxVersion(); }
        SimInstanceID Create(uint32_t index, uint32_t version) const {
            return {_simID, Halves::Create(index, version)};
        }
        uint32_t GetIndex(const SimInstanceID& id) const noexcept { return Halves::GetIndex(id._encodedID); }
        uint32_t GetVersion(const SimInstanceID& id) const noexcept { return Halves::GetVersion(id._encodedID); }

    private:
        using Halves = Core::Collections::HalvesIdEncoder<uint32_t>;
        DeferredSim::SimID _simID;
    };

    SimInstanceID() = default; // the null id
    SimInstanceID(DeferredSim::SimID simID, uint32_t instanceID) : _simID(std::move(simID)), _encodedID(instanceID) {}
    static void Describe(DescriptionOf<SimInstanceID>& type);

    const DeferredSim::SimID& SimID() const noexcept { return _simID; }
    bool IsNull() const noexcept { return _encodedID == 0; }
    // The lower half is the object's index in the simulation's registry. The upper half counts how often the index has
    // been used.
    uint32_t RawEncodedID() const noexcept { return _encodedID; }

    bool operator==(const SimInstanceID&) const noexcept = default;
    int32_t CompareTo(const SimInstanceID& other) const noexcept;
    int32_t GetHashCode() const;
    std::string ToString() const;

private:
    DeferredSim::SimID _simID;
    uint32_t _encodedID = 0;
};

} // namespace Qz::DeferredSim
