#pragma once
// Caches unused UI elements by name. When the cache is full, the oldest element is removed.
//
//     NamedUIElementCache<PanelBase> panels(5);
//     panels.EntryExpired = [&](PanelBase& panel) { world.Destroy(panel.Owner()); };
//     panels.AddEntry(panel);                               // does nothing if the name is already cached
//     if (PanelBase* shop = panels.TryGetEntry("Shop")) panels.RemoveEntry("Shop");
#include "runtime/collections/Dictionary.h"
#include "screens/EngineNames.h"

namespace Brackwen::Client {

template<class T> class NamedUIElementCache {
public:
    explicit NamedUIElementCache(int32_t maxCacheEntries) // below 1: no limit
        : _maxCacheSize(maxCacheEntries < 1 ? INT32_MAX : maxCacheEntries) {}

    std::function<void(T&)> EntryExpired;

    bool HasEntry(const std::string& id) const { return TryGetEntry(id); }
    T* TryGetEntry(const std::string& id) const { // null if the element isn't cached or was destroyed
        const Handle<T>* entry = _entries.Find(id);
        return entry ? entry->Get() : nullptr;
    }
    void AddEntry(T& entry) {
        _entries.RemoveWhere([](const auto& each) { return !each.second; });
        const std::string id = entry.GetStringId();
        if (HasEntry(id)) return;
        if (_entries.Count() >= _maxCacheSize) {
            const auto [oldest, expired] = *_entries.begin();
            RemoveEntry(std::string(oldest));
            if (EntryExpired) EntryExpired(*expired);
        }
        _entries.Add(id, &entry);
    }
    void RemoveEntry(const std::string& id) { _entries.Remove(id); }

private:
    Dictionary<std::string, Handle<T>> _entries; // the oldest first
    int32_t _maxCacheSize;
};

} // namespace Brackwen::Client
