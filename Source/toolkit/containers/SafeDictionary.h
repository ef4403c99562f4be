#pragma once
// A dictionary that returns a default value for missing keys, without adding it.
//
//     SafeDictionary<DownloadState, int32_t> counts;
//     counts.Set(DownloadState::Unpacking, 5);
//     counts[DownloadState::Done];                                                            // 0
//     SafeDictionary<std::string, int32_t> lengths([](std::string_view key) { return int32_t(key.size()); });
//
// Iteration visits the entries in insertion order. As in a Dictionary, H and E define how the keys are hashed and
// compared.
#include "runtime/collections/Dictionary.h"

#include <functional>

namespace Qz::Core::Collections {

template<class K, class V, class H = Hasher, class E = Equality> class SafeDictionary {
public:
    using Data = Dictionary<K, V, H, E>;
    using GetDefault = std::function<V(KeyView<K>)>;

    explicit SafeDictionary(GetDefault getDefault = {}) : SafeDictionary(Data(), std::move(getDefault)) {}
    explicit SafeDictionary(Data source, GetDefault getDefault = {})
        : _data(std::move(source)), _getDefault(std::move(getDefault)) {}

    V operator[](KeyView<K> key) const {
        if (const V* value = _data.Find(key)) return *value;
        return _getDefault ? _getDefault(key) : V();
    }
    const V* Find(KeyView<K> key) const { return _data.Find(key); }
    bool ContainsKey(KeyView<K> key) const { return _data.Contains(key); }
    int32_t Count() const { return _data.Count(); }

    void Set(KeyView<K> key, V value) { _data[key] = std::move(value); }
    void Add(K key, V value) { _data.Add(std::move(key), std::move(value)); } // throws if the key already exists
    bool Remove(KeyView<K> key) { return _data.Remove(key); }
    void Clear() { _data.Clear(); }

    auto begin() const { return _data.begin(); }
    auto end() const { return _data.end(); }

private:
    Data _data;
    GetDefault _getDefault;
};

} // namespace Qz::Core::Collections
