#pragma once
// Spare instances that any thread may take and give back.
//
//     ConcurrentCache<Buffer> buffers([](Buffer& buffer) { buffer.Clear(); });
//     Pooled<Buffer> buffer = buffers.Rent([] { return Buffer(4096); });       // a new one if none is spare
//     buffer->Write(…);                                                        // returned when the handle is destroyed
//
// The function given to the constructor recycles each instance that is returned. The latest one returned is the first
// to be reused, unless the oldest is requested. A handle may outlive the cache.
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

    // Returns false for a null reference, and for an instance that is here already.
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

// An instance that was taken from a pool. It goes back when the handle is destroyed, or earlier on request, and only
// once.
template<class T> class [[nodiscard]] Pooled {
public:
    Pooled() = default;
    Pooled(T instance, std::shared_ptr<SpareInstances<T>> home)
        : _instance(std::move(instance)), _home(std::move(home)) {}
    Pooled(Pooled&& other) noexcept = default;
    Pooled& operator=(Pooled&& other) noexcept {
        if (this == &other) return *this;
        Pooled old(std::move(*this));
        _instance = std::move(other._instance);
        _home = std::move(other._home);
        return *this;
    }
    ~Pooled() {
        try {
            Return();
        } catch (...) {
            // An instance that can't be recycled isn't used again. Call Return to find out why.
        }
    }

    explicit operator bool() const { return static_cast<bool>(_home); }
    T& operator*() { return _instance; }
    // Points to the object itself if the instance is a reference to one.
    auto operator->() {
        if constexpr (requires { _instance.operator->(); })
            return _instance.operator->();
        else
            return &_instance;
    }

    void Return() {
        const auto home = std::move(_home);
        if (!home) return;
        T instance = std::move(_instance);
        if (home->recycle) home->recycle(instance);
        home->Add(std::move(instance));
    }

private:
    T _instance{};
    std::shared_ptr<SpareInstances<T>> _home;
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
