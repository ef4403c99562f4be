#pragma once
// Thread-safe pools of reusable instances, one for each type, shared by the whole process.
//
//     ThreadSafeInstance<std::string> text = GetStringBuilder();       // empty
//     *text += "…";                                                    // returned when the handle is destroyed
//     ThreadSafeInstance<Buffer> buffer = GetThreadSafeInstance<Buffer>();
//     ThreadSafeCache<Page>(size).Add(page);                           // a separate pool for each key
//
// Instances with a Clear function are cleared when they are returned. For collections that are used on only one thread,
// see Scratch.h.
#include "core/scratch/ConcurrentCache.h"
#include "runtime/collections/Dictionary.h"

#include <string>

namespace Qz::Core {

template<class T> using ThreadSafeInstance = Pooled<T>;

template<class T> void ClearIfPossible(T& instance) {
    if constexpr (requires { instance->Clear(); })
        instance->Clear();
    else if constexpr (requires { instance.Clear(); })
        instance.Clear();
    else if constexpr (requires { instance.clear(); })
        instance.clear();
}

template<class T> ConcurrentCache<T>& ThreadSafeCache() {
    static ConcurrentCache<T> cache(&ClearIfPossible<T>);
    return cache;
}
template<class T, class Key> ConcurrentCache<T>& ThreadSafeCache(const Key& key) {
    static std::mutex lock;
    static Dictionary<Key, std::unique_ptr<ConcurrentCache<T>>> caches;
    std::lock_guard guard(lock);
    std::unique_ptr<ConcurrentCache<T>>& cache = caches[key];
    if (!cache) cache = std::make_unique<ConcurrentCache<T>>(&ClearIfPossible<T>);
    return *cache;
}

template<class T> ThreadSafeInstance<T> GetThreadSafeInstance() {
    return ThreadSafeCache<T>().Rent([] { return T(); });
}
inline ThreadSafeInstance<std::string> GetStringBuilder() { return GetThreadSafeInstance<std::string>(); }

} // namespace Qz::Core
