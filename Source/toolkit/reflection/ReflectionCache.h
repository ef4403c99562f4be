#pragma once
// A list of types or members that is generated on first use, unless it has been loaded from a
// ReflectionCacheBinaryStore.
//
//     static ReflectionCache<CacheableType> sHandlers("handlers", [] { return FindHandlers(); });
//
//     sHandlers.TryLoad(store);                                         // during startup
//     for (const CacheableType& each : sHandlers.CachedValues()) Index(*each.item);
//     sHandlers.Clear();                                                // when the list is no longer needed
//
// Not thread-safe. References to the values are valid until Clear is called.
#include "core/logging/QzLogger.h"
#include "toolkit/reflection/ReflectionCacheBinaryStore.h"

#include <functional>

namespace Qz::Core::TypeCache {

// Cache entries that consist of a single type, method, property or field.
template<class T> struct Cacheable {
    const T* item = nullptr;

    bool operator==(const Cacheable&) const = default;
    void Serialize(ReflectionCacheSerializer& serializer) { serializer.Serialize(item); }
};
using CacheableType = Cacheable<Type>;
using CacheableMethodInfo = Cacheable<Method>;
using CacheablePropertyInfo = Cacheable<Property>;
using CacheableFieldInfo = Cacheable<Field>;

// The base class of ReflectionCache. It can also be used directly, to cache a single value.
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
    // Returns false if the store doesn't contain this cache, or if the cache is already populated. In the latter case,
    // it keeps its value.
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
