#pragma once
// Loads and saves the state of a simulation.
//
//     LoadOnlySimStateStore<Ref<RoomSim>> fresh([&] { return MakeRoom(); });      // Save does nothing
//
// No program uses this header yet.
#include "runtime/objects/Ref.h"

#include <functional>

namespace Qz::DeferredClient {

template<class T> class ISimStateStore {
public:
    virtual ~ISimStateStore() = default;
    virtual T Load() = 0;
    virtual void Save(const T& sim) = 0;
};

template<class T> class LoadOnlySimStateStore final : public Object, public ISimStateStore<T> {
public:
    explicit LoadOnlySimStateStore(std::function<T()> loadDelegate) : _loadDelegate(std::move(loadDelegate)) {}
    T Load() override { return _loadDelegate(); }
    void Save(const T&) override {}

private:
    std::function<T()> _loadDelegate;
};

} // namespace Qz::DeferredClient
