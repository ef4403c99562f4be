#pragma once
// A thread-safe pool of reusable instances.
//
//     SimplePool<std::string> lines([] { return std::string(); }, {}, [](std::string& line) { line.clear(); });
//     Pooled<std::string> line = lines.Rent();
//     *line += "Bingo";                                           // returned when the handle is destroyed
//
// Handles may outlive the pool.
#include "core/scratch/ConcurrentCache.h"

namespace Qz::Core {

template<class T> class SimplePool {
public:
    using Action = std::function<void(T&)>;

    // `onRent` is called for each rented instance, and `onReturn` for each returned one.
    explicit SimplePool(std::function<T()> factory, Action onRent = {}, Action onReturn = {})
        : _factory(std::move(factory)), _onRent(std::move(onRent)), _free(std::move(onReturn)) {}

    Pooled<T> Rent() {
        Pooled<T> rented = _free.Rent(_factory);
        if (_onRent) _onRent(*rented);
        return rented;
    }
    void Allocate(int32_t numToAllocate) {
        for (int32_t i = 0; i < numToAllocate; ++i) _free.Add(_factory());
    }
    void Clear() { _free.Clear(); }
    int32_t PoolCount() const { return _free.Count(); }

private:
    std::function<T()> _factory;
    Action _onRent;
    ConcurrentCache<T> _free;
};

} // namespace Qz::Core
