#pragma once
// A list of types or members that is collected when it is first needed, unless it was loaded from a store.
//
//     static ReflectionCache<CacheableType> sHandlers("handlers", [] { return FindHandlers(); });
//
//     sHandlers.TryLoad(store);                                         // at start: ReflectionCacheBinaryStore.h
//     for (const CacheableType& each : sHandlers.CachedValues()) Index(*each.item);
//     sHandlers.Clear();                                                // once the list isn't needed any more
//
// Use it on one thread at a time. The values are valid until they are cleared.
#include "core/logging/QzLogger.h"
#include "toolkit/reflection/ReflectionCacheBinaryStore.h"

#include <functional>

namespace Qz::Core::TypeCache {

// The entries of caches that hold nothing but types, methods, properties or fields.
template<class T> struct Cacheable {
    const T* item = nullptr;

    bool operator==(const Cacheable&) const = default;
    void Serialize(ReflectionCacheSerializer& serializer) { serializer.Serialize(item); }
};
using CacheableType = Cacheable<Type>;
using CacheableMethodInfo = Cacheable<Method>;
using CacheablePropertyInfo = Cacheable<Property>;
using CacheableFieldInfo = Cacheable<Field>;

// The base of ReflectionCache, which can also be used alone for a single value.
template<class V> class ReflectionCachedValue {
public:
    ReflectionCachedValue(std::string uniqueName, std::function<V()> generator,
                          std::string_view logChannel = "ReflectionCachedValue")
        : _uniqueName(std::move(uniqueName)), _generator(std::move(generator)), _logChannel(logChannel) {}

    const std::string& UniqueName() const { return _uniqueName; }

    const V& CachedValue() {
        if (!_value) {
            if (_wasCleared)
                QzLogger::LogWarning(_logChannel, "Reflection cache '{0}' used after being cleared. Repopulating.",
                                     _uniqueName);
            _value = _generator();
        }
        return *_value;
    }
    void Clear() {
        _value.reset();
        _wasCleared = true;
    }

    void Save(ReflectionCacheBinaryStore& store) { store.StoreCache(_uniqueName, CachedValue()); }
    // Returns false if the store has no such cache, or if this one is filled already, in which case it stays as it is.
    bool TryLoad(ReflectionCacheBinaryStore& store) {
        if (_value) {
            QzLogger::LogWarning(_logChannel, "Reflection cache '{0}' was populated before being loaded!", _uniqueName);
            return false;
        }
        _wasCleared = false;
        V loaded{};
        if (!store.TryLoadCache(_uniqueName, loaded)) return false;
        _value = std::move(loaded);
        return true;
    }

private:
    std::string _uniqueName;
    std::function<V()> _generator;
    std::string_view _logChannel;
    std::optional<V> _value;
    bool _wasCleared = false;
};

template<class T> class ReflectionCache : public ReflectionCachedValue<std::vector<T>> {
public:
    ReflectionCache(std::string uniqueName, std::function<std::vector<T>()> generator)
        : ReflectionCachedValue<std::vector<T>>(std::move(uniqueName), std::move(generator), "ReflectionCache") {}

    const std::vector<T>& CachedValues() { return this->CachedValue(); }
};

} // namespace Qz::Core::TypeCache
