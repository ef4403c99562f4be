#pragma once
// A slot machine's values, stored by name. Models write the data from replies, and strategies, sequences and scripts
// read and change it.
//
//     game.Values.Set("FreeSpinsRemaining", 5);
//     int32_t left = game.Values.Get<int32_t>("FreeSpinsRemaining");        // 0 if the key doesn't exist
//     game.Values.Modify<int64_t>("TotalPayout", 500);                      // adds 500 if the key exists
//     game.Values.OnChange("LastBetAmount", HandlerOf(this, &Hud::OnBet));  // gets the new value before it is stored
//
// Values keep their type: a value written as an int64_t must also be read as an int64_t.
#include "slots/events/EventSystem.h"
#include "slots/game/KeptMemory.h"

namespace ZodaDerira2 {

// Sent with the event "WritableModelAddKey" to store `data` under `key`.
struct WritableModelEventData {
    static void Describe(DescriptionOf<WritableModelEventData>& type);
    std::string key;
    Value data;
};

class WritableModel {
public:
    void Set(std::string_view key, Value value);
    void Unset(std::string_view key); // also removes the key's handlers
    void Clear() { _entries.Clear(); }

    const Value* Find(std::string_view key) const; // null if the key doesn't exist; the value itself may be empty
    template<class T> T Get(std::string_view key, T byDefault = {}) const {
        const Value* value = Find(key);
        return value && !value->IsEmpty() ? T(value->As<T>()) : byDefault;
    }
    int64_t GetAsLong(std::string_view key) const; // converts numbers of any type and strings that contain a number

    template<class T> void Modify(std::string_view key, std::type_identity_t<T> by) {
        const Value* value = Find(key);
        if (value && !value->IsEmpty()) Set(key, T(value->As<T>() + by));
    }
    // Sets an entry of the dictionary that is stored under `key`. Does nothing if `key` has no value or one of another
    // type. Handlers aren't called, because the value is still the same dictionary.
    template<class K, class V>
    void ModifyEntry(std::string_view key, std::type_identity_t<K> entry, std::type_identity_t<V> value) {
        using Map = Dictionary<K, V>;
        Entry* known = _entries.Find(key);
        if (known && known->value.Is<Map>())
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
