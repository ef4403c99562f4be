#include "simulation/SynchronizationCache.h"

#include "serialization/SerializationUtil.h"
#include "simulation/Simulation.h"

namespace Qz::DeferredSim {

void SimSynchronizationCache::CacheSimState(const Ref<Simulation>& simulation) {
    if (!simulation) return;
    _cachedSimStates[&simulation->GetType()] = Serialization::SerializationUtil::SerializeToBase64(simulation);
}

void SimSynchronizationCache::CheckSimState(const Ref<Simulation>& simulation) {
    const std::string* cached = simulation ? _cachedSimStates.Find(&simulation->GetType()) : nullptr;
    if (!cached) return;
    const std::string current = Serialization::SerializationUtil::SerializeToBase64(simulation);
    if (current != *cached) _handleDesync(*cached, current);
}

} // namespace Qz::DeferredSim
