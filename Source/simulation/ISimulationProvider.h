#pragma once
// Provides the current simulation to code that mustn't store it, because the simulation may not exist yet or may be
// replaced later.
//
//     Ref<ISimulationProvider<RoomSim>> room = New<SimulationProvider<RoomSim>>([&] { return host.Room(); });
//     if (Ref<RoomSim> sim = room->Sim()) …
#include "runtime/objects/Ref.h"

#include <functional>

namespace Qz::DeferredSim {

template<class T> class ISimulationProvider {
public:
    virtual ~ISimulationProvider() = default;
    virtual Ref<T> Sim() const = 0;
};

template<class T> class SimulationProvider final : public Object, public ISimulationProvider<T> {
public:
    explicit SimulationProvider(std::function<Ref<T>()> getter) : _getter(std::move(getter)) {}
    Ref<T> Sim() const override { return _getter(); }

private:
    std::function<Ref<T>()> _getter;
};

template<class T> class SimpleSimulationProvider final : public Object, public ISimulationProvider<T> {
public:
    Ref<T> Sim() const override { return _sim; }
    void SetSim(Ref<T> sim) { _sim = std::move(sim); }

private:
    Ref<T> _sim;
};

} // namespace Qz::DeferredSim
