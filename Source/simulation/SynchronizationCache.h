#pragma once
// Detects changes to a simulation between commands, when nothing should change it. Call CheckSimState() before each
// command, and CacheSimState() after it.
//
//     SynchronizationCacheOf<MetaSimulation> cache(provider, SynchronizationCache::Create(report));
//     cache.CheckSimState();
//     …                                   // a command
//     cache.CacheSimState();
//
// Create() returns a cache that checks nothing, because a comparison has to serialize the whole state twice for each
// command. To find out what changes the state outside of commands, create a SimSynchronizationCache instead.
// No program uses this header yet.
#include "runtime/collections/Dictionary.h"
#include "simulation/ISimulationProvider.h"

namespace Qz::DeferredSim {

class Simulation;

class SynchronizationCache : public Object {
public:
    using HandleDesyncEvent = std::function<void(std::string_view previousState, std::string_view currentState)>;
    static Ref<SynchronizationCache> Create(const HandleDesyncEvent& handleDesync) {
        return New<SynchronizationCache>();
    }

    virtual void CheckSimState(const Ref<Simulation>& simulation) {}
    virtual void CacheSimState(const Ref<Simulation>& simulation) {}
};

class SimSynchronizationCache final : public SynchronizationCache {
public:
    explicit SimSynchronizationCache(HandleDesyncEvent handleDesync) : _handleDesync(std::move(handleDesync)) {}
    void CheckSimState(const Ref<Simulation>& simulation) override; // reports both states in base64 if they differ
    void CacheSimState(const Ref<Simulation>& simulation) override;

private:
    HandleDesyncEvent _handleDesync;
    Dictionary<const Type*, std::string> _cachedSimStates;
};

template<class T> class SynchronizationCacheOf {
public:
    SynchronizationCacheOf(Ref<ISimulationProvider<T>> simProvider, Ref<SynchronizationCache> synchronizationCache)
        : _simProvider(std::move(simProvider)), _synchronizationCache(std::move(synchronizationCache)) {}
    void CheckSimState() { _synchronizationCache->CheckSimState(_simProvider->Sim()); }
    void CacheSimState() { _synchronizationCache->CacheSimState(_simProvider->Sim()); }

private:
    Ref<ISimulationProvider<T>> _simProvider;
    Ref<SynchronizationCache> _synchronizationCache;
};

} // namespace Qz::DeferredSim
