#pragma once
// A preference that is stored on the device. It caches the value that was last read or written.
//
//     PlayerPrefBool isLogging(preferences, "QzAssetManagerEnableLog", false);
//     if (isLogging) …                          // the cached value
//     if (isLogging.Value()) …                  // reads the stored value again
//     isLogging.Set(true);
#include "engine/device/Preferences.h"

#include <concepts>

namespace Qz::Engine {

template<class T> class Pref {
public:
    Pref(Ref<Preferences> store, std::string name, T defaultValue) : _store(std::move(store)), _name(std::move(name)) {
        Get(std::move(defaultValue));
    }

    T Get(T defaultValue) {
        if constexpr (std::same_as<T, bool>)
            _cachedValue = _store->GetInt(_name, defaultValue) != 0;
        else if constexpr (std::same_as<T, int32_t>)
            _cachedValue = _store->GetInt(_name, defaultValue);
        else if constexpr (std::same_as<T, float>)
            _cachedValue = _store->GetFloat(_name, defaultValue);
        else
            _cachedValue = _store->GetText(_name, std::move(defaultValue));
        return _cachedValue;
    }
    T Value() { return Get(T()); }
    void Set(T value) {
        if constexpr (std::same_as<T, bool> || std::same_as<T, int32_t>)
            _store->SetInt(_name, value);
        else if constexpr (std::same_as<T, float>)
            _store->SetFloat(_name, value);
        else
            _store->SetText(_name, value);
        _cachedValue = std::move(value);
    }

    const T& CachedValue() const noexcept { return _cachedValue; }
    operator const T&() const noexcept { return _cachedValue; }

private:
    Ref<Preferences> _store;
    std::string _name;
    T _cachedValue;
};

using PlayerPrefBool = Pref<bool>; // stored as 1 or 0
using PlayerPrefInt = Pref<int32_t>;
using PlayerPrefFloat = Pref<float>;
using PlayerPrefString = Pref<std::string>;

} // namespace Qz::Engine
