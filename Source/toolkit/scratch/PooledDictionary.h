#pragma once
// Pools of reusable instances, one for each key. The instance that was returned first is reused first.
//
//     PooledDictionary<std::string, Ref<TelemetryEvent>> events;
//     Pooled<Ref<TelemetryEvent>> event = events.Request("default", [type] { return New<TelemetryEvent>(type); });
//
// Thread-safe. Handles may outlive the pools.
#include "core/scratch/ConcurrentCache.h"
#include "runtime/collections/Dictionary.h"

namespace Qz::Core {

template<class K, class T> class PooledDictionary {
public:
    explicit PooledDictionary(std::function<void(T&)> recycle = {}) : _recycle(std::move(recycle)) {}

    template<class Creator> Pooled<T> Request(const K& key, const Creator& creator) {
        return CacheOf(key).Rent(creator, true);
    }
    std::optional<T> TryTake(const K& key) { return CacheOf(key).TryTake(true); }
    bool Add(const K& key, T instance) { return CacheOf(key).Add(std::move(instance)); }
    int32_t Count(const K& key) { return CacheOf(key).Count(); }

private:
    ConcurrentCache<T> CacheOf(const K& key) {
        std::lock_guard guard(_lock);
        if (const ConcurrentCache<T>* cache = _caches.Find(key)) return *cache;
        return _caches.Add(key, ConcurrentCache<T>(_recycle));
    }

    std::function<void(T&)> _recycle;
    std::mutex _lock;
    Dictionary<K, ConcurrentCache<T>> _caches; // copies of a cache share its instances
};

} // namespace Qz::Core
