#pragma once
// Values that a slot machine keeps by name: models write what they take from a reply, and strategies, sequences and
// scripts read and change it.
//
//     game.Values.Set("FreeSpinsRemaining", 5);
//     int32_t left = game.Values.Get<int32_t>("FreeSpinsRemaining");            // 0 when there is none
//     game.Values.Modify<int64_t>("TotalPayout", 500);                          // no effect if there is none
//     game.Values.OnChange("LastBetAmount", HandlerOf(this, &Hud::OnBet));      // gets the new value before it is kept
//
// A value keeps its type: what was written as an int64_t must be read as one.
#include "slots/events/EventSystem.h"
#include "slots/game/KeptMemory.h"

namespace ZodaDerira2 {

// Send this with the event "WritableModelAddKey" to store a value under that key.
struct WritableModelEventData {
    static void Describe(DescriptionOf<WritableModelEventData>& type);
    std::string key;
    Value data;
};

class WritableModel {
public:
    void Set(std::string_view key, Value value);
    void Unset(std::string_view key); // also removes its handlers
    void Clear() { _entries.Clear(); }

    const Value* Find(std::string_view key) const; // null if there is none; the value itself may be empty
    template<class T> T Get(std::string_view key, T byDefault = {}) const {
        const Value* value = Find(key);
        return value && !value->IsEmpty() ? T(value->As<T>()) : byDefault;
    }
    int64_t GetAsLong(std::string_view key) const; // converts a number of any type, or a string that holds one

    template<class T> void Modify(std::string_view key, std::type_identity_t<T> by) {
        const Value* value = Find(key);
        if (value && !value->IsEmpty()) Set(key, T(value->As<T>() + by));
    }
    // Changes an entry of the dictionary under `key`, if there is one. No handler is called, because it stays the same
    // dictionary.
    template<class K, class V>
    void ModifyEntry(std::string_view key, std::type_identity_t<K> entry, std::type_identity_t<V> value) {
        Entry* known = _entries.Find(key);
        if (!known || known->value.IsEmpty()) return;
        using Map = Dictionary<K, V>;
        known->value.As<Map>(); // throws if it is something else
        (*static_cast<Map*>(Place(known->value).Address()))[entry] = std::move(value);
    }

    void OnChange(std::string_view key, EventHandler handler);
    void RemoveOnChange(std::string_view key, const EventHandler& handler);

private:
    struct Entry {
        Value value;
        std::vector<EventHandler> handlers;
        KeptMemory memory;
    };
    Dictionary<std::string, Entry> _entries;
};

} // namespace ZodaDerira2
