#pragma once
// A thread-safe pool of spare instances.
//
//     ConcurrentCache<Buffer> buffers([](Buffer& buffer) { buffer.Clear(); });
//     Pooled<Buffer> buffer = buffers.Rent([] { return Buffer(4096); });       // creates a new one if necessary
//     buffer->Write(…);                                                        // returned when the handle is destroyed
//
// The function passed to the constructor recycles each returned instance. The instance returned last is reused first,
// unless the oldest is requested. Handles may outlive the cache.
#include <algorithm>
#include <concepts>
#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <utility>
#include <vector>

namespace Qz::Core {

template<class T> struct SpareInstances {
    std::function<void(T&)> recycle;
    std::mutex lock;
    std::vector<T> instances;

    // Returns false if the instance is a null reference, or if it is already in the pool.
    bool Add(T instance) {
        constexpr bool cIsReference = requires { instance == nullptr; };
        if constexpr (cIsReference)
            if (instance == nullptr) return false;
        std::lock_guard guard(lock);
        if constexpr (cIsReference && std::equality_comparable<T>)
            if (std::find(instances.begin(), instances.end(), instance) != instances.end()) return false;
        instances.push_back(std::move(instance));
        return true;
    }
};

// A handle to an instance from a pool. The instance is returned by Return(), or when the handle is destroyed.
template<class T> class [[nodiscard]] Pooled {
public:
    Pooled() = default;
    Pooled(T instance, std::shared_ptr<SpareInstances<T>> pool)
        : _instance(std::move(instance)), _pool(std::move(pool)) {}
    Pooled(Pooled&& other) noexcept = default;
    Pooled& operator=(Pooled&& other) noexcept {
        if (this == &other) return *this;
        Pooled old(std::move(*this));
        _instance = std::move(other._instance);
        _pool = std::move(other._pool);
        return *this;
    }
    ~Pooled() {
        try {
            Return();
        } catch (...) {
            // An instance that can't be recycled isn't reused. Call Return() to get the exception.
        }
    }

    explicit operator bool() const { return static_cast<bool>(_pool); }
    T& operator*() { return _instance; }
    // If the instance is a reference to an object, accesses the object itself.
    auto operator->() {
        if constexpr (requires { _instance.operator->(); })
            return _instance.operator->();
        else
            return &_instance;
    }

    void Return() {
        const auto pool = std::move(_pool);
        if (!pool) return;
        T instance = std::move(_instance);
        if (pool->recycle) pool->recycle(instance);
        pool->Add(std::move(instance));
    }

private:
    T _instance{};
    std::shared_ptr<SpareInstances<T>> _pool;
};

template<class T> class ConcurrentCache {
public:
    explicit ConcurrentCache(std::function<void(T&)> recycle = {}) { _spare->recycle = std::move(recycle); }

    bool Add(T instance) { return _spare->Add(std::move(instance)); }
    std::optional<T> TryTake(bool oldest = false) {
        std::lock_guard guard(_spare->lock);
        std::vector<T>& instances = _spare->instances;
        if (instances.empty()) return std::nullopt;
        const auto at = oldest ? instances.begin() : instances.end() - 1;
        std::optional<T> taken(std::move(*at));
        instances.erase(at);
        return taken;
    }
    template<class Factory> Pooled<T> Rent(const Factory& factory, bool oldest = false) {
        std::optional<T> spare = TryTake(oldest);
        return Pooled<T>(spare ? std::move(*spare) : T(factory()), _spare);
    }

    int32_t Count() const {
        std::lock_guard guard(_spare->lock);
        return static_cast<int32_t>(_spare->instances.size());
    }
    void Clear() {
        std::vector<T> dropped; // destroyed outside the lock, because destructors may use this cache
        std::lock_guard guard(_spare->lock);
        dropped.swap(_spare->instances);
    }

private:
    std::shared_ptr<SpareInstances<T>> _spare = std::make_shared<SpareInstances<T>>();
};

} // namespace Qz::Core
