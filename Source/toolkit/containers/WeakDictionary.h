#pragma once
// Collections with weak references to their elements, keys or values. Entries of destroyed objects are removed lazily.
//
//     Ref<WeakCollection<Player>> online = New<WeakCollection<Player>>();          // a list
//     Ref<WeakKeyedDictionary<Player, int32_t>> scores = New<…>();                 // weak keys, strong values
//     scores->Add(ann, 5, removalToken);                                           // removed when the token is invoked
//     if (int32_t* score = scores->Find(ann)) ++*score;
//     scores->ForEach([](const Ref<Player>& player, int32_t& score) { … });
//
// In a WeakDictionary, the values are weak, too: an entry is removed once its key or its value is destroyed. References
// to values are valid until the next call. As in a Dictionary, H and E define how the keys are hashed and compared.
#include "core/weak/WeakRefCollection.h"
#include "runtime/collections/Dictionary.h"

namespace Qz::Core {

template<class T> using WeakCollection = WeakRefCollection<WeakRef<T>>;

// Two keys are equal if they refer to equal objects. The key of a destroyed object equals only itself, so that its
// entry can still be removed.
template<class K, class H = Hasher, class E = Equality> class WeakKey {
public:
    explicit WeakKey(const Ref<K>& key) : _key(key), _hash(key ? H()(key) : throw ArgumentNullException("key")) {}
    Ref<K> Lock() const { return _key.Lock(); }
    bool IsAlive() const { return _key.IsAlive(); }

    bool operator==(const WeakKey& other) const {
        if (_key == other._key) return true;
        const Ref<K> mine = Lock(), theirs = other.Lock();
        return mine && theirs && E()(mine, theirs);
    }
    int32_t GetHashCode() const { return _hash; }

private:
    WeakRef<K> _key;
    int32_t _hash; // computed while the object was alive
};

template<class K, class V, class H = Hasher, class E = Equality> class WeakKeyedDictionary : public Object {
    using Key = WeakKey<K, H, E>;

public:
    // Throws if the key already exists.
    void Add(const Ref<K>& key, V value, const Ref<WeakToken>& removalToken = {}) {
        RemoveDeadEntries();
        _entries.Add(Key(key), std::move(value));
        if (removalToken)
            removalToken->Add({this, key.Get(), [](WeakKeyedDictionary& self, K& k) { self.Remove(RefTo(&k)); }});
    }
    void Set(const Ref<K>& key, V value) {
        RemoveDeadEntries();
        _entries[Key(key)] = std::move(value);
    }
    V* Find(const Ref<K>& key) {
        RemoveDeadEntries();
        V* value = _entries.Find(Key(key));
        return value && IsValueAlive(*value) ? value : nullptr;
    }
    bool ContainsKey(const Ref<K>& key) { return Find(key) != nullptr; }
    bool Remove(const Ref<K>& key) {
        RemoveDeadEntries();
        return _entries.Remove(Key(key));
    }
    int32_t Count() {
        RemoveDeadEntries();
        return _entries.Count();
    }
    void Clear() { _entries.Clear(); }

    // Calls `action` for each entry in insertion order. `action` must not modify the dictionary.
    template<class Action> void ForEach(const Action& action) {
        RemoveDeadEntries();
        for (auto& [key, value] : _entries)
            if (const Ref<K> alive = key.Lock(); alive && IsValueAlive(value)) action(alive, value);
    }

private:
    static bool IsValueAlive(const V& value) {
        if constexpr (requires { value.IsAlive() || value.IsEmpty(); })
            return value.IsAlive() || value.IsEmpty();
        else
            return true;
    }
    void RemoveDeadEntries() {
        if (!_deaths.SomethingDied()) return;
        _entries.RemoveWhere([](const auto& entry) { return !entry.first.IsAlive() || !IsValueAlive(entry.second); });
    }

    Dictionary<Key, V> _entries;
    DeathWatch _deaths;
};

template<class K, class V, class H = Hasher, class E = Equality>
using WeakDictionary = WeakKeyedDictionary<K, WeakRef<V>, H, E>;

} // namespace Qz::Core
